#pragma once
#include "core/Event.h"
#include "net/messages/pt_15.h"

struct ComposeRow;

inline constexpr EventName<> ON_PACK_UPDATE{"ON_PACK_UPDATE"}; // the content of a whole bag has changed
// The cell is empty if num is 0.
inline constexpr EventName<const DATA_GOODS_BRIEF &> ON_PACK_CELL_UPDATE{"ON_PACK_CELL_UPDATE"};
// Passes the compose rule of the material that was chosen in the bag, or null after goods were composed.
inline constexpr EventName<const ComposeRow *> ON_COMPOSE_INFO_UPDATE{"ON_COMPOSE_INFO_UPDATE"};
inline constexpr EventName<> ON_ONEKEY_COMPOSE_SUCCESS{"ON_ONEKEY_COMPOSE_SUCCESS"};
// The server's reply after the player has used an item. Also triggered if the server refused the request.
inline constexpr EventName<const ItemUsed &> ON_USE_GOOD_RESULT{"ON_USE_GOOD_RESULT"};
inline constexpr EventName<const std::vector<ObjId> &> ON_GET_NEW_EQUIP{"ON_GET_NEW_EQUIP"};
