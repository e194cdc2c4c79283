#include "economy/BaseUpgrade.h"

#include "profile/LocalUser.h"

BaseUpgrade::BaseUpgrade(const GameLogic::JSON::JSON_Upgrades::JSON_BaseUpgrade& json,
                         const std::shared_ptr<JexItem>& source, std::shared_ptr<JexItem> reward)
    : _upgradeID(json.u_id),
      _rank(json.lvl),
      _isEnabled(json.ena),
      _needLvl(json.nlvl),
      _blueprintID(json.bid),
      _blueprintCount(json.bcn),
      _source(source),
      _reward(std::move(reward)) {
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
}

bool BaseUpgrade::IsLocked() const {
  return LocalUser::Level() < _needLvl;
}

int BaseUpgrade::NeededBlueprintsToNextNotBuyedUpgrade() const {
  if (const BaseUpgrade* last = GetLastBuyedLevel()) {
    return last->BlueprintCountToUpgrade();
  }
  const std::shared_ptr<JexItem> source = SourceShopItem();
  return source != nullptr && source->IsBuyed() ? 0 : _blueprintCount;
}
