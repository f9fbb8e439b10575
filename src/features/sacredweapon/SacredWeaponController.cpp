#include "features/sacredweapon/SacredWeaponController.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Runtime.h"
#include "features/abyss/AbyssController.h"
#include "features/sacredweapon/SacredWeaponDetail.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "features/skill/SlotSkill.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/ReplyEvents.h"
#include "ui/ScreenLock.h"

namespace {
// Shows the text for the reply's result. Used for replies that have a text for success, too.
template <class Reply> bool showReplyText(const char *texts, const Reply &reply)
{
	showMsg(text(texts + std::to_string(reply.ret)));
	if(reply.ret != 0)
		the<Event>().Trigger(ON_REFUSED, Reply::command.number);
	return reply.ret == 0;
}
}

void SacredWeaponController::start()
{
	the<Screens>().registerScreen<SacredWeaponUI>();
	the<Screens>().registerScreen<SacredWeaponDetail>();
	the<Screens>().registerScreen<SacredWeaponShowUI>();
	the<Functions>().registerCallbacks(FunctionIDS::SacredWeapon,
									   {.anythingToDo = [this] { return check_if_weapon_any_can_do(); }});
	the<GameSocket>().on<SCMD15050>([this](const SCMD15050 &told) {
		storeWeapons(told);
		the<Event>().Trigger(ON_SACRED_WEAPON_INFO_UPDATE);
		// Update the badges, since this message also arrives when the lottery has activated a weapon.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t scene) {
		const SceneRow *row = the<SceneCfg>().get(scene);
		if(row && row->sceneType != SceneType::stCopy && row->sceneType != SceneType::stTown)
			erase_return_info(); // the player isn't looking for the material any more
	});
	subscribeToUpgrades();
	subscribeToComposing();
}

void SacredWeaponController::storeWeapons(const SCMD15050 &told)
{
	previousWeapons = std::exchange(mSacredWeapons, {});
	slots.clear();
	suits.clear();
	sums = {};
	attributes = told.battle_attr;
	for(auto &weapon : told.sacred_weapons) {
		mSacredWeapons[weapon.base_id] = weapon;
		if(weapon.slot > 0)
			slots[weapon.slot] = weapon;
		sums.weapons++;
		sums.stars += weapon.star;
		sums.levels += weapon.level;
	}
	for(auto &suit : told.suit_items)
		suits[suit.id] = suit.state;
}

void SacredWeaponController::subscribeToUpgrades()
{
	auto &socket = the<GameSocket>();
	const auto was = [this](const DATA_SACRED_WEAPON &weapon) -> std::optional<DATA_SACRED_WEAPON> {
		const auto *own = get_sacred_weapon_info(weapon.base_id);
		if(own && (own->star != weapon.star || own->level != weapon.level))
			return *own;
		// The server sent all weapons before this reply, so `own` already has the new state. Use the previous one.
		const auto it = previousWeapons.find(weapon.base_id);
		return it == previousWeapons.end() ? std::nullopt : std::optional(it->second);
	};
	socket.on<SCMD15051>([this, was](const SCMD15051 &reply) {
		if(!reportResult(reply))
			return;
		const auto previous = was(reply.weapon);
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		if(previous) {
			the<Event>().Trigger(ON_SACRED_WEAPON_UPSTAR_SUCCESS, reply.weapon, *previous);
			showMsg(text("sacred_weapon.up_star_success"));
		} else {
			showMsg(text("sacred_weapon.activate_success"));
			the<Event>().Trigger(ON_SACRED_WEAPON_ACTIVATED_SUCCESS, reply.weapon);
		}
	});
	socket.on<SCMD15052>([this, was](const SCMD15052 &reply) {
		if(!showReplyText("sacred_weapon.up_level_ret_", reply))
			return;
		const auto previous = was(reply.weapon);
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		if(previous)
			the<Event>().Trigger(ON_SACRED_WEAPON_UPLEVEL_SUCCESS, reply.weapon, *previous);
	});
	socket.on<SCMD15053>([this](const SCMD15053 &reply) {
		the<ScreenLock>().unlockScreen();
		if(!showReplyText("sacred_weapon.equip_material_ret_", reply))
			return;
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		the<Event>().Trigger(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS);
	});
	socket.on<SCMD15054>([this](const SCMD15054 &reply) {
		pendingSlots.takeAnsweredRequest();
		showReplyText("sacred_weapon.save_skill_setting_ret_", reply);
	});
}

