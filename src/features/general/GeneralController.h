#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"
#include <map>

struct GoodsRow;

// ON_GENERAL_INFO_UPDATE, in RoleEvents.h, follows each but the last one, which it precedes.
inline constexpr EventName<> ON_GENERAL_UPGRADE_SUCCESS{"ON_GENERAL_UPGRADE_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_UPSTAR_SUCCESS{"ON_GENERAL_UPSTAR_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_ACTIVATE_SUCCESS{"ON_GENERAL_ACTIVATE_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_GETREADY_SUCCESS{"ON_GENERAL_GETREADY_SUCCESS"};

using GeneralInfo = DATA_GENERAL_INFO;

// The subtypes of what generals use.
namespace GeneralGoods {
enum Value : int { SPIRIT = 1, BOOK };
}

// What one book teaches, and what that costs.
struct GeneralExpBook {
	int exp = 0, coin = 0;
};
GeneralExpBook parseGeneralExpBookOtherData(const std::vector<int> &numbers); // of its row

// The generals who serve the player, and the one who fights beside him. Rows of the tables are named by their own ids,
// the server's generals by their instance.
class GeneralController {
public:
	void start();

	void query_info();
	void query_on_camp_general();
	void general_upgrade(ObjId general, const std::vector<DATA_REWARD_ITEM> &books);
	void general_upstar(ObjId general);
	void general_get_ready(ObjId general, bool fights);
	void general_activate(int id);

	struct Data {
		std::map<int, GeneralInfo> general_infos; // who has been won, by their rows
		int total_add_power = 0; // what all of them add to the player
		DATA_BATTLE_ATTR total_add_ba;
	};
	const Data &get_general_data() const { return data; }
	const GeneralInfo *get_general_info(int id) const; // null while he isn't won
	int get_activated_general_num() const { return static_cast<int>(data.general_infos.size()); }
	const GeneralInfo *get_on_camp_general() const { return onCamp ? &*onCamp : nullptr; } // who joins in battles

	// Whether the player has what it takes; for one who isn't won yet the first asks whether he can be.
	bool isGeneralCanUpStar(int id) const;
	bool isGeneralCanUpLv(int id) const;
	bool isAnyGeneralCanUpStar() const;
	bool isAnyGeneralCanUpLv() const;
	bool isGeneralAnyCanDo() const { return isAnyGeneralCanUpStar() || isAnyGeneralCanUpLv(); }

	void use_general_goods(const GoodsRow &goods); // shows whom they are for

private:
	template <class Reply> void hear(EventName<> success, const char *movement);
	void onGetReady(const SCMD13504 &reply);
	void joinScene(int64_t scene) const;

	Data data;
	std::optional<GeneralInfo> onCamp;
	Subscription entry;
};
