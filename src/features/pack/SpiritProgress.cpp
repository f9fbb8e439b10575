/*
 * Works out how close the player is to activating a sacred weapon or a general, or to raising its
 * star, after spirits have arrived. The arrival's type decides which table is searched for the
 * owner of the spirits, and the helper for that kind compares what the player has with what is
 * needed. Nothing is stored between calls: each one reads the current state from the controllers.
 */
#include "features/pack/SpiritProgress.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/general/GeneralController.h"
#include "features/pack/PackController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponRules.h"

namespace {
SpiritProgress getWeaponProgress(const SacredWeaponRow &weapon, int arrivedCount)
{
	const auto *ownWeapon = the<SacredWeaponController>().get_sacred_weapon_info(weapon.id);
	// Star 0 stands for the activation: an unowned weapon is checked for 0, one with star 2 for 3.
	const int nextStar = ownWeapon ? ownWeapon->star + 1 : 0;
	const StarCheck check = check_weapon_can_upstar(weapon.id, nextStar);
	SpiritProgress progress{.name = weapon.name, .have = check.have, .need = check.need, .isEnough = check.ok};
	if(ownWeapon)
		progress.stars = ownWeapon->star;

	// No need means that there is no further star. The test also guards the dereference of
	// `check.need` below.
	const bool hasHighestStar = !check.need;
	if(!check.ok && !hasHighestStar)
		progress.shortfallText =
			text(ownWeapon ? "sacred_weapon.get_material_upstar_not_enough" : "sacred_weapon.get_material_not_enough",
				 weapon.name, arrivedCount, *check.need - check.have);
	return progress;
}

SpiritProgress getGeneralProgress(const GeneralRow &general)
{
	const auto &generals = the<GeneralController>();
	const auto *ownGeneral = generals.get_general_info(general.id);
	// Null for a general who isn't owned as well as for one at the highest star, so `ownGeneral`
	// has to tell the two cases apart.
	const GeneralUpstarRow *nextStar =
		ownGeneral ? the<GeneralCfg>().get_base_upstar(ownGeneral->star_lv + 1) : nullptr;
	const int ownSpirits = the<PackController>().get_good_num_by_base_good_id(general.spirit_id);
	const int neededSpirits = nextStar ? nextStar->spirit_required : general.active_spirit_need;
	SpiritProgress progress{.name = general.name,
							.have = ownSpirits,
							.need = neededSpirits,
							.isEnough = generals.isGeneralCanUpStar(general.id)};
	if(ownGeneral)
		progress.stars = ownGeneral->star_lv;

	// At the highest star, `neededSpirits` holds the price of the activation, so a shortfall
	// calculated from it would be meaningless.
	const bool hasHighestStar = ownGeneral && !nextStar;
	if(progress.isEnough || hasHighestStar)
		return progress;
	if(ownSpirits >= neededSpirits) { // then only coins can be missing
		progress.shortfallText = text("sacred_weapon.up_star_ret_2");
	} else {
		// With 30 of 50 spirits, the text receives 30 and 20.
		progress.shortfallText =
			text(ownGeneral ? "sacred_weapon.get_genaral_upstar_not_enough" : "sacred_weapon.get_genaral_not_enough",
				 general.name, ownSpirits, neededSpirits - ownSpirits);
	}
	return progress;
}
}

std::optional<SpiritProgress> getSpiritProgress(const SpiritArrival &arrival)
{
	if(arrival.type == SpiritArrival::SACRED) {
		const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id);
		return weapon ? std::optional(getWeaponProgress(*weapon, arrival.num)) : std::nullopt;
	}

	if(const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id))
		return getGeneralProgress(*general);
	cclog("invalid goods_id %d", arrival.goods_id);
	return {};
}
