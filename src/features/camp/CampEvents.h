#pragma once
#include "core/Event.h"
#include "net/messages/pt_45.h"

// How a field or stable stands now, and whether it may be dug open next.
inline constexpr EventName<const DATA_CAMP_FACILITY &, bool> ON_CAMP_FACILITY_INFO_UPDATE{
	"ON_CAMP_FACILITY_INFO_UPDATE"};
inline constexpr EventName<> ON_CAMP_GENERAL_INFO_UPDATE{"ON_CAMP_GENERAL_INFO_UPDATE"}; // level, experience, visitors
inline constexpr EventName<const std::vector<DATA_CAMP_VISITOR> &> ON_CAMP_VISITOR_ARRIVE{"ON_CAMP_VISITOR_ARRIVE"};
inline constexpr EventName<const SCMD45002 &> ON_CAMP_VISITOR_ASSIGNED_SUCCESS{
	"ON_CAMP_VISITOR_ASSIGNED_SUCCESS"}; // he goes
inline constexpr EventName<> SHOW_CAMP_UPGRADE_NPC{"SHOW_CAMP_UPGRADE_NPC"}; // the experience of this level is full
inline constexpr EventName<> ON_CAMP_UPGRADE_SUCCESS{"ON_CAMP_UPGRADE_SUCCESS"};
inline constexpr EventName<> ON_CAMP_NPC_STATE_CHANGE{"ON_CAMP_NPC_STATE_CHANGE"}; // what manager and bank offer
inline constexpr EventName<const SCMD45010 &> ON_CAMP_GAMBLE_RESULT{"ON_CAMP_GAMBLE_RESULT"};
inline constexpr EventName<const SCMD45020 &> ON_CAMP_EXCHANGE_INFO_UPDATE{
	"ON_CAMP_EXCHANGE_INFO_UPDATE"}; // coins were bought
inline constexpr EventName<> ON_CAMP_BUSINESS_GOODS_REFRESH{"ON_CAMP_BUSINESS_GOODS_REFRESH"};
