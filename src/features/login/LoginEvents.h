#pragma once
#include "core/Event.h"
#include <memory>

struct ServerList;
struct ServerRecord;

inline constexpr EventName<> ON_LOGIN_TIMEOUT{"ON_LOGIN_TIMEOUT"}; // entering the game got no reply in time
inline constexpr EventName<> ON_ROLE_REFUSED{"ON_ROLE_REFUSED"}; // the server didn't create the new role
inline constexpr EventName<> ON_SOCKET_DISCONNECTED{"ON_SOCKET_DISCONNECTED"}; // open requests won't be answered
inline constexpr EventName<const ServerRecord &> CHOOSE_SERVER_INFO_CHANGED{"CHOOSE_SERVER_INFO_CHANGED"};
inline constexpr EventName<const std::shared_ptr<ServerList> &> LOGIN_INFO_CHANGED{"LOGIN_INFO_CHANGED"};
