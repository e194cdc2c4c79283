/*
 * Builds the single marked-up chat line from a message that already carries the local player's ID
 * and team, so nothing is looked up here.
 */
#include "battle/hud/chat/BaseBattleChatMessage.h"

#include "battle/hud/chat/BattleChatManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/UI.h"

namespace GameUI::Battle {

using engine::Colour;
using engine::UI;

REGISTER(BaseBattleChatMessage)
REGISTER(HUDChatMsgItemView)

void BaseBattleChatMessage::Fill(const BattleChatMessage& m) {
  // The own-ID test comes first, because the local player's own message would also pass the team
  // test.
  const Colour& sender = m.SenderActorID == m.LocalPlayerActorID ? _localUserSenderColor
                         : m.SenderTeam == m.LocalPlayerTeam     ? _teammateSenderColor
                                                                 : _enemySenderColor;
  const bool toTeam = m.TargetTeam == m.LocalPlayerTeam;
  const std::string target =
      engine::Localisation::Translate(toTeam ? "BattleUI/chatMsgTargetTeam" : "BattleUI/chatMsgTargetAll");
  // Name and text are escaped, so brackets typed by a player can't act as colour markup.
  _label->SetText(Format("[{0}]{1}[-] [{2}][{3}][-]: {4}", sender.HexRgb(), UI::EscapeMarkup(m.SenderNickName),
                         (toTeam ? _targetTeamColor : _targetAllColor).HexRgb(), target, UI::EscapeMarkup(m.Text)));
}

}  // namespace GameUI::Battle
