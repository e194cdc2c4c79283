#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// The enumerations of the catalogue. The numbers are those of the servers; the names are parts of terms and paths.

NAMED_ENUM(JexItemType, NONE = 0, WEAPON = 1, ENHANCER = 2, WEAR = 3, BLUEPRINT = 5, GRENADE = 7, WEAPON_PART = 8,
           BOOSTER = 9, KILLSTREAK = 10, CARD = 11, MEDAL = 12)
NAMED_ENUM(ItemRarityType, None = -1, Common = 0, Rare = 1, Legendary = 2, Supreme = 3, Ancient = 4)
NAMED_ENUM(ItemStateType, Disable = 0, Enable = 1, Upgrade = 2, OnlyInChest = 3, OnlyInBank = 4, OnlyInSeason = 5,
           OnlyInAchievement = 6)

// How long something is bought for. For grenades and boosters it stands for a number of pieces.
NAMED_ENUM(DurationType, NONE = 0, DAY = 1, WEEK = 2, MONTH = 3, PERMANENT = 4)

NAMED_ENUM(JexWearType, None = 0, Hats = 1, Masks = 2, Gloves = 3, Shirts = 4, Pants = 5, Boots = 6, Backpacks = 7,
           Others = 8, Heads = 9)

// What a hit does to a player besides the damage.
NAMED_ENUM(ImpactType, None = 0, Fire = 1, Blood = 2, Poison = 3, Electro = 4, Frost = 5, Biohazard = 6, Stunning = 7,
           Blindness = 8)

NAMED_ENUM_OF(GrenadeType, std::uint8_t, None = 0, Explosive = 1, Flashbang = 2, Smoke = 3, Fire = 4, Toxic = 5)
// The places of a kit for grenades; GrenadeSlot calls it Slot.
NAMED_ENUM_OF(GrenadeSlotNumber, std::uint8_t, None = 0, Explosive = 1, Tactical = 2, Last = 3)
NAMED_ENUM_OF(KillStreakType, std::uint8_t, None = 0, RocketLauncher = 1, Radar = 2, AntiRadar = 3, Turret = 4,
              RCBombCar = 5, HelicopterTurret = 6, Shield = 7, Juggernaut = 8, Flamer = 9, GrenadeLauncher = 10)
// As battles name them; the catalogue has Booster::Type.
NAMED_ENUM_OF(BoosterType, std::uint8_t, None = 0, Medkit = 1, ArmorMedkit = 2)
NAMED_ENUM(WeaponPartMark, NONE = 0, S = 1, M = 2, L = 3, XL = 4)
// The places of the profile for medals; MedalSlot calls it Slot.
NAMED_ENUM(MedalSlotNumber, None = 0, First = 1, Second = 2)

// What a bundle of the bank consists of.
NAMED_ENUM(BankPackageItemType, NONE = 0, WEAPON = 1, ENHANCER = 2, WEAR = 3, BLUEPRINT = 5, GRENADE = 7,
           WEAPON_PART = 8, BOOSTER = 9, KILLSTREAK = 10, CARD = 11, LOGO = 12, VCUR = 20, RCUR = 21, PCUR = 22)
// What a chest may contain: from 10 to 99 items of the catalogue, the others are only pictures.
NAMED_ENUM(FakeChestDrop, VCUR = 1, RCUR = 2, EXP = 3, PCUR = 4, ENHANCER = 10, WEAPON_PART = 12, BOOSTER = 18,
           CARD = 19, BLUEPRINT_WEAR = 20, BLUEPRINT_WEAPON = 21, WEAPON = 22, WEAR = 23, GRENADE = 24,
           WEAPON_TEMPORAL = 25, KILLSTRIKE = 26, LOGO = 27, FAKE_MASKS = 100, FAKE_ARMOR = 101, FAKE_WEAPON = 102,
           FAKE_BLUEPRINT_WEAPON = 103, FAKE_BLUEPRINT_WEAR = 104, FAKE_WEAPON_TEMPORAL = 105,
           FAKE_BLUEPRINT_MASK = 106, FAKE_BLUEPRINT_ARMOR = 107, FAKE_KILLSTRIKE = 108, FAKE_CARD = 109,
           FAKE_WEAPON_PART_SKIN = 110, FAKE_WEAPON_PART = 111, FAKE_LOGO = 112)
