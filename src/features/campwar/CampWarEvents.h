#pragma once
#include "core/Event.h"
#include "features/campwar/CampWarRules.h"

inline constexpr EventName<int> ON_CAMPWAR_START_EXPLOIT{"ON_CAMPWAR_START_EXPLOIT"}; // resource id of the new vein
inline constexpr EventName<> ON_CAMPWAR_EXPLOIT_INFO_UPDATE{"ON_CAMPWAR_EXPLOIT_INFO_UPDATE"};
inline constexpr EventName<> ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE{"ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE"};
inline constexpr EventName<int> ON_CAMPWAR_SEARCH_TARGET_RESULT{"ON_CAMPWAR_SEARCH_TARGET_RESULT"}; // result code
inline constexpr EventName<> ON_CAMPWAR_SEARCH_TARGET_CHANGE{"ON_CAMPWAR_SEARCH_TARGET_CHANGE"};
// The rewards that the player has collected, and the page that showed them.
inline constexpr EventName<const RewardItems &, CampWarPage> ON_CAMPWAR_REWARD_TAKEN_SUCCESS{
	"ON_CAMPWAR_REWARD_TAKEN_SUCCESS"};
inline constexpr EventName<> ON_CAMPWAR_DEFENSE_LOG_UPDATE{"ON_CAMPWAR_DEFENSE_LOG_UPDATE"};
