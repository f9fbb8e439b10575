#pragma once
#include "core/Event.h"
#include "net/messages/pt_15.h"

inline constexpr EventName<> ON_EQUIP_INFO_UPDATE{"ON_EQUIP_INFO_UPDATE"}; // the worn equipment has changed
inline constexpr EventName<> ON_EQUIP_STRENGTHEN_INFO_UPDATE{"ON_EQUIP_STRENGTHEN_INFO_UPDATE"}; // strengthening worked
inline constexpr EventName<> ON_EQUIP_STRENGTHEN_FAILED{"ON_EQUIP_STRENGTHEN_FAILED"}; // paid, but not strengthened
inline constexpr EventName<int> ON_EQUIP_INLAY_STONE_RET{"ON_EQUIP_INLAY_STONE_RET"}; // the server's result code
// An item in the bag was chosen for a quality upgrade. The argument is null when an upgrade has succeeded.
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_UPGRADE_QUALITY_INFO_UPDATE{"ON_UPGRADE_QUALITY_INFO_UPDATE"};

// Items were decomposed. The listener shows the animation, and then calls `showResult`.
struct Decomposed {
	std::function<void()> showResult;
};
inline constexpr EventName<const Decomposed &> ON_DECOMPOSE_SUCCESS{"ON_DECOMPOSE_SUCCESS"};

// A worn item before a wash, and as it would be if the result is kept.
struct Washed {
	DATA_GOODS_BRIEF before, after;
	std::vector<DATA_WASH_RESULT> results;
};
inline constexpr EventName<const Washed *> ON_EQUIP_WASH{"ON_EQUIP_WASH"}; // null if the wash failed
// The result of a wash was kept, or discarded. Null if the item isn't worn any more.
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_SAVE_EQUIP_WASH{"ON_SAVE_EQUIP_WASH"};
inline constexpr EventName<const DATA_GOODS_BRIEF *> ON_UNSAVE_EQUIP_WASH{"ON_UNSAVE_EQUIP_WASH"};

inline constexpr EventName<const OwnJadeSuitChanged &> ON_JADE_STONE_SUITE_INFO_CHANGE{
	"ON_JADE_STONE_SUITE_INFO_CHANGE"};
