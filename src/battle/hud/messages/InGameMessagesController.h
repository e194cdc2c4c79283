#pragma once

#include <memory>
#include <vector>

#include "battle/hud/messages/InGameMessageViews.h"

namespace GameUI::Battle {
class BattleChatManager;
}

namespace GameUI::Battle::HUD {

// The feed of short-lived lines: kills, who joins and leaves, and the chat. The table has one hidden line of each kind,
// which is copied when all are in use.
class InGameMessagesController : public engine::Component {
 public:
  void Init(std::shared_ptr<BaseGameMode> gm, const engine::Ref<FirstLookBattlePlayer>& localPlayer,
            BattleChatManager& chat);
  void ResetView();

  void OnFrag(const std::vector<std::shared_ptr<FragKill>>& frags);
  void OnDeleteFrag(const std::shared_ptr<FragKill>& frag);
  void OnAddUser(BattleTeam localPlayerTeam, const ScorePlayer& player);
  void OnRemoveUser(BattleTeam localPlayerTeam, const ScorePlayer& player);
  void OnChatMessage(const BattleChatMessage& m);

  void SetPosition(const engine::Vec3& localPos);
  void ResetPositionToDefault() { SetPosition(_defaultLocalPos); }
  // The lines run on.
  void SetVisibility(bool visible);
  // The object above all lines.
  engine::Ref<engine::Object> Lines() const;

 protected:
  void OnEnabled() override;

 private:
  template <class View>
  engine::Ref<View> AddNewItem();
  void Arrange();

  engine::Ref<engine::Panel> _mainPanel;
  engine::Colour _redTeamColor{1, 0, 0};
  engine::Colour _blueTeamColor{0, 0, 1};
  engine::Colour _deathMatchColor{0.5f, 0.5f, 0.5f};
  engine::Colour _selfKillCollor{1, 0.9215686f, 0.0156863f};
  engine::Ref<engine::TableLayout> _table;
  float _lineWidth = 400;  // at most
  float _height = 200;     // of all lines; only a single one may be higher
  engine::Vec3 _defaultLocalPos;
  int _maxLines = 7;  // the oldest make room

  std::shared_ptr<BaseGameMode> _gameMode;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;

  COMPONENT(InGameMessagesController, engine::Component)
  FIELDS(_mainPanel, _redTeamColor, _blueTeamColor, _deathMatchColor, _selfKillCollor, _table, _lineWidth, _height,
         _defaultLocalPos, _maxLines)
};

}  // namespace GameUI::Battle::HUD
