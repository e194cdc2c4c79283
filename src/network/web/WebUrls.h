#pragma once

#include <string>
#include <string_view>
#include <vector>

// Everything that the client asks the web server for. The caller's own parameters follow behind, each as "&name=value".
// The addresses hold the session's key: they never reach a log.
class WebUrls {
#define ENDPOINT(NAME, PATH) \
  static std::string NAME() { return Endpoint(PATH); }

 public:
  // ---- region and log-in
  static std::string GET_REGION_URL();
  static std::string REGISTER_URL();
  static std::string AUTH_URL();

  // ---- account
  ENDPOINT(AUTH_CONNECT_GOOGLE, "account/cg/")
  ENDPOINT(AUTH_CONNECT_HUAWEI, "account/chw/")
  ENDPOINT(AUTH_CONNECT_GAME_CENTER, "account/cgc/")
  ENDPOINT(AUTH_CONNECT_FACEBOOK, "account/cfb/")
  ENDPOINT(AUTH_CONNECT_VKONTAKTE, "account/cvk/")
  ENDPOINT(LOGIN_URL, "account/login/")
  ENDPOINT(SEARCH_PLAYER_URL, "account/searcname/")

  // ---- player
  ENDPOINT(BASE_DATA_URL, "pl/bd/")
  ENDPOINT(USER_INFO_URL, "pl/i/&ai=1")
  ENDPOINT(USER_INFO_EXTENDED_URL, "pl/i/&v=1&w=1&t=1")
  ENDPOINT(USER_INFO_VIEW_URL, "pl/i/&v=1&w=1")
  ENDPOINT(USER_INVENTORY, "pl/inv/")
  ENDPOINT(SELL_BLUEPRINTS_URL, "pl/sebp/")
  ENDPOINT(EVENT_CONFIRM, "pl/cev/")
  ENDPOINT(GET_ACHIEVEMENT_REWARD_URL, "pl/ra/")
  ENDPOINT(CHANGE_NAME_URL, "pl/snamef/")
  ENDPOINT(CHANGE_NAME_PAYED_URL, "pl/snamep/")
  ENDPOINT(USER_CHANGE_CARD_URL, "pr/scid/")
  ENDPOINT(USER_CHANGE_FLAG_URL, "pr/sfid/")
  ENDPOINT(USER_CHANGE_MEDALS_URL, "pr/smed/")
  // The player's id follows directly.
  static std::string GET_USER_MEDALS() { return Endpoint("pvw/a/") + "&id="; }

  // ---- daily quests
  ENDPOINT(QUEST_COMPLETE_URL, "contract/cc/")
  ENDPOINT(QUEST_CHANGE_URL, "contract/chc/")

  // ---- catalogue
  ENDPOINT(BASE_LISTS_URL, "shop/base/")
  ENDPOINT(ASSEMBLAGE_URL, "shop/assemb/")
  ENDPOINT(SHOP_ITEMS_URL, "shop/items/")
  ENDPOINT(BANK_ITEMS_URL, "shop/bank/")
  ENDPOINT(GET_WEAPON_URL, "shop/weapinf/")

  // ---- purchases
  ENDPOINT(BUY_BLUEPRINTS_URL, "buy/bbp/")
  ENDPOINT(BUY_ASSEMBLAGE_URL, "buy/bassem/")
  ENDPOINT(BUY_WEAR_URL, "buy/bwear/")
  ENDPOINT(BUY_WEAPON_URL, "buy/bweap/")
  ENDPOINT(BUY_TAUNT_URL, "buy/btaunt/")
  ENDPOINT(BUY_ENHANCER_URL, "buy/benh/")
  ENDPOINT(CRAFT_BLUEPRINT_URL, "buy/cbp/")
  ENDPOINT(BUY_WEAPON_UPGRADE_URL, "buy/bweapupg/")
  ENDPOINT(BUY_WEAR_UPGRADE_URL, "buy/bwearupg/")
  ENDPOINT(BUY_GRENADE_URL, "buy/bgr/")
  ENDPOINT(BUY_BOOSTER_URL, "buy/bbo/")
  ENDPOINT(BUY_WEAPON_PART, "buy/bweapp/")
  ENDPOINT(CHECK_DEFAULT_WEAPON_PART, "buy/dweapp/")
  ENDPOINT(CHEST_BUY, "buy/bch/")
  ENDPOINT(BUY_BANK_PACKAGE_URL, "buy/bpack/")
  ENDPOINT(BUY_BANK_MONEY_URL, "buy/bmon/")
  ENDPOINT(BUY_BANK_PREMIUM_URL, "buy/bprem/")
  ENDPOINT(BUY_KILLSTREAK_URL, "buy/bks/")
  ENDPOINT(BUY_KILLSTREAK_UPGRADE_URL, "buy/bkillupg/")
  ENDPOINT(BUY_ABILITY_URL, "buy/babil/")

