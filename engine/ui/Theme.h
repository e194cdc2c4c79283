#pragma once

#include "engine/math/Colour.h"

// How everything looks that nobody has drawn: dark blue steel with one accent. All sizes in UI units.
namespace engine::Theme {

inline constexpr Colour BACKGROUND = Colour::FromBytes(0x0E, 0x16, 0x22);
inline constexpr Colour PANEL = Colour::FromBytes(0x16, 0x21, 0x31, 0xF4);
inline constexpr Colour SUB_PANEL = Colour::FromBytes(0x1E, 0x2C, 0x40);
inline constexpr Colour FIELD = Colour::FromBytes(0x0B, 0x12, 0x1C);
inline constexpr Colour LINE = Colour::FromBytes(0x36, 0x4B, 0x66);
inline constexpr Colour ACCENT = Colour::FromBytes(0xD4, 0x82, 0x24);
inline constexpr Colour BUTTON = Colour::FromBytes(0x2B, 0x45, 0x66);
inline constexpr Colour TEXT = Colour::FromBytes(0xE8, 0xEE, 0xF5);
inline constexpr Colour TEXT_DIM = Colour::FromBytes(0x8F, 0xA3, 0xBA);

inline constexpr int MARGIN = 24;
inline constexpr int GAP = 12;
inline constexpr int TEXT_SIZE = 20;
inline constexpr int BUTTON_HEIGHT = 52;
inline constexpr int ROW_HEIGHT = 36;
inline constexpr int FINGER = 62;  // the least height of rows that are tapped

}  // namespace engine::Theme
