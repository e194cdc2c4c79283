#pragma once

#include <functional>
#include <optional>
#include <string>

#include "data/json/JSONHelper.h"
#include "data/json/Response.h"
#include "economy/ShopCostHelper.h"
#include "network/web/Ajax.h"
#include "profile/KillStreakSlot.h"
#include "profile/PlayerReload.h"

class BaseUpgrade;
class GMNetworkManager;
class JexItem;
class Weapon;
class WeaponPart;

// The steps that all purchases share: can the player pay, does he want to, does the web server agree, and where does it
// go.
class Purchase {
 public:
  using Then = std::function<void()>;

  // Else the shop opens where the money is sold.
  static bool CanPay(const std::optional<ShopCost>& cost) {
    return ShopCostHelper::CanBuyCheck(cost, ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab);
  }

  // Goes on when the player agrees, and ends silently otherwise.
  static void Confirm(const JexItem& item, Then then);
  static void Confirm(const BaseUpgrade& level, Then then);
  static void Confirm(const std::string& nameTerm, const std::optional<ShopCost>& cost, Then then);

  // Tells the player unless he fights, and asks the server what he has: it may have booked the purchase all the same.
  static void OnNoAnswer(const AjaxRequest& failed);

  // The answer is a record that begins as JSON_Response. One of the functions is called, the second with the text of
  // the refusal; none when the server can't be reached, or when the same was asked already and is still open. Gives the
  // request that is open now.
  template <class Answer>
  static AjaxRequestPtr Ask(const std::string& url, std::function<void(const Answer&)> onAgreed,
                            std::function<void(const std::string&)> onRefused) {
    const AjaxRequestPtr request = Ajax::GetRequest(url);
    request->OnComplete.Add(&Ajax::Instance(), "purchase",
                            [onAgreed = std::move(onAgreed), onRefused = std::move(onRefused)](const std::string& text,
                                                                                               AjaxRequest& request) {
                              const Answer answer = JSONHelper::ReadAnswer<Answer>(text);
                              answer.result ? onAgreed(answer) : onRefused(text);
                              PlayerReload::IfRepeated(request);
                            });
    request->OnFail.Add(&Ajax::Instance(), "purchase",
                        [](const std::string&, AjaxRequest& failed) { OnNoAnswer(failed); });
    return Ajax::Request(request);
  }

  // For what the game-logic server must hear of: it has the signature before anything changes here. A refusal is shown
  // to the player. Gives the request that is open now.
  static AjaxRequestPtr Buy(const std::string& url, bool (GMNetworkManager::*tellGM)(const std::string&), Then onBought,
                            Then onRefused);

  // ---- for when the answer comes, however late. What he has chosen since for the same place stays; only what he
  // doesn't own yet gives way, since that comes by itself: a better level, or another purchase.
  // Into the kit that is selected now. Only killstreaks need the slot.
  static Then Equip(const std::shared_ptr<JexItem>& item, KillStreakSlot::Slot slot = KillStreakSlot::Slot::None);
  // On the weapon, or on what he has made of it by then.
  static Then Fit(const std::shared_ptr<WeaponPart>& part, const std::shared_ptr<Weapon>& weapon);
};