  // ---- chests, upgrades that take time, seasons, subscription and rewards for adverts
  ENDPOINT(CHEST_UNLOCK_URL, "ch/un/")
  ENDPOINT(CHEST_FORCE_UNLOCK, "ch/fun/")
  ENDPOINT(CHEST_OPEN_URL, "ch/op/")
  ENDPOINT(CHEST_VIDEO_OPEN_URL, "ch/aop/")
  ENDPOINT(COMPLETE_UPGRADE_KILLSTRIKE, "upg/cks/")
  ENDPOINT(REDUCE_UPGRADE_DELAY_KILLSTRIKE, "upg/ads/")
  ENDPOINT(DAILY_BONUS_COMPLETE, "sea/dbc/")
  ENDPOINT(ACTIVATE_SEASON_PASS, "sea/a/")
  ENDPOINT(COMPLETE_SEASON_PASS_STEP, "sea/c/")
  ENDPOINT(GET_SUBSCRIPTION_DATA, "sub/g/")
  ENDPOINT(OPEN_SUBSCRIPTION_CHEST, "sub/cop/")
  ENDPOINT(COMPLETE_SUBSCRIPTION_QUEST, "sub/cc/")
  ENDPOINT(ADS_FREE_PVPCUR, "ads/t10/")
  ENDPOINT(ADS_BATLLE_X2, "ads/bx2/")
  ENDPOINT(IAP_PROMO_OPEN_URL, "ads/iapP/")

  // ---- leagues and statistics
  ENDPOINT(TOP_RATING_LEAGUE_URL, "stats/league/")
  ENDPOINT(TOP_YESTERDAY_BEST_URL, "stats/ybest/")
  ENDPOINT(STATISTIC_CLEAR_URL, "stats/reset/")

  // ---- clans
  ENDPOINT(CLAN_JOIN_ROOM_URL, "clan/reqjoin/")
  ENDPOINT(CLAN_JOIN_MEMBER_URL, "clan/joinm/")
  ENDPOINT(CLAN_JOIN_FOUNDER_URL, "clan/joinf/")
  ENDPOINT(CLAN_CREATE_URL, "clan/create/")
  ENDPOINT(CLAN_ADD_INVITE_URL, "clan/addinvite/")
  ENDPOINT(CLAN_REQUEST_APPROVE_URL, "clan/accept/")
  ENDPOINT(CLAN_REQUEST_REJECT_URL, "clan/decline/")
  ENDPOINT(CLAN_REMOVE_MEMBER_URL, "clan/remove/")
  ENDPOINT(CLAN_CHANGE_MEMBER_ACCESS_LEVEL_URL, "clan/cmaccess/")
  ENDPOINT(CLAN_CHANGE_ACCESS_URL, "clan/caccess/")
  ENDPOINT(CLAN_LEAVE_URL, "clan/leave/")
  ENDPOINT(CLAN_CHANGE_NAME_TAG_URL, "clan/cnamtag/")
  ENDPOINT(CLAN_CHANGE_DESC_URL, "clan/cdesc/")
  ENDPOINT(CLAN_GET_LIST_URL, "clan/g/")
  ENDPOINT(CLAN_GET_CLAN_INFO_URL, "clan/i/")
  ENDPOINT(CLAN_REQUEST_BP_URL, "clan/rbp/")
  ENDPOINT(CLAN_DONATE_BP_URL, "clan/dbp/")
  ENDPOINT(CLAN_SEARCH_URL, "clan/src/")
  ENDPOINT(CLAN_SEND_CHANGES_TO_GM_URL, "clan/gmreqsc/")

  // ---- kits, squads and reports of battle connections
  ENDPOINT(USER_KIT_CHANGE_WPN_URL, "ukit/swe/")
  ENDPOINT(USER_KIT_CHANGE_WEAR_URL, "ukit/swr/")
  ENDPOINT(USER_KIT_CHANGE_GRENADE_URL, "ukit/sgr/")
  ENDPOINT(USER_KIT_CHANGE_BOOSTER_URL, "ukit/sbo/")
  ENDPOINT(USER_KIT_CHANGE_WPN_PART_URL, "ukit/swep/")
  ENDPOINT(USER_KIT_CHANGE_KILLSTREAK_URL, "ukit/sks/")
  ENDPOINT(USER_KIT_BUY_NEW_SLOT_URL, "ukit/bkit/")
  ENDPOINT(MAKE_SQUAD_URL, "squad/make/")
  ENDPOINT(MAKE_CUSTOM_BATTLE_SQUAD_URL, "squad/cbattle/")
  ENDPOINT(DBG_BATTLE_URL, "dbg/battle/")
#undef ENDPOINT

  // "EU" at first; builds for developers know only "DEV".
  static const std::string& CurrentRegion();
  // An unknown region changes nothing.
  static void ChangeRegion(std::string_view region);
  static const std::vector<std::string>& Regions();

  // The web server of the current region, with a slash at the end.
  static std::string URL();
  // One web server for all regions, in place of the deployment's; with an empty address those count again.
  static void UseServer(std::string url);

  // What every address carries from the log-in on.
  static const std::string& SESSION_KEY();
  static void SetSessionKey(std::string_view key);
  // An address as a report may show it.
  static std::string WithoutSession(std::string url);

 private:
  static std::string Endpoint(std::string_view path);
};
