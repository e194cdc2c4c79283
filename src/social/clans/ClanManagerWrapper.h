#pragma once

#include "social/clans/ClansAjaxManager.h"

// What the player does to a clan from its screens, with the question before it, the wait, and the popup that tells the
// outcome. Handlers may be empty.
class ClanManagerWrapper {
  using DoneHandler = ClansAjaxManager::DoneHandler;
  using AnyClan = ClansAjaxManager::AnyClan;

 public:
  static void ChangeMemberAccessLvl(const AnyClan& clan, const ClansLogic::MemberPtr& member,
                                    ClansLogic::MemberAccessLevel newAccessLvl, DoneHandler onDoneHandler);
  // The handler hears nothing when the player thinks better of it.
  static void RemoveFromClan(const AnyClan& clan, const ClansLogic::MemberPtr& member, DoneHandler onDoneHandler);
  // The handler hears false when the player stays.
  static void LeaveClan(const AnyClan& clan, DoneHandler onLeaveRequestProcessed);
  // Joins, or asks to be let in.
  static void SendEntranceRequest(const AnyClan& clan, ClansAjaxManager::StateHandler onEnterTheClanRequestProcessed);
  // The popup that explains a state.
  static void ShowRequestState(ClansLogic::ClanRequestState state);
};
