#pragma once
#include "core/Event.h"

inline constexpr EventName<> ON_FRIEND_LIST_UPDATE{"ON_FRIEND_LIST_UPDATE"};
// The number of unread chats or of invitations has changed.
inline constexpr EventName<> ON_PRIVATE_CHAT_NUM_CHANGE{"ON_PRIVATE_CHAT_NUM_CHANGE"};
inline constexpr EventName<> ON_GET_PS_LIST_UPDATE{"ON_GET_PS_LIST_UPDATE"};
