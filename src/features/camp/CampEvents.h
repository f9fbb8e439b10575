#pragma once
#include "core/Event.h"
#include "net/messages/pt_45.h"

inline constexpr EventName<const SCMD45020 &> ON_CAMP_EXCHANGE_INFO_UPDATE{
	"ON_CAMP_EXCHANGE_INFO_UPDATE"}; // coins were bought
