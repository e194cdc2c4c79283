#pragma once

#include <cstdint>

#include "battle/core/BattleFwd.h"

// What the HUD's headers name of the battle and of the engine, without including it.

class IBattleEventsManager;
class IBattlePlayersList;
class IBattleUnitsList;
enum class BattleTeam : std::uint8_t;
enum class WeaponType : std::uint8_t;

namespace Battle {
class BaseThirdLookCombatUnit;
class IPlayersRelationshipsController;
}  // namespace Battle

namespace GameLogic::Reward {
enum class RewardType : std::uint8_t;
}

namespace engine {
class AlphaTween;
class Button;
class Camera;
class Grid;
class Label;
class LocalisedLabel;
class LocalisedParams;
class Panel;
class ScaleTween;
class Slider;
class SpriteWidget;
class TableLayout;
class Texture;
class TextureWidget;
class UIRoot;
class Widget;
}  // namespace engine
