/*
 * Keeps the player's glow as the server last reported it, and puts glow effects on the weapons of
 * characters. Requests leave through the socket, and `info` changes when replies arrive, not on
 * sending. Listeners read the new state through the getters, so `info` is updated before an event
 * is triggered. Until the first state has arrived, the getters that depend on it answer with 0,
 * null or an empty list.
 */
#include "features/shiningweapon/ShiningWeaponController.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "features/pack/PackController.h"
#include "features/shiningweapon/ShiningWeaponEvents.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Dress.h"
#include "scene/actors/Role.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/SuccessEffect.h"

namespace {
constexpr int ATTEMPTS_FOR_NOTICE = 5; // the icon in town is marked if the bag has material for so many attempts

int countGoodsInBag(const GoodsNum &goods)
{
	return the<PackController>().get_good_num_by_base_good_id(goods.goods_id);
}
}

void ShiningWeaponController::start()
{
	the<Screens>().registerScreen<ShiningWeaponUI>();
	the<Functions>().registerCallbacks(FunctionIDS::ShiningWeapon,
									   {.anythingToDo = [this] { return isShiningWeaponCanUpstarOnce(); },
										.isIconMarked = [this] { return can_do_upstar(); }});
	looks.start(&DATA_SCENE_USER::shining_weapon, [this](Role &role, int glow) { load_weapon(role, glow); });

	auto &socket = the<GameSocket>();
	socket.on<WeaponGlowState>([this](const WeaponGlowState &reply) {
		info = reply;
		// The dialog relies on this order when it takes the last entry as the highest level.
		std::sort(info->weapon_resources.begin(), info->weapon_resources.end(),
				  [](auto &a, auto &b) { return a.level < b.level; });
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});

	socket.on<WeaponGlowUpgraded>([this](const WeaponGlowUpgraded &reply) { onStarUpgradeResult(reply); });
	socket.on<WeaponGlowChosen>([this](const WeaponGlowChosen &reply) {
		// A refused choice leaves the worn glow as it was.
		if(!reportResult(reply))
			return;
		showMsg(text("shining_weapon.use_weapon_success"));
		if(info)
			info->cur_weapon = reply.cur_weapon;
		the<Event>().Trigger(SHINING_WEAPON_LEVEL_INFO_UPDATE);
	});
	socket.on<PlayerWeaponGlowChanged>([this](const PlayerWeaponGlowChanged &change) {
		looks.applyWhenSceneLoaded(change.player_id, change.cur_weapon);
	});
}

// Ten attempts get a single reply with their total result.
void ShiningWeaponController::onStarUpgradeResult(const WeaponGlowUpgraded &reply)
{
	// Without a known state there are no old stars to compare with, so the reply is dropped.
	if(!reportResult(reply) || !info)
		return;
	const int oldStars = info->star_lv, newStars = reply.star_lv;
	info->star_lv = newStars;

	auto &event = the<Event>();
	event.Trigger(ON_CHECK_NOTICE_UPDATE); // The cost of the next star differs, so the badge may change.
	// An unchanged number of stars counts as a failure too, because the attempts have gained
	// nothing.
	if(newStars <= oldStars) {
		const bool hasLostStars = newStars < oldStars;
		showFailMsg(text(hasLostStars ? "shining_weapon.upstar_fail_drop" : "shining_weapon.upstar_fail_no_drop"));
		return event.Trigger(SHINING_WEAPON_UPSTAR_FAIL);
	}

	// Compares whole levels: from 19 to 21 stars the level rises from 1 to 2, while 12 to 15 stays
	// within level 1.
	const bool hasNewLevel = newStars / STARS_PER_LEVEL > oldStars / STARS_PER_LEVEL;
	if(hasNewLevel)
		event.Trigger(SHINING_WEAPON_LEVEL_INFO_UPDATE);
	event.Trigger(SHINING_WEAPON_UPSTAR_SUCCESS);
	playSuccessAnimation("shengxing_success");
}

void ShiningWeaponController::query_info()
{
	the<GameSocket>().send(RequestWeaponGlowState{});
}

void ShiningWeaponController::weapon_upstar(int times, bool buysMissingItems, bool protectsStars)
{
	the<GameSocket>().sendUnlessReplyPending(
		UpgradeWeaponGlow{static_cast<uint8_t>(times), buysMissingItems, protectsStars});
}

void ShiningWeaponController::use_weapon(int level)
{
	the<GameSocket>().sendUnlessRepeated(ChooseWeaponGlow{level});
}

const std::vector<DATA_SHINING_WEAPON_RES> &ShiningWeaponController::get_weapon_resource_list() const
{
	// Static, because the caller gets a reference that must outlive this call.
	static const std::vector<DATA_SHINING_WEAPON_RES> none;
	return info ? info->weapon_resources : none;
}

int ShiningWeaponController::get_weapon_resource(int level) const
{
	for(auto &look : get_weapon_resource_list())
		if(look.level == level)
			return look.res_id;
	return 0;
}

const ShiningWeaponRow *ShiningWeaponController::getNextStarRow() const
{
	return info ? the<ShiningWeaponCfg>().get(info->star_lv + 1) : nullptr;
}

int ShiningWeaponController::getGoodsPrice(int goodsId) const
{
	if(info)
		for(auto &item : info->goods_prices)
			if(item.goods_id == goodsId)
				return item.price;
	return 0;
}

bool ShiningWeaponController::can_do_upstar() const
{
	const ShiningWeaponRow *row = getNextStarRow();
	if(!row)
		return false;
	// If an attempt takes 3 pieces, the bag must hold 15. The product is computed in 64 bits, so a
	// large amount can't overflow. A row without materials passes.
	return std::all_of(row->consume.begin(), row->consume.end(),
					   [](auto &goods) { return countGoodsInBag(goods) >= int64_t(goods.num) * ATTEMPTS_FOR_NOTICE; });
}

bool ShiningWeaponController::isShiningWeaponCanUpstarOnce() const
{
	const ShiningWeaponRow *row = getNextStarRow();
	if(!row)
		return false;
	return std::any_of(row->consume.begin(), row->consume.end(),
					   [](auto &goods) { return countGoodsInBag(goods) >= goods.num; });
}

void ShiningWeaponController::load_weapon(Graph &figure, int glow) const
{
	// The career comes from the figure and not from the player, because other characters get their
	// glow here as well.
	const int career = the<RoleTpltCfg>().getCareerGenderByResId(figure.mResId).first;
	// Glow 3 and career 2 give 3 + 20000 = 20003. Glow 0 must bypass this sum, which would give
	// 20000 instead of no effect.
	const int resId = glow > 0 ? get_weapon_res_id_by_career(glow, career) : 0;

	attachResource(figure, "wuqi_effect", resId);
	// The second slot is filled for the sword career and cleared for the others.
	attachResource(figure, "wuqi2_effect", career == Career::eSword ? resId : 0);
}