void SacredWeaponController::subscribeToComposing()
{
	const auto composed = [](const auto &reply) {
		the<ScreenLock>().unlockScreen();
		if(reportResult(reply))
			the<Event>().Trigger(ON_SACRED_WEAPON_COMPOSE_SUCCESS, false);
	};
	auto &socket = the<GameSocket>();
	socket.on<SCMD15055>([composed](const SCMD15055 &reply) { composed(reply); });
	socket.on<SCMD15057>([composed](const SCMD15057 &reply) { composed(reply); });
	socket.on<SCMD15056>([this](const SCMD15056 &reply) { oneKey = reply; });
}

const DATA_SACRED_WEAPON *SacredWeaponController::get_sacred_weapon_info(int id) const
{
	const auto it = mSacredWeapons.find(id);
	return it == mSacredWeapons.end() ? nullptr : &it->second;
}

SacredWeaponController::Slots SacredWeaponController::get_skill_slot_setting() const
{
	const std::vector<int> *chosen = pendingSlots.latestRequest();
	if(!chosen)
		return slots;
	Slots setting;
	for(int weapon : *chosen)
		if(const auto *own = get_sacred_weapon_info(weapon))
			setting[setting.size() + 1] = *own;
	return setting;
}

std::vector<SlotSkill> SacredWeaponController::get_sacred_weapon_skills_reverse_order() const
{
	const bool inAbyss = the<Game>().getSceneType() == SceneType::stAbyss;
	std::vector<SlotSkill> skills;
	for(auto it = slots.rbegin(); it != slots.rend(); ++it) {
		const SacredWeaponRow *row = the<SacredWeaponCfg>().get(it->second.base_id);
		if(row && !(inAbyss && the<AbyssController>().is_skill_used(row->skill_id)))
			skills.push_back({.id = row->skill_id, .level = it->second.star + 1});
	}
	return skills;
}

bool SacredWeaponController::check_if_weapon_any_can_do() const
{
	return std::ranges::any_of(the<SacredWeaponCfg>().get_all_sacred_weapons(),
							   [](auto *row) { return canActivateOrUpgrade(*row); }) ||
		   check_weapon_can_setting();
}

bool SacredWeaponController::isSuitBonusActive(int suitId) const
{
	const auto it = suits.find(suitId);
	return it != suits.end() && it->second != 0;
}

void SacredWeaponController::query_info()
{
	the<GameSocket>().send(CCMD15050{});
}

void SacredWeaponController::up_star(int weaponId)
{
	the<GameSocket>().sendUnlessRepeated(CCMD15051{weaponId});
}

void SacredWeaponController::up_level(int weaponId)
{
	the<GameSocket>().sendUnlessRepeated(CCMD15052{weaponId});
}

void SacredWeaponController::equip_material(const SacredSlot &slot)
{
	the<GameSocket>().send(CCMD15053{slot.index, slot.weapon_id, slot.material_id});
}

void SacredWeaponController::save_skill_slot_setting(const std::vector<int> &weaponIds)
{
	pendingSlots.addRequest(weaponIds);
	the<GameSocket>().send(CCMD15054{weaponIds});
}

void SacredWeaponController::compose_material(int goodsId)
{
	the<GameSocket>().send(CCMD15055{goodsId});
}

void SacredWeaponController::query_onekey_compose_info(int goodsId)
{
	the<GameSocket>().send(CCMD15056{goodsId});
}

void SacredWeaponController::onekey_compose(int goodsId)
{
	the<GameSocket>().send(CCMD15057{goodsId});
}

void SacredWeaponController::save_return_info()
{
	if(const auto *screen = SacredWeaponUpgradeUI::getInstance())
		returnTo = screen->get_return_info();
}

void SacredWeaponController::check_return_to_ui()
{
	if(!returnTo)
		return;
	SacredWeaponUI::showDlg(ScreenArg{.onBuilt = [this] {
		if(!returnTo)
			return;
		SacredWeaponUpgradeUI::showDlg(returnTo.weapon_id, returnTo);
		erase_return_info();
	}});
}
