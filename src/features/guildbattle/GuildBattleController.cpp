/*
 * Keeps the client's picture of the guild battle and moves the player between its stages. start()
 * registers the screens, the two fight modes and the message handlers. The handlers copy server
 * messages into members, which the screens read through getters and the mode factories use when a
 * fight scene is built. Requests return nothing to their caller: an answer arrives later as a
 * message and changes the same members. An entry reply therefore has to be stored before its scene
 * is created, and the isMatching flag decides whether a search still has to be cancelled.
 */
#include "features/guildbattle/GuildBattleController.h"
#include "core/Enums.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "features/guildbattle/GuildBattleCityUI.h"
#include "features/guildbattle/GuildBattleEntry.h"
#include "features/guildbattle/GuildBattleFinalFightingUI.h"
#include "features/guildbattle/GuildBattleMatchingUI.h"
#include "features/guildbattle/GuildBattleResults.h"
#include "features/guildbattle/GuildFinalFight.h"
#include "features/guildbattle/GuildQualifyFight.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/GuildStatue.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
using enum GUILD_BATTLE_STATE::Value;
}

void GuildBattleController::start()
{
	the<Screens>().registerScreen<GuildBattleEntry>();
	the<Huds>().registerHud<GuildBattleFinalFightingUI>();
	the<Functions>().registerCallbacks(FunctionIDS::GuildBattle,
									   {.hasLiveEvent = [this] { return checkMainUIEntryNotice(); }});

	// The factory reads `qualifying` when the scene is created, not when it is registered, so each
	// fight gets the values of the latest entry reply.
	the<SceneFeatures>().registerMode({SceneType::stGuildBattleQualify}, [this] {
		return std::make_shared<GuildQualifyFight>(qualifying.boss, qualifying.startTime, qualifying.endTime);
	});
	the<SceneFeatures>().registerMode({SceneType::stGuildBattleFinal}, [this] {
		// Only the score of the single match starts again at 0. The total score and the win streak
		// run on through all matches until the server sends new values.
		scores.score = 0;
		return std::make_shared<GuildFinalFight>(finalMatch);
	});

	subscribeToCities();
	subscribeToFights();
	subscribeToScores();
}

void GuildBattleController::subscribeToCities()
{
	auto &socket = the<GameSocket>();
	socket.on<GuildBattleState>([this](const GuildBattleState &state) { onBattleState(state); });
	socket.on<GuildBattleCities>([this](const GuildBattleCities &reply) { cities = reply; });
	socket.on<GuildBattleCity>([this](const GuildBattleCity &reply) { city = reply; });

	socket.on<RegisteredForGuildBattle>([this](const RegisteredForGuildBattle &reply) {
		if(!reportResult(reply))
			return;
		// The reply carries only the guild's items, so the other fields of the city stay as they
		// were last received.
		city.guild_items = reply.guild_items;
		showMsg(text("guildbattle.apply_ret_0"));
	});

	socket.on<GuildHeroModeEntered>([](const GuildHeroModeEntered &reply) {
		if(reportResult(reply))
			showMsg(text("guildbattle.enter_hero_mode_ret_0"));
	});
}

