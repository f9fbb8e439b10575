/*
 * Keeps the player's own role in step with the server and tells the rest of the game about
 * changes. start registers the handlers, so it has to run before the first message arrives. An
 * OwnHero record replaces the role's data and enters the game, while later messages change single
 * values. Requests for a profile or for stamina only send a message, and their replies come back
 * through the handlers in start, which store the data before they trigger their own event.
 */
#include "features/role/RoleController.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "app/update/UpdateController.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/KeyValueStore.h"
#include "features/guild/GuildController.h"
#include "features/role/BuyPsUI.h"
#include "features/role/CharacterUI.h"
#include "features/role/OtherPlayerUI.h"
#include "features/role/RoleEvents.h"
#include "features/role/ShuXingUI.h"
#include "features/system/AntiRevelController.h"
#include "features/system/PushController.h"
#include "net/GameSocket.h"
#include "scene/SceneEntry.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

RoleController::RoleController() = default;
RoleController::~RoleController() = default;

void RoleController::start()
{
	the<Screens>().registerScreen<BuyPsUI>();
	the<Screens>().registerScreen<CharacterUI>();
	the<Screens>().registerScreen<ShuXingUI>();
	// Reads the flags whenever it is called, so a later FirstRechargeOffer takes effect without a
	// new registration. All three conditions must hold.
	const auto isFirstRechargeOffered = [this] {
		return !hasRecharge() && isInRegThreeDays() && isFirstRechargeActActived();
	};
	the<Functions>().registerCallbacks(TownOffer::FirstRecharge, {.isOpen = isFirstRechargeOffered});

	auto &socket = the<GameSocket>();
	socket.on<OwnHero>([this](const OwnHero &record) { enterGame(record); });
	socket.on<PlayerProfile>([this](const PlayerProfile &profile) {
		// Has to be stored before the callback runs, because showProfile dereferences it.
		receivedProfile = std::make_shared<PlayerProfile>(profile);
		callIfSet(showProfile);
	});

	socket.on<HeroAttributesChanged>([this](const HeroAttributesChanged &message) {
		for(auto &item : message.attrs)
			applyAttributeChange(item);
		// Triggered once after the whole list, so that listeners find all the new values together.
		the<Event>().Trigger(ON_ROLE_ATTR_UPDATED);
	});
	socket.on<FunctionsOpened>([this](const FunctionsOpened &message) { onFunctionsOpened(message); });

	socket.on<FirstRechargeOffer>([this](const FirstRechargeOffer &message) {
		recharged = message.has_pay == 1;
		firstRechargeOffered = message.is_first_pay_activity == 1;
		registeredLately = message.reg_three_days == 1;
		the<Event>().Trigger(ON_UPDATE_FIRSTRECHARGE_STATE);
	});

	socket.on<StaminaTerms>([this](const StaminaTerms &terms) {
		buyPsTimes = terms.remain_times;
		buyPsGold = terms.gold;
		buyPsExtra = terms.vip_extra_add_ps;
		the<Event>().Trigger(FINISH_PULL_PS_DATA, terms);
	});
	socket.on<StaminaBought>([this](const StaminaBought &reply) {
		// After a refusal, the number of purchases stays as it was and the dialog remains open.
		if(!reportResult(reply))
			return;
		showMsg(text("buy_ps.scmd_13042_ret_0"));
		buyPsTimes = reply.remain_times;
		BuyPsUI::closeDlg();
		the<Event>().Trigger(BUY_PS_SUCCESS);
	});
}

