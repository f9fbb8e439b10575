#pragma once
#include "core/Event.h"

using StaminaTerms = struct SCMD13041;

inline constexpr EventName<> ON_ROLE_ATTR_UPDATED{"ON_ROLE_ATTR_UPDATED"};
inline constexpr EventName<> ON_ROLE_LEVEL_UP{"ON_ROLE_LEVEL_UP"};
inline constexpr EventName<> ON_COIN_NUM_CHANGE{"ON_COIN_NUM_CHANGE"};
inline constexpr EventName<> ON_FIGHTING_SPIRIT_NUM_CHANGE{"ON_FIGHTING_SPIRIT_NUM_CHANGE"};
// The data of a general has changed, or the player has more or fewer coins to upgrade generals.
inline constexpr EventName<> ON_GENERAL_INFO_UPDATE{"ON_GENERAL_INFO_UPDATE"};
inline constexpr EventName<> BUY_PS_SUCCESS{"BUY_PS_SUCCESS"};
inline constexpr EventName<> ON_UPDATE_FIRSTRECHARGE_STATE{"ON_UPDATE_FIRSTRECHARGE_STATE"};
// The data on the recovery and the price of stamina has arrived.
inline constexpr EventName<const StaminaTerms &> FINISH_PULL_PS_DATA{"FINISH_PULL_PS_DATA"};
// ON_FUNCTION_OPEN announces in town that a function of the game has opened. ON_FUNCTION_STATUS_CHANGE is triggered
// when the server has sent the list of all open functions.
inline constexpr EventName<int> ON_FUNCTION_OPEN{"ON_FUNCTION_OPEN"};
inline constexpr EventName<> ON_FUNCTION_STATUS_CHANGE{"ON_FUNCTION_STATUS_CHANGE"};
