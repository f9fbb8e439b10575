#pragma once
#include "core/Event.h"
#include <string>

// The account that is logged in to the store.
struct StoreAccount {
	std::string account, nickname, token;
	std::string time; // seconds since 1970, by the store's clock
};

inline constexpr EventName<const StoreAccount &> PLATFORM_SDK_ENTER_GAME_SUCCESS{"PLATFORM_SDK_ENTER_GAME_SUCCESS"};
inline constexpr EventName<> PLATFORM_SDK_ENTER_GAME_FAILED{"PLATFORM_SDK_ENTER_GAME_FAILED"};
inline constexpr EventName<> PLATFORM_SDK_LOGOUT{"PLATFORM_SDK_LOGOUT"};
inline constexpr EventName<> ON_RECORD_AUDIO_COMPLETE{"ON_RECORD_AUDIO_COMPLETE"};
inline constexpr EventName<> ON_VOICE_PLAY_COMPLETE{"ON_VOICE_PLAY_COMPLETE"};
