#pragma once
#include "core/Event.h"

inline constexpr EventName<> ON_GUILD_CHANGED{"ON_GUILD_CHANGED"}; // what is known of the guild, but for its members
inline constexpr EventName<> ON_GUILD_MEMBERS_CHANGED{"ON_GUILD_MEMBERS_CHANGED"}; // one went, gave or has another post
