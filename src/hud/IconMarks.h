#pragma once
#include "engine/Node.h"

// What an icon of the town, its grid or its hubs carries when something waits behind it. Each stands once, under the
// icon's children by these tags.
enum IconMark { FIXED_GLOW = 35, GLOW = 227, NUMBER = 228, NOTICE = 229, PICTURE_MARK = 230 };

inline constexpr Vec2 ICON_CORNER{30, 30}; // from its middle

void showNotice(Node &icon, bool on, Vec2 at = ICON_CORNER); // "!": something to do
void showNumber(Node &icon, int count, Vec2 at = ICON_CORNER); // how much waits; none for 0
void showGlow(Node &icon, bool on, int mark = GLOW, Vec2 at = {});
void showNew(Node &icon); // it has just opened
