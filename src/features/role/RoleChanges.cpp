#include "app/PlatformSdk.h"
#include "app/update/UpdateController.h"
#include "battle/show/SceneEffect.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Theatre.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/demon/DemonController.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/system/PushController.h"
#include "hud/Huds.h"
#include "hud/NoticeEvents.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/PowerUpEffect.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

// Applies single changes of the role, which the server sends during the game.
namespace {
void doNothing(RoleInfo &) {}

void onCoinsChanged(RoleInfo &)
{
	the<Event>().Trigger(ON_COIN_NUM_CHANGE);
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	the<Event>().Trigger(ON_GENERAL_INFO_UPDATE);
}

// The player may now be able to learn something, which is shown by a badge.
void checkBadges(RoleInfo &)
{
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

template <auto Field> void set(RoleInfo &role, int value)
{
	role.*Field = value;
}

constexpr struct {
	int type;
	void (*setValue)(RoleInfo &role, int value);
	void (*onChanged)(RoleInfo &role) = doNothing;
} CHANGES[] = {
	{1, set<&RoleInfo::hp>},
	{2, set<&RoleInfo::force>},
	{3, set<&RoleInfo::ext_attack>},
	{4, set<&RoleInfo::int_attack>},
	{5, set<&RoleInfo::total_defence>},
	{6, set<&RoleInfo::int_defence>},
	{7, set<&RoleInfo::hit>},
	{8, set<&RoleInfo::dodge>},
	{9, set<&RoleInfo::crit>},
	{10, set<&RoleInfo::tenacity>},
	{11, set<&RoleInfo::ap>},
	{12, set<&RoleInfo::block>},
	{13, set<&RoleInfo::blessing>},
	{14, set<&RoleInfo::total_attack>},
	{15, set<&RoleInfo::accuracy>},
	{16, set<&RoleInfo::cursing>},
	{30, set<&RoleInfo::exp>},
	{31, set<&RoleInfo::ps>, [](RoleInfo &) { the<PushController>().save_conf(); }},
	{32, set<&RoleInfo::gold>, [](RoleInfo &role) { the<PlatformSdk>().set_role_balance(role.gold); }},
	{33, set<&RoleInfo::coin>, onCoinsChanged},
	{34, set<&RoleInfo::prestige>},
	{35, set<&RoleInfo::experience>, checkBadges},
	{38, set<&RoleInfo::fighting_spirit>, [](RoleInfo &) { the<Event>().Trigger(ON_FIGHTING_SPIRIT_NUM_CHANGE); }},
	{39, set<&RoleInfo::vip>, [](RoleInfo &role) { the<PlatformSdk>().set_role_vip(role.vip); }},
	{40, set<&RoleInfo::strategy>, checkBadges},
	{43, set<&RoleInfo::mount_id>, [](RoleInfo &role) { ccinfo("mount_id=%d", role.mount_id); }},
	{44, set<&RoleInfo::ps_lim>},
	{45, set<&RoleInfo::guild_pos>,
	 [](RoleInfo &role) { the<GuildController>().guild_data.guild_pos = role.guild_pos; }},
	{46, set<&RoleInfo::tael>},
	{47, set<&RoleInfo::wing_id>},
	{48, set<&RoleInfo::title_id>},
	{49, set<&RoleInfo::jade_stone_suite_id>},
	{50, set<&RoleInfo::shining_weapon>},
};
enum Special { LEVEL = 36, POWER = 37, GUILD = 41, GUILD_NAME = 42, TAMPER_CHECK = 100 };

// The effect follows the player's piece in the board game, or else the hero.
std::shared_ptr<Node> playLevelUpEffect(const std::weak_ptr<Node> &weakPiece)
{
	constexpr int LEVEL_UP_EFFECT = 28;
	const auto effect = SceneEffect::create(LEVEL_UP_EFFECT);
	const auto follow = [weakPiece, effect = effect.get()](double = 0) {
		if(const auto piece = weakPiece.lock())
			effect->setPosition(piece->position());
		else if(const MainRole *hero = the<Game>().getMainRole())
			effect->setPosition(the<Game>().getScreenPosition(*hero));
	};
	follow();
	effect->everyFrame(follow);

	const auto piece = weakPiece.lock();
	Node &parent = piece && piece->parent() ? *piece->parent() : *the<Theatre>().stage();
	parent.add(effect, LayerOrder::eULTips);
	the<SoundManager>().playEffect("sound/ui/lvup.mp3");
	return effect;
}

// Shows the effect of a new level around the hero once no dialog covers him, or around his piece in the board game.
void announceLevelUp(Node *piece)
{
	const auto weakPiece = piece ? piece->weak_from_this() : std::weak_ptr<Node>();
	const auto canShow = [piece] { return piece || the<UIMgr>().getShowingDlgs().empty(); };
	the<Turns>().enqueueAnnouncement(
		Turns::level, [weakPiece] { return playLevelUpEffect(weakPiece); }, canShow);
	the<Event>().Trigger(ON_ROLE_LEVEL_UP);
}

// Shows a change at once, or when the dice of the board game have stopped.
void showAfterDice(DailyTaskController::Presentation show)
{
	auto &game = the<DailyTaskController>();
	if(!game.isRollingDice())
		return show(nullptr);
	game.rollDiceCompletedCallBacks.push_back([show = std::move(show)](Node *piece) {
		show(piece);
		the<Event>().Trigger(ON_ROLE_ATTR_UPDATED); // the town's HUD still displays the old power
	});
}
}

void RoleController::applyAttributeChange(const DATA_ATTR_ITEM &item)
{
	const int newValue = item.val.value_or(0);
	switch(item.type) {
	case LEVEL: return setLevel(newValue);
	case POWER:
		return showAfterDice([newValue](Node *) {
			RoleInfo &role = the<RoleController>().getRoleInfo();
			const int oldValue = role.power;
			role.power = newValue;
			show_power_up_animation(newValue - oldValue);
		});
	case TAMPER_CHECK: return; // only serves a tamper check, which this client doesn't have
	case GUILD:
		role.guild_id = ObjId(uint32_t(newValue));
		the<GuildController>().guild_data.guild_id = role.guild_id;
		if(!role.guild_id) // an officer may have removed the player while guild screens are open
			the<GuildController>().closeGuildScreens();
		return;
	case GUILD_NAME:
		role.guild_name = item.val_str.value_or("");
		the<GuildController>().guild_data.guild_name = role.guild_name;
		return the<PlatformSdk>().set_role_guild_name(role.guild_name);
	default: break;
	}

	const auto change = std::ranges::find_if(CHANGES, [&](auto &row) { return row.type == item.type; });
	if(change == std::end(CHANGES))
		return cclog("unknow attribute type %d", item.type);
	change->setValue(role, newValue);
	change->onChanged(role);
}

void RoleController::setLevel(int newLevel)
{
	if(newLevel > role.lv)
		showAfterDice(announceLevelUp);
	role.lv = newLevel;
	the<PlatformSdk>().set_role_level(newLevel);
	the<PlatformSdk>().tdg_set_account_level(newLevel);
	if(newLevel >= MIN_LEVEL_FOR_DOWNLOADS)
		the<UpdateController>().resume_silent_update();
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

// A function that opens outside the town is announced when the player is back.
void RoleController::onFunctionsOpened(const FunctionsOpened &message)
{
	enum Flag { ALL = 1, NEW = 2 };
	if(message.flag == ALL) {
		setOpenFunctions(message.fun_id_list);
		the<Event>().Trigger(ON_FUNCTION_STATUS_CHANGE);
	}
	if(message.flag != NEW)
		return;

	for(int function : message.fun_id_list) {
		cclog("new function opened %d", function);
		openNewFunction(function);
		if(function == FunctionIDS::Demon)
			the<DemonController>().open_function();

		const bool isTownReady = the<Game>().isTown() && the<Huds>().at(HudKind::town); // no HUD while the town loads
		if(isTownReady)
			the<Event>().Trigger(ON_FUNCTION_OPEN, function);
		else
			unannouncedFunctions.push_back(function);
	}
}

void RoleController::check_pending_open_function()
{
	for(int function : std::exchange(unannouncedFunctions, {}))
		the<Event>().Trigger(ON_FUNCTION_OPEN, function);
}
