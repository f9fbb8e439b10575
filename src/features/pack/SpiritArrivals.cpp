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
bool isWeaponSpirit(int goodsId)
{
	constexpr int FIRST_DIGITS = 8902;
	return goodsId / 10000 == FIRST_DIGITS;
}

bool isGeneralSpirit(int goodsId)
{
	constexpr int FIRST_DIGITS = 8701;
	return goodsId / 10000 == FIRST_DIGITS;
}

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
		if(!general || !isFunctionOpen(FunctionIDS::General))
			return false;
		return the<GeneralController>().isGeneralCanUpStar(general->id);
	}

	const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id);
	if(!weapon || !isFunctionOpen(FunctionIDS::SacredWeapon))
		return false;
	const auto *ownWeapon = the<SacredWeaponController>().get_sacred_weapon_info(weapon->id);
	const int nextStar = ownWeapon ? ownWeapon->star + 1 : 0;
	return check_weapon_can_upstar(weapon->id, nextStar).ok;
}
}

bool isSpirit(int goodsId)
{
	return isWeaponSpirit(goodsId) || isGeneralSpirit(goodsId);
}

const SacredWeaponRow *findWeaponByGoods(int goodsId)
{
	const auto weapons = the<SacredWeaponCfg>().get_all_sacred_weapons();
	const auto it = std::find_if(weapons.begin(), weapons.end(), [&](auto *weapon) { return weapon->icon == goodsId; });
	return it == weapons.end() ? nullptr : *it;
}

const SacredWeaponRow *findWeaponBySpirit(int spiritId)
{
	constexpr int ID_DIFFERENCE = 10000; // between a weapon's spirit and the weapon's goods
	return findWeaponByGoods(spiritId - ID_DIFFERENCE);
}

void SpiritArrivals::addArrival(int goodsId, int countChange)
{
	constexpr int MIN_LEVEL = 20;
	if(countChange == 0) // the stack has only moved
		return;
	if(isHandled) {
		arrivals.clear();
		isHandled = false;
	}
	const auto type = isWeaponSpirit(goodsId) ? SpiritArrival::SACRED : SpiritArrival::GENERAL;
	arrivals[goodsId] = {goodsId, countChange, type};

	const auto isReady = [] {
		return the<RoleController>().get_lv() >= MIN_LEVEL && !the<Screens>().findScreen("DrawUI");
	};
	if(arrivals.size() == 1) {
		const bool canAnnounceNow = isReady() && the<Turns>().mayStartEntriesInTown();
		firstGoodsId = canAnnounceNow ? goodsId : 0;
	}
	the<Turns>().enqueue(
		Turns::spirits, [this] { announceArrivals(); }, isReady);
}

// Announces spirits of one kind. If several kinds have arrived, this is the first one, but only if the player was free
// in town when it came. While the screen of the expedition is open, nothing is announced.
void SpiritArrivals::announceArrivals()
{
	if(the<Screens>().findScreen("ExpeditionUI")) {
		firstGoodsId = 0;
		return;
	}

	isHandled = true;
	const auto firstArrival = arrivals.size() == 1 ? arrivals.begin() : arrivals.find(firstGoodsId);
	if(firstArrival != arrivals.end() && isWorthTelling(firstArrival->second))
		the<Screens>().show("GetSpecialShowUI", {.record = firstArrival->second});
}
