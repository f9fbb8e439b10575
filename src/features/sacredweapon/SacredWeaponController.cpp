/*
 * Keeps the player's sacred weapons as the server last reported them, and passes requests and
 * replies between screens and server. The request methods return nothing; their outcome arrives in
 * the handlers that start() registers, which update the state first and then trigger events for
 * the screens. A complete list replaces everything through storeWeapons, while the reply to an
 * upgrade overwrites a single weapon. `returnTo` is separate from this: it remembers an upgrade
 * screen that the player left to look for material, until that screen is reopened or a scene
 * without such material is entered.
 */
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
	// The number of the result is part of the text's key: a result of 2 for
	// "sacred_weapon.up_level_ret_" shows "sacred_weapon.up_level_ret_2".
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

	the<GameSocket>().on<SacredWeaponList>([this](const SacredWeaponList &message) {
		// Stored before the events, so that their handlers read the new weapons.
		storeWeapons(message);
		the<Event>().Trigger(ON_SACRED_WEAPON_INFO_UPDATE);
		// Update the badges, since this message also arrives when the lottery has activated a weapon.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t scene) {
		const SceneRow *row = the<SceneCfg>().get(scene);
		// A scene without a row counts as one that may have the material, so the way back is kept
		// when in doubt.
		const bool mayHaveMaterial = !row || row->sceneType == SceneType::stCopy || row->sceneType == SceneType::stTown;
		if(!mayHaveMaterial)
			erase_return_info(); // the player isn't looking for the material any more
	});

	subscribeToUpgrades();
	subscribeToComposing();
}

void SacredWeaponController::storeWeapons(const SacredWeaponList &message)
{
	// Moves the current weapons aside and leaves an empty map to fill. findStateBefore needs the
	// old ones if this list arrives ahead of the reply to an upgrade.
	previousWeapons = std::exchange(mSacredWeapons, {});
	slots.clear();
	suits.clear();
	sums = {};

	attributes = message.battle_attr;
	for(auto &weapon : message.sacred_weapons) {
		mSacredWeapons[weapon.base_id] = weapon;
		// A copy of the weapon, so the replies to upgrades, which write to mSacredWeapons, don't
		// change it; the next complete list does.
		if(weapon.slot > 0)
			slots[weapon.slot] = weapon;
		sums.weapons++;
		sums.stars += weapon.star;
		sums.levels += weapon.level;
	}
	for(auto &suit : message.suit_items)
		suits[suit.id] = suit.state;
}

// Returns the weapon as it was before the upgrade, or nothing if the player didn't have it.
std::optional<DATA_SACRED_WEAPON>
SacredWeaponController::findStateBefore(const DATA_SACRED_WEAPON &upgradedWeapon) const
{
	const auto *own = get_sacred_weapon_info(upgradedWeapon.base_id);
	// If the player's weapon has 2 stars and the reply 3, the stored one is the old state. If both
	// have 3, the list came first, and previousWeapons has the one with 2.
	if(own && (own->star != upgradedWeapon.star || own->level != upgradedWeapon.level))
		return *own;
	// The server sent all weapons before this reply, so `own` already has the new state. Use the previous one.
	const auto it = previousWeapons.find(upgradedWeapon.base_id);
	return it == previousWeapons.end() ? std::nullopt : std::optional(it->second);
}

void SacredWeaponController::subscribeToUpgrades()
{
	auto &socket = the<GameSocket>();

	// A weapon was activated or has got another star
	socket.on<SacredWeaponStarUpgraded>([this](const SacredWeaponStarUpgraded &reply) {
		if(!reportResult(reply))
			return;
		// Must come before the next line, which overwrites the state it looks for. No old state
		// means that the weapon was just activated.
		const auto oldState = findStateBefore(reply.weapon);
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		if(oldState) {
			the<Event>().Trigger(ON_SACRED_WEAPON_UPSTAR_SUCCESS, reply.weapon, *oldState);
			showMsg(text("sacred_weapon.up_star_success"));
		} else {
			showMsg(text("sacred_weapon.activate_success"));
			the<Event>().Trigger(ON_SACRED_WEAPON_ACTIVATED_SUCCESS, reply.weapon);
		}
	});

	socket.on<SacredWeaponLevelUpgraded>([this](const SacredWeaponLevelUpgraded &reply) {
		if(!showReplyText("sacred_weapon.up_level_ret_", reply))
			return;
		const auto oldState = findStateBefore(reply.weapon);
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		// Without an old state there is nothing to compare with, so the weapon is stored but no
		// event is triggered.
		if(oldState)
			the<Event>().Trigger(ON_SACRED_WEAPON_UPLEVEL_SUCCESS, reply.weapon, *oldState);
	});

	socket.on<SacredMaterialInserted>([this](const SacredMaterialInserted &reply) {
		// Comes before the check of the result, so that a refusal releases the screen too.
		the<ScreenLock>().unlockScreen();
		if(!showReplyText("sacred_weapon.equip_material_ret_", reply))
			return;
		mSacredWeapons[reply.weapon.base_id] = reply.weapon;
		the<Event>().Trigger(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS);
	});

	socket.on<SacredWeaponsChosen>([this](const SacredWeaponsChosen &reply) {
		// Taken off whatever the result, so that a refused choice doesn't stay on display as
		// pending.
		pendingSlots.takeAnsweredRequest();
		showReplyText("sacred_weapon.save_skill_setting_ret_", reply);
	});
}