void GuildBattleController::subscribeToFights()
{
	auto &socket = the<GameSocket>();
	socket.on<GuildBattleEntered>([this](const GuildBattleEntered &reply) { onEnterReply(reply); });

	socket.on<GuildQualifyingResult>([](const GuildQualifyingResult &message) {
		if(auto *fight = the<SceneFeatures>().getCurrentBout<GuildQualifyFight>())
			fight->onFightEnded(message);
	});

	socket.on<GuildBattleMatchFound>([this](const GuildBattleMatchFound &message) {
		// This has to be cleared once opponents are found. The matching screen calls
		// cancel_matching() when it is destroyed, and with the flag still set that would send a
		// stop request for a search that has succeeded.
		isMatching = false;
		finalMatch.initFrom(message);
		// If the player is already in the scene of the final, the running fight is told the new
		// time. Otherwise there is no such fight yet, and the data waits in finalMatch until the
		// factory above builds one.
		if(auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>())
			fight->showTimeLeft(finalMatch.timeLeft);
	});

	socket.on<GuildBattleMatchResult>([this](const GuildBattleMatchResult &message) {
		auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
		if(!fight)
			return;
		// The hero can be null here, which counts as not fighting automatically. The choice is
		// stored in finalMatch because that outlives the fight.
		const MainRole *hero = the<Scene>().hero();
		finalMatch.usesAutoFight = hero && hero->isAIActive();
		// The message is captured by value, since the callback may run after this handler has
		// returned and its reference is gone.
		fight->finish([message] { GuildBattleFinalSingleResultUI::showDlg(message); });
	});
}

void GuildBattleController::subscribeToScores()
{
	auto &socket = the<GameSocket>();
	// These are the player's own numbers. The totals of the camps come in a separate message, but
	// both handlers trigger the same event, so a listener has to redraw all scores.
	socket.on<GuildBattlePlayerScore>([this](const GuildBattlePlayerScore &message) {
		scores.score = message.score;
		scores.total_score = message.total_score;
		scores.win_streak = message.win_streak;
		the<Event>().Trigger(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED);
	});

	socket.on<GuildBattleCampScores>([this](const GuildBattleCampScores &message) {
		scores.defenders = message.defender_total_score;
		scores.attackers = message.attacker_total_score;
		the<Event>().Trigger(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED);
	});

	socket.on<GuildBattleResult>([](const GuildBattleResult &message) {
		// The result of the day is shown only in the final or in town. In other scenes the message
		// is dropped and not kept for later.
		const int scene = the<Game>().getSceneType();
		if(scene == SceneType::stGuildBattleFinal || scene == SceneType::stTown)
			GuildBattleFinalResultUI::showDlg(message);
	});
}

void GuildBattleController::onBattleState(const GuildBattleState &state)
{
	// This must be compared before battle_state is overwritten. The member starts at 0, so a first
	// message with state 0 doesn't count as a change.
	const bool isNewState = state.battle_state != battle_state;
	battle_state = state.battle_state;
	is_open = state.is_open == 1;
	timeToOpening = TimeLeft(state.open_remain_time);
	top_city_owner_career_gender = state.top_city_owner_career_gender;
	top_city_owner_guild_name = state.top_city_owner_guild_name;
	// The events come after the assignments, because a listener that calls
	// checkMainUIEntryNotice() must see the new state and not the previous one.
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);

	if(isNewState && GuildBattleEntry::getBuiltInstance()) // a new day: the battle is for another city
		request_city_list();
	if(isNewState && GuildBattleCityDetailUI::getBuiltInstance()) // the buttons there depend on the state of the battle
		request_city_detail(city.level);
	// is_open was updated above, so GuildBattleEntry::showDlg() now opens the list of cities and
	// not the locked screen again.
	if(is_open && GuildBattleLockedUI::getBuiltInstance()) { // the player was waiting for the opening
		GuildBattleLockedUI::closeDlg();
		GuildBattleEntry::showDlg();
	}

	if(top_city_owner_career_gender == 0)
		return;
	for(Obj *statue : the<Scene>().findObjsByType(ObjType::eGuildBattleStatue))
		static_cast<GuildStatue *>(statue)->refreshData(top_city_owner_career_gender, top_city_owner_guild_name);
}