void RoleController::enterGame(const OwnHero &record)
{
	// Comes first, because the guild data, the report to the SDK and the check of the level below
	// all read the stored role.
	storeRoleInfo(record);
	auto &guild = the<GuildController>().guild_data;
	guild.guild_id = role.guild_id;
	guild.guild_name = role.guild_name;
	guild.guild_pos = role.guild_pos;

	reportRoleToSdk();
	the<PushController>().save_conf();
	the<AntiRevelController>().update_idcard_state();
	// Works in both directions: at level 4 the download is paused, from level 5 on it is resumed.
	if(role.lv >= MIN_LEVEL_FOR_DOWNLOADS)
		the<UpdateController>().resume_silent_update();
	else
		the<UpdateController>().pause_silent_update();

	cclog("name=%s hp=%d career=%d gender=%d scene=%d", role.name, role.hp, role.career, role.gender, role.scene);
	the<GameMgr>().createGame();
	the<ScreenLock>().unlockScreen();
	// After a reconnect, the town is still open and has to show the new values.
	the<Event>().Trigger(ON_ROLE_ATTR_UPDATED);
	the<EventDispatcher>().dispatchEvent("ON_ROLE_INFO");
}

void RoleController::reportRoleToSdk() const
{
	auto &sdk = the<PlatformSdk>();
	// The id isn't part of what storeRoleInfo copies, so setRoleID must have been called before.
	// Role 1042 on a platform "abc" gives the user "abc_1042".
	const std::string roleId = std::to_string(id.value()), user = the<GameCfg>().platform + "_" + roleId;
	sdk.set_server_id(role.server_num);
	sdk.set_zone_id(role.server_num);
	sdk.set_zone_name(server);
	sdk.set_role_id(roleId);
	sdk.set_role_name(role.name);
	sdk.set_role_level(role.lv);
	sdk.set_role_balance(role.gold);
	sdk.set_role_vip(role.vip);
	sdk.set_role_guild_name(role.guild_name);
	sdk.set_crash_report_userid(user);
	sdk.tdg_set_account(user, role.name);
	sdk.tdg_set_account_level(role.lv);
	sdk.sendEnterGameStatics();
}

void RoleController::log_event(int event, bool once)
{
	if(once) {
		// The key contains the role's id, so each character on a device reports a step for itself.
		// Event 7 of role 1042 is remembered as log_event_1042_7.
		const std::string key = fillPlaceholders("log_event_%s_%d", {std::to_string(id.value()), event});
		if(the<KeyValueStore>().getBool(key))
			return;
		the<KeyValueStore>().setBool(key, true);
	}
	the<GameSocket>().send(ReportNewPlayerStep{event});
}

void RoleController::query_other_player_info(ObjId playerId)
{
	// Set before the request goes out, so that the reply finds it. The profile is read only when
	// the callback runs, and a second request replaces the callback of the first.
	showProfile = the<SceneEntry>().whileInScene([this] { OtherPlayerUI::showDlg(*receivedProfile); });
	the<GameSocket>().send(RequestPlayerProfile{playerId});
}

void RoleController::request_buy_ps_remain_times()
{
	the<GameSocket>().send(RequestStaminaTerms());
}

void RoleController::buy_ps()
{
	the<GameSocket>().sendUnlessRepeated(BuyStamina());
}

void RoleController::handleRoleNameChange(const std::string &name)
{
	the<PlatformSdk>().set_role_name(name);
	role.name = name;
	the<Event>().Trigger(ON_ROLE_ATTR_UPDATED);
}

void RoleController::raiseLevelBeforeServer(int level)
{
	// This already stores the level. When the server then sends the same one, it is no longer
	// higher than the stored level, so the level-up isn't announced twice.
	setLevel(level);
	the<Event>().Trigger(ON_ROLE_ATTR_UPDATED);
}

void RoleController::storeRoleInfo(const OwnHero &record)
{
	// Assigning through references to the two base classes replaces all their fields at once. The
	// id, the account and the server's name lie outside the role and stay.
	static_cast<DATA_GEN_ATTR &>(role) = record.ga;
	static_cast<DATA_BATTLE_ATTR &>(role) = record.ba;
}

void RoleController::openNewFunction(int function)
{
	// The function is open from now on, and also new until removeNewOpenfunction is called.
	// setOpenFunctions replaces only the first set.
	openedFunctions.insert(function);
	newFunctions.insert(function);
}

void RoleController::save_check_point(int barrierId, const std::string &name)
{
	the<GameSocket>().send(ReportCheckpointReached{.barrier_id = barrierId, .check_point = name});
}
