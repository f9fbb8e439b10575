/*
 * Connects `GuildController` with the server in matters of the guild's boss. The short methods at
 * the end send requests, and the handlers registered by `subscribeToBoss` deal with what comes
 * back, so that method has to run first. The boss's state is stored in `guild_data`, while
 * messages about a fight go to the current `GuildBossFight` and are dropped if there is none.
 */
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/guild/GuildBossFight.h"
#include "features/guild/GuildBossRankUI.h"
#include "features/guild/GuildController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

// The guild's boss: after it was called, all members fight it together.
namespace {
constexpr uint8_t ENTER_TOGETHER = 1;

GuildBossFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<GuildBossFight>();
}

// Tells the player why the boss wasn't called. Deputies have a message of their own: the chief hasn't allowed them to
// call the boss.
void showCallRefusal(const GuildBossCalled &reply, int post)
{
	// `CALLED_TODAY` is 2. That refusal names the member who was faster, whatever the player's
	// post. A 1 has its own text only for a deputy; everything else goes to `reportResult`.
	enum : uint8_t { NOT_ALLOWED = 1, CALLED_TODAY };
	if(reply.ret == CALLED_TODAY)
		showFailMsg(text("guildboss.call_boss_no_times", reply.caller));
	else if(reply.ret == NOT_ALLOWED && post == GUILD_POSITION::VICE_CHIEF)
		showFailMsg(text("guildboss.call_boss_ret_10"));
	else
		reportResult(reply);
}
}

void GuildController::subscribeToBoss()
{
	the<SceneFeatures>().registerMode({SceneType::stGuildBoss}, [] { return std::make_shared<GuildBossFight>(); });
	auto &socket = the<GameSocket>();

	socket.on<GuildBossState>([this](const GuildBossState &message) {
		// Stored before the event, so that its listeners find the new state.
		guild_data.boss_info = message;
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});

	socket.on<GuildBossCalled>([this](const GuildBossCalled &reply) {
		if(reply.ret != 0)
			return showCallRefusal(reply, getOwnPost());
		showMsg(text("guildboss.call_boss_ret_0"));
		// Whoever calls the boss enters the fight without another tap.
		enter_guildboss_scene();
	});

	socket.on<GuildBossFightEntered>([](const GuildBossFightEntered &reply) {
		// The result is reported first, so a refusal reaches the player even when no fight is
		// running.
		if(reportResult(reply) && currentFight())
			currentFight()->showCountdown(reply.prepare_time, reply.remain_time);
	});

	socket.on<GuildBossDamageRanking>([](const GuildBossDamageRanking &message) {
		if(currentFight())
			currentFight()->showDamageRanking(message);
	});

	socket.on<GuildBossCountdown>([](const GuildBossCountdown &message) {
		if(currentFight())
			currentFight()->showCountdown(message.prepare_time, message.remain_time);
	});

	// This ranking is final: it ends the fight.
	socket.on<GuildBossResult>([](const GuildBossResult &finalRanking) {
		// The ranking is copied into the callback because the message is only a reference that may
		// be gone when the callback runs.
		if(currentFight())
			currentFight()->finish([finalRanking] { GuildBossRankUI::showDlg(finalRanking); });
	});

	socket.on<GuildBossCallersSet>([this](const GuildBossCallersSet &reply) {
		if(!reportResult(reply))
			return;
		// The handler takes the new option from the request, and only after success. A refusal
		// leaves the old setting in place.
		guild_data.guild_boss_option = pendingBossOption;
		showMsg(text("union.call_seting_suc"));
	});
}

void GuildController::query_guildboss_info()
{
	the<GameSocket>().send(RequestGuildBossState{});
}
void GuildController::call_guildboss()
{
	the<GameSocket>().sendUnlessRepeated(CallGuildBoss{});
}
void GuildController::enter_guildboss_scene()
{
	the<GameSocket>().sendUnlessReplyPending(EnterGuildBossFight{ENTER_TOGETHER});
}

void GuildController::union_call_setting(int option)
{
	// Remembered before sending, for the handler of the reply. The message has room for 0 to 255
	// only.
	pendingBossOption = option;
	the<GameSocket>().send(SetGuildBossCallers{uint8_t(option)});
}