// The player may enter the fight, or is told why not. The server loads the scene of the fight without another request.
void GuildBattleController::onEnterReply(const GuildBattleEntered &reply)
{
	constexpr uint8_t NOT_NOW = 1;
	if(reply.ret == NOT_NOW)
		return explainRefusal();
	if(!reportResult(reply))
		return;

	const double now = the<GameClock>().timeSinceAppStart();
	// Turns a remaining time into a point on the game clock. At clock time 100, 30 seconds left
	// give 130, while 0 or a negative number gives 0, which stands for no time.
	const auto getTime = [now](int secondsLeft) { return secondsLeft > 0 ? now + secondsLeft : 0; };
	qualifying = {reply.qualify_boss_instance_id, getTime(reply.qualify_remain_start_time),
				  getTime(reply.qualify_remain_end_time)};
	if(reply.battle_state != FINAL)
		return;

	// Automatic fighting is switched off only when the player comes from town. Between two matches
	// of the same final, the choice stored with the last match result stays in force.
	const bool isInTown = the<Game>().isTown();
	if(isInTown)
		finalMatch.usesAutoFight = false;
	// The flag has to be set before the check below, because cancel_matching() does nothing
	// without it and the server would go on searching.
	isMatching = true;
	const bool isInOtherScene = !isInTown && !the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
	if(isInOtherScene) // the player has gone there meanwhile, so stop the search for opponents
		cancel_matching();
	else
		GuildBattleMatchingUI::showDlg();
}

// Tells the player which part of the battle hasn't begun yet.
void GuildBattleController::explainRefusal() const
{
	switch(battle_state) {
	case INIT: return showFailMsg(text("guildbattle.enter_game_ret_1_QUALIFY"));
	case FINAL_PREPARE: return showFailMsg(text("guildbattle.enter_game_ret_1_FINAL"));
	case FINAL_END: return showFailMsg(text("guildbattle.enter_game_ret_1_FINAL_END"));
	}
}

bool GuildBattleController::checkMainUIEntryNotice() const
{
	// The range check depends on the order of the values in GUILD_BATTLE_STATE: each state from
	// QUALIFY to FINAL counts as fighting.
	const bool isFighting = battle_state >= QUALIFY && battle_state <= FINAL;
	return is_open && isFighting && the<RoleController>().is_function_open(FunctionIDS::GuildBattle);
}

// Four guilds take part. One of them defends the city if it has an owner; otherwise all four attack. The owner is in
// `city` if the player has opened the screen of today's city, and otherwise in the list of cities.
int GuildBattleController::countAttackingGuilds() const
{
	constexpr int GUILDS = 4;
	// Level 0 means that no city has been received yet. If the list names no open city, whichever
	// city was received last is taken for today's.
	const bool isTodaysCity = city.level > 0 && (city.level == cities.open_city_level || !cities.open_city_level);
	if(isTodaysCity)
		return city.owner_guild_id ? GUILDS - 1 : GUILDS;

	// An entry of the list is judged by the name of its owner: with a name 3 guilds attack, with
	// an empty name 4. If no entry has the open level, the answer is 0 for unknown.
	for(auto &listedCity : cities.city_list)
		if(listedCity.level == cities.open_city_level)
			return listedCity.owner_guild_name.empty() ? GUILDS : GUILDS - 1;
	return 0;
}

void GuildBattleController::request_city_list()
{
	send<RequestGuildBattleCities>();
}
void GuildBattleController::request_city_detail(int cityLevel)
{
	send(RequestGuildBattleCity{uint8_t(cityLevel)});
}
void GuildBattleController::apply_guild_battle()
{
	sendUnlessRepeated<RegisterForGuildBattle>();
}
void GuildBattleController::enter_game()
{
	the<GameSocket>().sendUnlessRepeated(EnterGuildBattle{});
}
void GuildBattleController::enter_hero_mode()
{
	send<EnterGuildHeroMode>();
}
void GuildBattleController::cancel_matching()
{
	// Lets callers cancel without checking first. After the first call the flag is cleared, so
	// closing the matching screen by its button sends one stop request and not a second one from
	// destroy().
	if(!isMatching)
		return;
	isMatching = false;
	send<StopGuildBattleMatching>();
}
void GuildBattleController::exit_final_match_scene()
{
	send<LeaveGuildBattleFinal>();
}
