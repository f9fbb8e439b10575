#pragma once
#include "core/Event.h"

// Numbers behind the badges of the main screens changed.
inline constexpr EventName<> ON_CHECK_FUNCTION_NOTICE_UPDATE{"ON_CHECK_FUNCTION_NOTICE_UPDATE"};
inline constexpr EventName<> ON_MAINUI_MISC_INFO_CHANGE{"ON_MAINUI_MISC_INFO_CHANGE"};
inline constexpr EventName<> ON_CHECK_NOTICE_UPDATE{
	"ON_CHECK_NOTICE_UPDATE"}; // whether something can be learnt or raised
// One of the town's gifts (Misc) and how much waits there; 0 when only their shine changes.
inline constexpr EventName<int, int> MAINUI_MISC_NUM_CHANGE{"MAINUI_MISC_NUM_CHANGE"};

// An invitation or a gift came or went: the town asks what is offered (TownOffer).
inline constexpr EventName<> ON_TEAM_DUNGEON_INVITATION_STATUS{"ON_TEAM_DUNGEON_INVITATION_STATUS"};
inline constexpr EventName<> ON_ABYSS_INVITE_RECEIVED{"ON_ABYSS_INVITE_RECEIVED"};
inline constexpr EventName<> ON_TEAM_3V3_INVITATION_STATUS{"ON_TEAM_3V3_INVITATION_STATUS"};
inline constexpr EventName<> ON_CAMPWAR_ASSIST_INVITATION{"ON_CAMPWAR_ASSIST_INVITATION"};
inline constexpr EventName<> ON_ONE_YUAN_ACTIVITY_STATUS{"ON_ONE_YUAN_ACTIVITY_STATUS"};
inline constexpr EventName<> ON_TEN_YUAN_ACTIVITY_STATUS{"ON_TEN_YUAN_ACTIVITY_STATUS"};
inline constexpr EventName<int> ON_RECOMMEND_FRIENDS{"ON_RECOMMEND_FRIENDS"}; // 1 when there are some, 0 once seen
