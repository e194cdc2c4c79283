#pragma once

#include <memory>

#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "social/clans/Clan.h"
#include "ui/social/RowList.h"

// What the clan screens share.
namespace GameUI::Clans {

using AnyClan = std::shared_ptr<ClansLogic::Clan>;
using ClansLogic::ClanPtr;
using ClansLogic::MemberPtr;

// An answer of the web server. Its handler holds a copy.
class PendingAnswer {
 public:
  static constexpr float LONGEST_WAIT_SEC = 300;

  // Keeps the player waiting for it.
  void Await() const;
  void Arrive() const { *_hasArrived = true; }
  bool HasArrived() const { return *_hasArrived; }

 private:
  std::shared_ptr<bool> _hasArrived = std::make_shared<bool>(false);
};

// What stands beside a member's name.
struct MemberMarks {
  engine::Ref<engine::Label> Rank;
  engine::Ref<engine::Label> Status;
  FIELDS(Rank, Status)

  // For these two he may be none. The ranks of ordinary members aren't seen.
  void ShowRank(const MemberPtr& member) const;
  void ShowStatus(const MemberPtr& member) const;
};

// Who may enter, as an icon and a word.
struct AccessTypeView {
  engine::Ref<engine::SpriteWidget> Icon;
  engine::Ref<engine::LocalisedLabel> Caption;
  FIELDS(Icon, Caption)

  void Show(ClansLogic::ClanAccessType type) const;
};

std::string RankTerm(ClansLogic::MemberAccessLevel rank);
// For the button that enters, or only asks to.
std::string EntryTerm(const ClansLogic::Clan& clan);
std::string PlainNumber(int value);
// The way back can lead to a window of a clan that the player has lost meanwhile: it gives way to the lobby.
void LeaveUnlessOwnClan(const AnyClan& clan);

}  // namespace GameUI::Clans
