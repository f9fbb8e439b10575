#pragma once
#include "core/Event.h"

// Numbers behind the badges of the main screens changed.
inline constexpr EventName<> ON_CHECK_FUNCTION_NOTICE_UPDATE{"ON_CHECK_FUNCTION_NOTICE_UPDATE"};
inline constexpr EventName<> ON_MAINUI_MISC_INFO_CHANGE{"ON_MAINUI_MISC_INFO_CHANGE"};
inline constexpr EventName<> ON_CHECK_NOTICE_UPDATE{
	"ON_CHECK_NOTICE_UPDATE"}; // whether something can be learnt or raised
inline constexpr EventName<int> ON_RECOMMEND_FRIENDS{"ON_RECOMMEND_FRIENDS"}; // 1 when there are some, 0 once seen
