#pragma once
#include "core/Event.h"

// The numbers and marks on the icons in town and its menus may have changed.
inline constexpr EventName<> ON_CHECK_FUNCTION_NOTICE_UPDATE{"ON_CHECK_FUNCTION_NOTICE_UPDATE"};
inline constexpr EventName<> ON_MAINUI_MISC_INFO_CHANGE{"ON_MAINUI_MISC_INFO_CHANGE"};
// What the player can learn or upgrade may have changed.
inline constexpr EventName<> ON_CHECK_NOTICE_UPDATE{"ON_CHECK_NOTICE_UPDATE"};
// The number on an icon's badge has changed. The arguments are the icon (Misc) and the number, or 0 and 0 if only the
// glow of the icon for events may have changed.
inline constexpr EventName<int, int> MAINUI_MISC_NUM_CHANGE{"MAINUI_MISC_NUM_CHANGE"};

// An invitation or offer has appeared or ended, so the town updates the icons for them (TownOffer).
inline constexpr EventName<> ON_TEAM_DUNGEON_INVITATION_STATUS{"ON_TEAM_DUNGEON_INVITATION_STATUS"};
inline constexpr EventName<> ON_ABYSS_INVITE_RECEIVED{"ON_ABYSS_INVITE_RECEIVED"};
inline constexpr EventName<> ON_TEAM_3V3_INVITATION_STATUS{"ON_TEAM_3V3_INVITATION_STATUS"};
inline constexpr EventName<> ON_CAMPWAR_ASSIST_INVITATION{"ON_CAMPWAR_ASSIST_INVITATION"};
inline constexpr EventName<> ON_ONE_YUAN_ACTIVITY_STATUS{"ON_ONE_YUAN_ACTIVITY_STATUS"};
inline constexpr EventName<> ON_TEN_YUAN_ACTIVITY_STATUS{"ON_TEN_YUAN_ACTIVITY_STATUS"};
// 1 for new recommendations, 0 when the player has seen them.
inline constexpr EventName<int> ON_RECOMMEND_FRIENDS{"ON_RECOMMEND_FRIENDS"};
