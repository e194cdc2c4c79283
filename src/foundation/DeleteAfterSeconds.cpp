/*
 * Schedules the destruction of the owner, on start or on demand.
 */
#include "foundation/DeleteAfterSeconds.h"

REGISTER(DeleteAfterSeconds)
REGISTER(TriggerDeleteAfterSeconds)

void DeleteAfterSeconds::OnStarted() {
  engine::Destroy(Owner(), _seconds);
}
void TriggerDeleteAfterSeconds::Trigger() {
  engine::Destroy(Owner(), _seconds);
}
