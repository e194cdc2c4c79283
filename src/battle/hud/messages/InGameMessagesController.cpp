/*
 * Turns battle events and chat into lines of the feed and keeps the feed within its limits. Each
 * event takes a line from AddNewItem, fills it and then calls Arrange, because a line's size is
 * known only once it is filled. Arrange also runs when a line's time is over and when the feed is
 * switched on. Init has to come first, as kills, joins and leaves read the game mode it stores.
 */
#include "battle/hud/messages/InGameMessagesController.h"

#include <algorithm>
#include <ranges>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/score/FragKill.h"
#include "battle/hud/chat/BattleChatManager.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UI.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(InGameMessagesController)

void InGameMessagesController::Init(std::shared_ptr<BaseGameMode> gm, const Ref<FirstLookBattlePlayer>& localPlayer,
                                    BattleChatManager& chat) {
  _gameMode = std::move(gm);
  _localPlayer = localPlayer;
  chat.OnChatMessageReceivedEvent.Add(this, &InGameMessagesController::OnChatMessage);
}

void InGameMessagesController::OnEnabled() {
  Arrange();
}

// Long lines are drawn smaller: beside them lies what points to where a hit came from. Below them lie controls, so the
// oldest also make room when the newer ones are high.
void InGameMessagesController::Arrange() {
  const std::vector<Ref<BaseInGameMessageView>> lines = _table->GetAllInDescendants<BaseInGameMessageView>();
  float height = 0;
  // From the newest line to the oldest, so that the newest get the space first.
  for (const Ref<BaseInGameMessageView>& line : std::views::reverse(lines)) {
    const engine::Vec3 size = engine::UI::RelativeBounds(line->Owner()).Size();
    const float scale = std::min(1.0f, engine::Div(_lineWidth, size.x, 1));
    line->Owner().SetLocalScale(engine::Vec3(1, 1, 1) * scale);
    height += size.y * scale;
    if (height > _height && line != lines.back()) {
      line->Hide();
    }
  }
  // After the scaling and hiding, so that the table closes the gaps.
  _table->Reposition();
}

void InGameMessagesController::ResetView() {
  for (const Ref<BaseInGameMessageView>& line : _table->GetAllInDescendants<BaseInGameMessageView>(true)) {
    line->Hide();
  }
}

// Shown, as the last line.
template <class View>
Ref<View> InGameMessagesController::AddNewItem() {
  // New lines are moved to the end, so the front one is the oldest. It is hidden before the search
  // below and can be reused at once if it is of the wanted kind.
  if (const std::vector<Ref<engine::Object>> shown = _table->Children(); std::ssize(shown) >= _maxLines) {
    shown.front()->Get<BaseInGameMessageView>()->Hide();
  }
  const std::vector<Ref<View>> lines = _table->GetAllInDescendants<View>(true);
  const auto free = std::ranges::find_if(lines, [](const Ref<View>& line) { return line->IsEmpty(); });
  // The table needs at least one line of each kind to copy from; at() throws if there is none.
  const Ref<View> line = free != lines.end() ? *free : engine::Clone(lines.at(0), _table->Owner());
  // Replaces the handler of an earlier use, so a reused line doesn't arrange the feed twice.
  line->InitCallbacks([this] { Arrange(); });
  // Starts the line's timer, even before the caller has filled it.
  line->SetState(true);
  line->SetAsLast();
  return line;
}

void InGameMessagesController::OnFrag(const std::vector<std::shared_ptr<FragKill>>& frags) {
  for (const std::shared_ptr<FragKill>& frag : frags) {
    if (!frag->IsByBomb(KillerType::BattleUnit)) {
      // The colours are passed by position and must keep the order of the fields in Colors.
      AddNewItem<InGameFragMessageView>()->Show(frag, _gameMode->IsAllAgainstAllMode(),
                                                static_cast<BattleTeam>(_localPlayer->Team()),
                                                {_redTeamColor, _blueTeamColor, _selfKillCollor, _deathMatchColor});
    }
  }
  // Once for the whole batch, after all its lines are filled.
  Arrange();
}

void InGameMessagesController::OnDeleteFrag(const std::shared_ptr<FragKill>& frag) {
  for (const Ref<InGameFragMessageView>& line : _table->GetAllInDescendants<InGameFragMessageView>(true)) {
    // Compares pointers, so it takes the very object that was given to Show, not an equal one.
    if (line->Frag() == frag) {
      line->Hide();
      Arrange();
    }
  }
}

void InGameMessagesController::OnAddUser(BattleTeam localPlayerTeam, const ScorePlayer& player) {
  AddNewItem<InGameSystemMessageView>()->FillAsJoinMessage(player, _gameMode->IsAllAgainstAllMode(), localPlayerTeam);
  Arrange();
}

void InGameMessagesController::OnRemoveUser(BattleTeam localPlayerTeam, const ScorePlayer& player) {
  AddNewItem<InGameSystemMessageView>()->FillAsLeaveMessage(player, _gameMode->IsAllAgainstAllMode(), localPlayerTeam);
  Arrange();
}

void InGameMessagesController::OnChatMessage(const BattleChatMessage& m) {
  AddNewItem<InGameChatMessageView>()->FillAsChatMessage(m);
  Arrange();
}

void InGameMessagesController::SetPosition(const engine::Vec3& localPos) {
  _table->Owner().SetLocalPosition(localPos);
}

engine::Ref<engine::Object> InGameMessagesController::Lines() const {
  return _table->Owner();
}

void InGameMessagesController::SetVisibility(bool visible) {
  _mainPanel->SetAlpha(visible ? 1 : 0);
}

}  // namespace GameUI::Battle::HUD
