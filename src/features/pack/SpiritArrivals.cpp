/*
 * Collects spirits that reach the bag and announces at most one of them per turn, if the player
 * can use it now. addArrival stores the latest change for each goods id and queues a turn;
 * announceArrivals then picks an arrival and checks whether it is worth showing. The stored
 * arrivals form a batch that stays open until a turn has handled it, and the next arrival after
 * that starts a new one.
 */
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
// The first digits of a goods id tell what the goods are for. The last four are a running number.
constexpr int IDS_PER_KIND = 10000, WEAPON_SPIRITS = 8902, GENERAL_SPIRITS = 8701;

bool isWeaponSpirit(int goodsId)
{
	// Integer division drops the running number: 89020001 / 10000 is 8902.
	return goodsId / IDS_PER_KIND == WEAPON_SPIRITS;
}

// Used both to decide whether an arrival can be announced at once and as the condition passed
// along with the queued turn.
bool isPlayerFree()
{
	constexpr int MIN_LEVEL = 20;
	return the<RoleController>().get_lv() >= MIN_LEVEL && !the<Screens>().findScreen("DrawUI");
}

// Whether the player can activate or upgrade a general now.
bool canUseGeneralSpirit(int spiritId)
{
	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(spiritId);
	if(!general || !the<RoleController>().is_function_open(FunctionIDS::General))
		return false;
	return the<GeneralController>().isGeneralCanUpStar(general->id);
}

bool canUseWeaponSpirit(int spiritId)
{
	const SacredWeaponRow *weapon = findWeaponBySpirit(spiritId);
	if(!weapon || !the<RoleController>().is_function_open(FunctionIDS::SacredWeapon))
		return false;
	const auto *ownWeapon = the<SacredWeaponController>().get_sacred_weapon_info(weapon->id);
	// A weapon the player doesn't own yet is checked for star 0, one with 2 stars for star 3.
	const int nextStar = ownWeapon ? ownWeapon->star + 1 : 0;
	return check_weapon_can_upstar(weapon->id, nextStar).ok;
}

bool isWorthTelling(const SpiritArrival &arrival)
{
	// A negative change means that spirits were used up, which is no news.
	if(arrival.num <= 0)
		return false;
	return arrival.type == SpiritArrival::GENERAL ? canUseGeneralSpirit(arrival.goods_id)
												  : canUseWeaponSpirit(arrival.goods_id);
}
}

bool isSpirit(int goodsId)
{
	return isWeaponSpirit(goodsId) || goodsId / IDS_PER_KIND == GENERAL_SPIRITS;
}

const SacredWeaponRow *findWeaponByGoods(int goodsId)
{
	const auto weapons = the<SacredWeaponCfg>().get_all_sacred_weapons();
	// The weapon's icon field holds the id of its goods, so it serves as the key here.
	const auto it = std::find_if(weapons.begin(), weapons.end(), [&](auto *weapon) { return weapon->icon == goodsId; });
	return it == weapons.end() ? nullptr : *it;
}

const SacredWeaponRow *findWeaponBySpirit(int spiritId)
{
	constexpr int ID_DIFFERENCE = 10000; // between a weapon's spirit and the weapon's goods
	// Spirit 89020001 belongs to the weapon whose goods id is 89010001.
	return findWeaponByGoods(spiritId - ID_DIFFERENCE);
}

void SpiritArrivals::addArrival(int goodsId, int countChange)
{
	if(countChange == 0) // the stack has only moved
		return;
	// The old batch is dropped only now, not when it was announced.
	if(isHandled) {
		arrivals.clear();
		isHandled = false;
	}
	const auto type = isWeaponSpirit(goodsId) ? SpiritArrival::SACRED : SpiritArrival::GENERAL;
	// A change of 3 followed by one of 2 leaves 2, not 5.
	arrivals[goodsId] = {goodsId, countChange, type}; // only the latest change of each kind counts

	const bool isOnlyKind = arrivals.size() == 1;
	// Also true if the same goods change again while they are alone in the batch, so the place is
	// then judged anew. 0 stands for no such goods.
	if(isOnlyKind) {
		const bool canAnnounceNow = isPlayerFree() && the<Turns>().mayStartEntriesInTown();
		firstKindInTown = canAnnounceNow ? goodsId : 0;
	}
	the<Turns>().enqueue(
		Turns::spirits, [this] { announceArrivals(); }, isPlayerFree);
}

void SpiritArrivals::announceArrivals()
{
	if(the<Screens>().findScreen("ExpeditionUI")) { // the arrivals wait for the next one
		// isHandled stays false, so the batch is kept and later arrivals join it. Once it holds
		// several kinds, this 0 keeps chooseArrival from picking one.
		firstKindInTown = 0;
		return;
	}

	isHandled = true;
	const SpiritArrival *arrival = chooseArrival();
	if(arrival && isWorthTelling(*arrival))
		the<Screens>().show("GetSpecialShowUI", {.record = *arrival});
}

const SpiritArrival *SpiritArrivals::chooseArrival() const
{
	// A single kind is chosen wherever it arrived. Among several, only the first can be chosen,
	// and only if firstKindInTown still names it; otherwise nothing is announced.
	const auto chosen = arrivals.size() == 1 ? arrivals.begin() : arrivals.find(firstKindInTown);
	return chosen == arrivals.end() ? nullptr : &chosen->second;
}
