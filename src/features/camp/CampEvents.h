#pragma once
#include "core/Event.h"
#include "net/messages/pt_45.h"

// The new state of a field or stable, and whether the player may open it next.
inline constexpr EventName<const DATA_CAMP_FACILITY &, bool> ON_CAMP_FACILITY_INFO_UPDATE{
	"ON_CAMP_FACILITY_INFO_UPDATE"};
inline constexpr bool CAN_OPEN = true, CANT_OPEN = false;
// The level, the experience or the visitors of the barracks have changed.
inline constexpr EventName<> ON_CAMP_GENERAL_INFO_UPDATE{"ON_CAMP_GENERAL_INFO_UPDATE"};
inline constexpr EventName<const std::vector<DATA_CAMP_VISITOR> &> ON_CAMP_VISITOR_ARRIVE{"ON_CAMP_VISITOR_ARRIVE"};
// A visitor leaves the yard, to work or to go away.
inline constexpr EventName<const BarracksVisitorLeft &> ON_CAMP_VISITOR_ASSIGNED_SUCCESS{
	"ON_CAMP_VISITOR_ASSIGNED_SUCCESS"};
inline constexpr EventName<> SHOW_CAMP_UPGRADE_NPC{"SHOW_CAMP_UPGRADE_NPC"}; // the barracks are about to rise a level
inline constexpr EventName<> ON_CAMP_UPGRADE_SUCCESS{"ON_CAMP_UPGRADE_SUCCESS"};
// The signs above the manager and the banker may change.
inline constexpr EventName<> ON_CAMP_NPC_STATE_CHANGE{"ON_CAMP_NPC_STATE_CHANGE"};
inline constexpr EventName<const BarracksDicePlayed &> ON_CAMP_GAMBLE_RESULT{"ON_CAMP_GAMBLE_RESULT"};
// The player has bought coins. CampController has already counted the trade.
inline constexpr EventName<const GoldExchangedAtBank &> ON_CAMP_EXCHANGE_INFO_UPDATE{"ON_CAMP_EXCHANGE_INFO_UPDATE"};
inline constexpr EventName<> ON_CAMP_BUSINESS_GOODS_REFRESH{"ON_CAMP_BUSINESS_GOODS_REFRESH"};