void SacredWeaponController::subscribeToComposing()
{
	const auto onComposed = [](const auto &reply) {
		// Must precede the event: SacredWeaponComposeUI locks the screen again in its handler, and
		// unlocking afterwards would undo that.
		the<ScreenLock>().unlockScreen();
		// `false` marks the server's reply. SacredWeaponComposeUI triggers the same event with
		// `true` once its effects have ended and it has closed.
		if(reportResult(reply))
			the<Event>().Trigger(ON_SACRED_WEAPON_COMPOSE_SUCCESS, false);
	};
	auto &socket = the<GameSocket>();

	socket.on<SacredMaterialComposed>([onComposed](const SacredMaterialComposed &reply) { onComposed(reply); });

	// A material and its missing ingredients were composed
	socket.on<SacredMaterialFullyComposed>(
		[onComposed](const SacredMaterialFullyComposed &reply) { onComposed(reply); });

	// The price of composing a material together with its missing ingredients
	socket.on<SacredMaterialFullCost>([this](const SacredMaterialFullCost &reply) { oneKey = reply; });
}

const DATA_SACRED_WEAPON *SacredWeaponController::get_sacred_weapon_info(int id) const
{
	// The result points into the map, so callers shouldn't keep it beyond the next message about
	// weapons.
	const auto it = mSacredWeapons.find(id);
	return it == mSacredWeapons.end() ? nullptr : &it->second;
}

SacredWeaponController::Slots SacredWeaponController::get_skill_slot_setting() const
{
	// While a choice awaits its reply, the latest one is returned in place of the stored slots, so
	// the player sees it at once.
	const std::vector<int> *requestedWeapons = pendingSlots.latestRequest();
	if(!requestedWeapons)
		return slots;

	Slots setting;
	for(const int weapon : *requestedWeapons) {
		const auto *own = get_sacred_weapon_info(weapon);
		if(!own)
			continue;
		// Weapons that the player doesn't own leave no gap: a request for 7, 9 and 4 without
		// owning 9 puts 7 in slot 1 and 4 in slot 2.
		const int nextSlot = setting.size() + 1;
		setting[nextSlot] = *own;
	}
	return setting;
}

std::vector<SlotSkill> SacredWeaponController::get_sacred_weapon_skills_reverse_order() const
{
	const bool inAbyss = the<Game>().getSceneType() == SceneType::stAbyss;
	std::vector<SlotSkill> skills;
	for(auto it = slots.rbegin(); it != slots.rend(); ++it) {
		const DATA_SACRED_WEAPON &weapon = it->second;
		const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon.base_id);
		if(!row)
			continue;
		// A skill that was already used counts as used up in the abyss alone; in other scenes it
		// stays in the list.
		const bool isUsedUp = inAbyss && the<AbyssController>().is_skill_used(row->skill_id);
		if(!isUsedUp)
			skills.push_back({.id = row->skill_id, .level = weapon.star + 1});
	}
	return skills;
}

bool SacredWeaponController::check_if_weapon_any_can_do() const
{
	// Stops at the first weapon with something to do. The choice of weapons for the slots is
	// checked if there is none.
	for(const SacredWeaponRow *row : the<SacredWeaponCfg>().get_all_sacred_weapons()) {
		if(canActivateOrUpgrade(*row))
			return true;
	}
	return check_weapon_can_setting();
}

bool SacredWeaponController::isSuitBonusActive(int suitId) const
{
	const auto it = suits.find(suitId);
	// A suit that the server didn't list counts as inactive, like one with state 0.
	return it != suits.end() && it->second != 0;
}

void SacredWeaponController::query_info()
{
	the<GameSocket>().send(RequestSacredWeapons{});
}

void SacredWeaponController::up_star(int weaponId)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeSacredWeaponStar{weaponId});
}

void SacredWeaponController::up_level(int weaponId)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeSacredWeaponLevel{weaponId});
}

void SacredWeaponController::equip_material(const SacredSlot &slot)
{
	the<GameSocket>().send(InsertSacredMaterial{slot.index, slot.weapon_id, slot.material_id});
}

void SacredWeaponController::save_skill_slot_setting(const std::vector<int> &weaponIds)
{
	// Recorded before sending, so that get_skill_slot_setting returns the new choice without
	// waiting and the reply finds its request.
	pendingSlots.addRequest(weaponIds);
	the<GameSocket>().send(ChooseSacredWeapons{weaponIds});
}

void SacredWeaponController::compose_material(int goodsId)
{
	the<GameSocket>().send(ComposeSacredMaterial{goodsId});
}

void SacredWeaponController::query_onekey_compose_info(int goodsId)
{
	the<GameSocket>().send(RequestSacredMaterialFullCost{goodsId});
}

void SacredWeaponController::onekey_compose(int goodsId)
{
	the<GameSocket>().send(ComposeSacredMaterialFully{goodsId});
}

void SacredWeaponController::save_return_info()
{
	// If the upgrade screen isn't open, an earlier `returnTo` is kept.
	if(const auto *screen = SacredWeaponUpgradeUI::getInstance())
		returnTo = screen->get_return_info();
}

void SacredWeaponController::check_return_to_ui()
{
	if(!returnTo)
		return;
	// The upgrade screen is opened from onBuilt, so that SacredWeaponUI is already there beneath
	// it. `returnTo` is checked again inside, since a change of scene may have erased it by then.
	SacredWeaponUI::showDlg(ScreenArg{.onBuilt = [this] {
		if(!returnTo)
			return;
		SacredWeaponUpgradeUI::showDlg(returnTo.weapon_id, returnTo);
		erase_return_info(); // only now, since the screen reads `returnTo` while it is built
	}});
}
