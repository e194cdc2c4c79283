/*
 * Turns the server's tables into zones on the map and keeps their owner, state and progress up to
 * date. The first table can create zones and sets each one, while a later table carries a single
 * zone. Both paths run through SetControlPoint to SetPointState, which changes the zone and then
 * announces it.
 */
#include "battle/core/modes/ControlPointGameMode.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/movement/NetworkTransform.h"
#include "engine/core/Log.h"
#include "network/realtime/battle/Keys.h"

using Keys = TarskControlPointKeys;

void ControlPointGameMode::InitializationData(const engine::Table& gameStateData) {
  ZonesGameMode::InitializationData(gameStateData);
  const engine::Table* records = gameStateData.Find<engine::Table>(TarskParameterKeys::GameModeData);
  if (records == nullptr) {
    engine::Log::Error("[ControlPointGameMode.InitializationData] Has no TarskParameterKeys.GameModeData key!");
    return;
  }
  for (const auto& [key, value] : *records) {
    const engine::Table& record = value.Get<engine::Table>();
    // A record without a position creates nothing and only updates a zone that already exists.
    if (const engine::Table* position = record.Find<engine::Table>(Keys::ControlPointPosition)) {
      float radius = 1;
      record.Read(Keys::ControlPointRadius, radius);
      SpawnControlPoint(NetworkTransform::HashtableToVector3(*position), radius);
    }
    // Follows the spawn, because SetPointState ignores a point that has no zone yet.
    SetControlPoint(record);
  }
}

void ControlPointGameMode::UpdateGameModeData(const engine::Table& data) {
  if (const engine::Table* record = data.Find<engine::Table>(Keys::ControlPointData)) {
    SetControlPoint(*record);
  } else {
    engine::Log::Error("[ControlPointGameMode.UpdateGameModeData] Has no TarskControlPointKeys.ControlPointData key!");
  }
}

void ControlPointGameMode::SetControlPoint(const engine::Table& record) {
  std::int16_t point = 0;
  if (!record.Read(Keys::ControlPointIndex, point)) {
    engine::Log::Error("[ControlPointGameMode.SetControlPoint] Has no TarskControlPointKeys.ControlPointIndex key!");
    return;
  }
  ControlPointState state = ControlPointState::None;
  std::uint8_t progress = 0;
  // Progress counts only together with a state. A record with just an index therefore sets the
  // zone to None, 0 percent and no owner.
  if (record.Read<int>(Keys::ControlPointState, state)) {
    record.Read(Keys::ControlPointProgress, progress);
  }
  std::int16_t team = 0;
  record.Read(Keys::ControlPointTeam, team);
  SetPointState(point, state, team, progress);
}

void ControlPointGameMode::SetPointState(int point, ControlPointState state, int team, std::uint8_t progress) {
  // Point 1 is the zone at index 0.
  const PointRef zone = GetPoint(point - 1);
  if (!zone) {
    return;
  }
  // While it is being taken it still belongs to whom it did.
  if (state == ControlPointState::None || state == ControlPointState::Captured) {
    zone->SetTeam(state == ControlPointState::Captured ? team : 0, _battleMngr->LocalPlayer()->Team());
  }
  zone->SetState(state);
  zone->SetProgress(progress);
  // Sent last, so that listeners see the updated zone. They get the index from 0 and a fraction,
  // 45 percent being 0.45. During Capture the team is the record's, while the zone still holds its
  // earlier owner.
  OnPointStateChangedEvent(zone, point - 1, state, team, progress / 100.0f);
}
