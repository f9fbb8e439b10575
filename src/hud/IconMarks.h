#pragma once
#include "engine/Node.h"

// The marks on icons in town and in its menus. An icon has each mark at most once, as a child with this tag.
enum IconMark { FIXED_GLOW = 35, GLOW = 227, NUMBER = 228, NOTICE = 229, PICTURE_MARK = 230 };

inline constexpr Vec2 ICON_CORNER{30, 30}; // relative to the icon's middle

void showNotice(Node &icon, bool on, Vec2 at = ICON_CORNER); // "!": the player can do something
void showNumber(Node &icon, int count, Vec2 at = ICON_CORNER); // a badge with a number; hidden for 0
void showGlow(Node &icon, bool on, int mark = GLOW, Vec2 at = {});
void showNewMark(Node &icon); // for a function that has just opened
