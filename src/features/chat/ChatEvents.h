#pragma once
#include "core/Event.h"
#include "features/chat/ChatItem.h"

inline constexpr EventName<const ChatItems &> ON_RECV_CHAT_MSG{"ON_RECV_CHAT_MSG"}; // contains one new message
// The player has sent a private message.
inline constexpr EventName<const ChatItem &> ON_SEND_PRIVATE_CHAT{"ON_SEND_PRIVATE_CHAT"};
// The server has refused a message. The arguments are the number of the reason and an additional value.
inline constexpr EventName<int, int> ON_CHAT_STATUS{"ON_CHAT_STATUS"};
inline constexpr EventName<const std::string &> ON_RECV_NOTICE_MSG{"ON_RECV_NOTICE_MSG"}; // text of a scrolling notice
inline constexpr EventName<const std::string &> ON_EMOTION_ITEM_SELECT{"ON_EMOTION_ITEM_SELECT"}; // the emotion's code
inline constexpr EventName<int, int> ON_RECEIVE_VOICE_DATA{"ON_RECEIVE_VOICE_DATA"}; // voice id, and 0 for success
