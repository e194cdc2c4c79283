#include "profile/LocalUser.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "profile/MedalSlot.h"
#include "profile/UserKitsController.h"

namespace {

void SetBalance(const char* name, int& balance, int amount, const engine::Event<>& onChanged) {
  if (balance != amount) {
    engine::Log::Info(Format("[LocalUser.{0}_set] {1}:{2}", name, balance, amount));
  }
  balance = amount;
  onChanged();
}

}  // namespace

void LocalUser::SetName(const std::string& name) {
  _name = name;
  OnNameChangedEvent();
}
void LocalUser::SetLevel(std::int16_t level) {
  _level = level;
  OnLevelChangedEvent();
}
void LocalUser::SetExp(int exp) {
  _exp = exp;
  OnExpChangedEvent();
}
void LocalUser::SetTrophies(int trophies) {
  if (const int valid = std::max(trophies, 0); valid != _trophies) {
    _trophies = valid;
    OnTrophiesChangedEvent();
  }
}

void LocalUser::SetVCur(int amount) {
  SetBalance("VCur", _vCur, amount, OnVCurAmountChangedEvent);
}
void LocalUser::SetRCur(int amount) {
  SetBalance("RCur", _rCur, amount, OnRCurAmountChangedEvent);
}
void LocalUser::SetPVPCur(int amount) {
  SetBalance("PVPCur", _pvpCur, amount, OnPVPCurAmountChangedEvent);
}
void LocalUser::SetBCur(int amount) {
  SetBalance("BCur", _bCur, amount, OnBCurAmountChangedEvent);
}
void LocalUser::SetSeasonPoints(int amount) {
  SetBalance("SeasonPoints", _seasonPoints, amount, OnSeasonPointsAmountChangedEvent);
}

void LocalUser::SetClan(const std::shared_ptr<ClansLogic::ClanExtended>& clan, bool /*sendToGM*/) {
  _clan = clan;
}

std::shared_ptr<UserKit> LocalUser::SelectedKit() {
  return _kitsCtrl == nullptr ? nullptr : _kitsCtrl->SelectedKit();
}
::MedalSlot& LocalUser::MedalSlot() {
  static ::MedalSlot medals;
  return medals;
}
