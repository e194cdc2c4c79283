/*
 * Writes each note to the log as an error.
 */
#include "platform/BattleConnectionAnalytics.h"

#include "engine/core/Log.h"

void BattleConnectionAnalytics::SendDataToServer(const std::string& data) {
  engine::Log::Error(Format("[SendDataToServer] data={0}", data));
}
