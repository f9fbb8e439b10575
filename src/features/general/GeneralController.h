#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"
#include <map>

struct GoodsRow;

// Right after each of the first three events, ON_GENERAL_INFO_UPDATE (in RoleEvents.h) is triggered, too. With the last
// event, the order is reversed: ON_GENERAL_INFO_UPDATE comes first.
inline constexpr EventName<> ON_GENERAL_UPGRADE_SUCCESS{"ON_GENERAL_UPGRADE_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_UPSTAR_SUCCESS{"ON_GENERAL_UPSTAR_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_ACTIVATE_SUCCESS{"ON_GENERAL_ACTIVATE_SUCCESS"};
inline constexpr EventName<> ON_GENERAL_GETREADY_SUCCESS{"ON_GENERAL_GETREADY_SUCCESS"};

using GeneralInfo = DATA_GENERAL_INFO;
inline bool fightsBesideHero(const GeneralInfo &general)
{
	return general.fight == 1;
}

// The subtypes of items for generals.
namespace GeneralGoods {
enum Value : int { SPIRIT = 1, BOOK };
}

// The experience that one book gives, and the price for using it.
struct GeneralExpBook {
	int exp = 0, coin = 0;
};
// `numbers` are the `other_data` of the book's table row.
GeneralExpBook parseGeneralExpBookOtherData(const std::vector<int> &numbers);

// The player's generals, and the one who fights beside the hero. Functions take either an int, which is the id of the
// general's table row, or an ObjId, which the server has given to one of the player's generals.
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
		std::map<int, GeneralInfo> general_infos; // the player's generals, by the ids of their table rows
		int total_add_power = 0; // power that all generals together add to the hero's
		DATA_BATTLE_ATTR total_add_ba;
	};
	const Data &get_general_data() const { return data; }
	const GeneralInfo *get_general_info(int id) const; // null for a general the player doesn't have
	int get_activated_general_num() const { return static_cast<int>(data.general_infos.size()); }
	// Returns the general who fights beside the hero, or null.
	const GeneralInfo *get_on_camp_general() const { return onCamp ? &*onCamp : nullptr; }

	// Whether the player can pay for the next star or level. For a general the player doesn't have yet, the first
	// function tells whether the general can be activated.
	bool isGeneralCanUpStar(int id) const;
	bool isGeneralCanUpLv(int id) const;
	bool isAnyGeneralCanUpStar() const;
	bool isAnyGeneralCanUpLv() const;
	bool isGeneralAnyCanDo() const { return isAnyGeneralCanUpStar() || isAnyGeneralCanUpLv(); }

	void use_general_goods(const GoodsRow &goods); // opens the screen on which the item is used

private:
	template <class Reply> void subscribeToUpgrade(EventName<> successEvent, const char *successAnimation);
	void onFightingGeneralChanged(const FightingGeneralSet &reply);
	void placeGeneralInScene(int64_t scene) const;

	Data data;
	std::optional<GeneralInfo> onCamp;
	Subscription sceneSubscription;
};
