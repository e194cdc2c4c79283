#pragma once

#include <memory>

#include "engine/core/Component.h"

namespace ClansLogic {
class ClanMember;
}

// The link to the clan server. It tells what changes in the player's clan.
class ClanNetworkManager : public engine::Component {
  using Member = std::shared_ptr<ClansLogic::ClanMember>;

 public:
  engine::Event<const Member&> OnClanMemberLeftEvent;
  engine::Event<const Member&> OnClanMemberRemovedEvent;
  engine::Event<const Member&> OnMemberStateChangedEvent;
  engine::Event<const Member&> OnNewMemberJoinedEvent;
  engine::Event<> OnMembersStatesUpdatedEvent;

  COMPONENT(ClanNetworkManager, engine::Component)
  FIELDS()
};
