#pragma once
#include "core/Event.h"

inline constexpr EventName<> ON_GUILD_CHANGED{"ON_GUILD_CHANGED"}; // the guild's data except its members
inline constexpr EventName<> ON_GUILD_MEMBERS_CHANGED{"ON_GUILD_MEMBERS_CHANGED"}; // members, their posts or donations
