#include "features/pack/SpiritArrivals.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "features/general/GeneralController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
constexpr int OF_WEAPONS = 8902, OF_GENERALS = 8701; // first digits of the spirits' goods ids
constexpr int SPIRIT_OF_WEAPON = 10000; // id of a weapon's spirit minus the id of the weapon's goods
constexpr int FROM_LEVEL = 20;

bool isFunctionOpen(int function)
{
	return the<RoleController>().is_function_open(function);
}

bool isWorthTelling(const SpiritArrival &arrival)
{
	if(arrival.num <= 0)
		return false;
	if(arrival.type == SpiritArrival::GENERAL) {
		const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id);
		return isFunctionOpen(FunctionIDS::General) && general &&
			   the<GeneralController>().isGeneralCanUpStar(general->id);
	}
	const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id);
	if(!weapon || !isFunctionOpen(FunctionIDS::SacredWeapon))
		return false;
	const auto *owned = the<SacredWeaponController>().get_sacred_weapon_info(weapon->id);
	return check_weapon_can_upstar(weapon->id, owned ? owned->star + 1 : 0).ok;
}
}

bool isSpirit(int goodsId)
{
	return goodsId / 10000 == OF_WEAPONS || goodsId / 10000 == OF_GENERALS;
}

const SacredWeaponRow *findWeaponByGoods(int goodsId)
{
	const auto weapons = the<SacredWeaponCfg>().get_all_sacred_weapons();
	const auto it = std::find_if(weapons.begin(), weapons.end(), [&](auto *weapon) { return weapon->icon == goodsId; });
	return it == weapons.end() ? nullptr : *it;
}

const SacredWeaponRow *findWeaponBySpirit(int spiritId)
{
	return findWeaponByGoods(spiritId - SPIRIT_OF_WEAPON);
}

void SpiritArrivals::addArrival(int goodsId, int countChange)
{
	if(countChange == 0) // the stack has only moved
		return;
	if(std::exchange(isHandled, false))
		arrivals.clear();
	const auto type = goodsId / 10000 == OF_WEAPONS ? SpiritArrival::SACRED : SpiritArrival::GENERAL;
	arrivals[goodsId] = {goodsId, countChange, type};
	const auto isReady = [] {
		return the<RoleController>().get_lv() >= FROM_LEVEL && !the<Screens>().findScreen("DrawUI");
	};
	if(arrivals.size() == 1)
		firstGoodsId = isReady() && the<Turns>().mayStartEntriesInTown() ? goodsId : 0;
	the<Turns>().enqueue(
		Turns::spirits, [this] { announceArrivals(); }, isReady);
}

// Announces spirits of one kind. If several kinds have arrived, this is the first one, but only if the player was free in
// town when it came. While the screen of the expedition is open, nothing is announced.
void SpiritArrivals::announceArrivals()
{
	if(the<Screens>().findScreen("ExpeditionUI")) {
		firstGoodsId = 0;
		return;
	}
	isHandled = true;
	const auto it = arrivals.size() == 1 ? arrivals.begin() : arrivals.find(firstGoodsId);
	if(it != arrivals.end() && isWorthTelling(it->second))
		the<Screens>().show("GetSpecialShowUI", {.record = it->second});
}
