#pragma once
#include "core/Event.h"
#include "net/messages/pt_15.h"

inline constexpr EventName<> ON_EQUIP_INFO_UPDATE{"ON_EQUIP_INFO_UPDATE"}; // what is worn changed
inline constexpr EventName<> ON_EQUIP_STRENGTHEN_INFO_UPDATE{"ON_EQUIP_STRENGTHEN_INFO_UPDATE"}; // it took
inline constexpr EventName<> ON_EQUIP_STRENGTHEN_FAILED{"ON_EQUIP_STRENGTHEN_FAILED"}; // paid in vain
inline constexpr EventName<int> ON_EQUIP_INLAY_STONE_RET{"ON_EQUIP_INLAY_STONE_RET"}; // the result's code
// An item of the bag was chosen to rise in quality; null when one rose.
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_UPGRADE_QUALITY_INFO_UPDATE{"ON_UPGRADE_QUALITY_INFO_UPDATE"};

// Things were taken apart. Who shows how it happens tells afterwards what came of it.
struct Decomposed {
	int command; // of the reply
	std::function<void()> showResult;
};
inline constexpr EventName<const Decomposed &> ON_DECOMPOSE_SUCCESS{"ON_DECOMPOSE_SUCCESS"};

// A worn item as it is, and as it would be with what the wash brought.
struct Washed {
	DATA_GOODS_BRIEF before, after;
	std::vector<DATA_WASH_RESULT> results;
};
inline constexpr EventName<const Washed *> ON_EQUIP_WASH{"ON_EQUIP_WASH"}; // null when it failed
// The wash was kept, or thrown away; null when the item isn't worn any more.
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_SAVE_EQUIP_WASH{"ON_SAVE_EQUIP_WASH"};
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_UNSAVE_EQUIP_WASH{"ON_UNSAVE_EQUIP_WASH"};

inline constexpr EventName<const SCMD15033 &> ON_JADE_STONE_SUITE_INFO_CHANGE{"ON_JADE_STONE_SUITE_INFO_CHANGE"};
