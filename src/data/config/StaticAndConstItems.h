#pragma once

#include <array>

#include "engine/math/Vectors.h"

// Constants that several folders share.
struct StaticAndConstItems {
  // ---- player levels for game modes
  static constexpr int DM_GAME_MODE_NEED_LVL = 5;
  static constexpr int DM_KNIFE_GAME_MODE_NEED_LVL = 7;
  static constexpr int CONTROL_POINT_GAME_MODE_NEED_LVL = 3;
  static constexpr int GUNGAME_GAME_MODE_NEED_LVL = 10;
  static constexpr int DEATHMATCH_PICK_WEAPON_MODE_NEED_LVL = 10;
  static constexpr int BOMB_GAME_MODE_NEED_LVL = 12;

  // ---- thresholds
  static constexpr int MAX_CHARS_LIMIT_FOR_SQUAD_OR_FRIEND_CHAT_MESSAGE = 100;
  static constexpr int SecondsInHour = 3600;
  // What a day of rent counts.
  static constexpr int DayPlusMinuteDuration = 86460;

  // ---- keys of the settings
  static constexpr const char* PPK_AGREE_TERMS = "AgreeTerms";
  static constexpr const char* PPK_ADS_GDPR = "AgreeGDPR";

  // ---- texts, assets, and the middle of the screen
  static constexpr std::array CHAT_SAMPLES_TERMS = {
      "Battlescreens/chatSample_GoodLuck", "Battlescreens/chatSample_WellPlayed", "Battlescreens/chatSample_Greetings",
      "Battlescreens/chatSample_Thanks",   "Battlescreens/chatSample_Sorry",      "Battlescreens/chatSample_Oops",
      "Battlescreens/chatSample_GoodGame", "Battlescreens/chatSample_SeeYa"};
  static constexpr const char* ERROR_ICON_PATH = "Gui/Icons/errorIcon";
  static constexpr const char* RadarConfigPath = "Config/Radar";
  static constexpr engine::Vec3 SCREEN_CENTER_VIEWPORT{0.5f, 0.5f, 0};

  // ---- nothing in the game reads these
  // Changing one changes nothing: where the game needs such a value, it has its own. They stay, since others rely on
  // their names.
  static constexpr int ZOMBIE_GAME_MODE_NEED_LVL = 10;

  static constexpr float FIGHTER_HEIGHT_IN_UNITS = 1.7f;
  static constexpr int MAX_CHARS_LIMIT_FOR_BATTLE_CHAT_MESSAGE = 100;
  static constexpr int USER_HP_TO_ACTIVATE_UI_WARNING = 70;
  static constexpr float USER_AMMO_PERCENT_TO_ACTIVATE_RELOAD_BTN_WARNING_ANIMATION = 0.33f;
  static constexpr int SecondsInMinute = 60;
  static constexpr int SecondsInDay = 86400;

  static constexpr const char* TimeOfPausePrefsKey = "TimeOfPause";
  static constexpr const char* TimeFormat = "yyyy-MM-dd HH:mm:ss";
  static constexpr const char* VCurLocTerm = "Gui/txtVCur_Name";
  static constexpr const char* RCurLocTerm = "Gui/txtRCur_Name";
  static constexpr const char* PVPCurLocTerm = "Gui/txtPVPCur_Name";

  // Sprites of currencies, and of prices that were valid before.
  static constexpr const char* GoldSpriteName = "IconMoney";
  static constexpr const char* GemsSpriteName = "IconGold";
  static constexpr const char* KeySpriteName = "IconKeyPupr";
  static constexpr const char* SeasonPointsSpriteName = "IconSPoints";
  static constexpr const char* FragmentBpSpriteName = "IconFragment";
  static constexpr const char* PrevGoldSpriteName = "IconGoldWhiteMood";
  static constexpr const char* PrevKeySpriteName = "IconKeyPupr";
  static constexpr const char* PrevSeasonPointsSpriteName = "IconSPoints";
  static constexpr const char* PrevFragmentBpSpriteName = "IconFragment";
  // Behind buttons that buy.
  static constexpr const char* GoldBuyBtnSpriteName = "BgAzureInfoTable";
  static constexpr const char* GemsBuyBtnSpriteName = "BgYellowInfoTable";
  static constexpr const char* KeysBuyBtnSpriteName = "BgBlackMood";
  static constexpr const char* SeasonPointsBuyBtnSpriteName = "BgAzureInfoTable";
  static constexpr const char* FragmentBpBuyBtnSpriteName = "BgGreenInfoTableFragments";
  // Of rewards.
  static constexpr const char* REWARD_ICON_VCUR = "IconMoneyContracts";
  static constexpr const char* REWARD_ICON_RCUR = "IconGoldColorContracts";
  static constexpr const char* REWARD_ICON_PCUR = "IconKeysContracts";
  static constexpr const char* REWARD_ICON_HEALTH = "IconHealth";

  static constexpr const char* DecalGroupsPath = "Textures/Decals/Diffuse/";
  // Models for battles, for the player's own hands, and for the menu.
  static constexpr const char* LoadingWeaponPath = "Weapons/Prefabs/";
  static constexpr const char* LoadingWeaponFirstlookPath = "Weapons/FirstLookPrefabs/";
  static constexpr const char* LoadingWeaponMenuPath = "Weapons/Prefabs/";
  static constexpr const char* LoadingGrenadePath = "Grenades/Prefabs/";
  static constexpr const char* LoadingGrenadeFirstlookPath = "Grenades/FirstLookPrefabs/";
  static constexpr const char* LoadingGrenadeMenuPath = "Grenades/Prefabs/";
  static constexpr const char* LoadingKillstreakPath = "Killstreaks/Prefabs/";
  static constexpr const char* LoadingKillstreakFirstlookPath = "Killstreaks/FirstLookPrefabs/";
  static constexpr const char* LoadingKillstreakMenuPath = "Gui/Prefabs/Menu3DModels/KillStreaks/";
  static constexpr const char* LoadingBoosterPath = "Boosters/Prefabs/";
  static constexpr const char* LoadingBoosterFirstlookPath = "Boosters/FirstLookPrefabs/";
  static constexpr const char* LoadingBoosterMenuPath = "Gui/Prefabs/Menu3DModels/Boosters/";
  static constexpr const char* LoadingBombPath = "Misc/";
  static constexpr const char* LoadingBombFirstlookPath = "Weapons/FirstLookPrefabs/";
  static constexpr const char* LoadingAccessoriesPath = "Accessories/";

  // Names of objects. The third is the first bone of characters.
  static constexpr const char* WeaponCameraKey = "WeaponCamera";
  static constexpr const char* GrenadeKey = "Grenade";
  static constexpr const char* ChatacterRootName = "CATRigPelvis";
  static constexpr const char* EnemFighter = "Enemy_Fighter_locomotion";

  // The game in the stores; the first address takes the package id at its end.
  static constexpr const char* GoogleStoreGameLink = "https://store.example/details?id=";
  static constexpr const char* HuaweiGameAppGalleryID = "C0";
};
