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
	the<SceneFeatures>().registerMode({SceneType::stGuildBattleQualify}, [this] {
		return std::make_shared<GuildQualifyFight>(qualifying.boss, qualifying.startTime, qualifying.endTime);
	});
	the<SceneFeatures>().registerMode({SceneType::stGuildBattleFinal}, [this] {
		scores.score = 0;
		return std::make_shared<GuildFinalFight>(finalMatch);
	});
	subscribeToCities();
	subscribeToFights();
}

void GuildBattleController::subscribeToCities()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40223>([this](const SCMD40223 &state) { onBattleState(state); });
	socket.on<SCMD40221>([this](const SCMD40221 &told) { cities = told; });
	socket.on<SCMD40222>([this](const SCMD40222 &told) { city = told; });
	socket.on<SCMD40201>([this](const SCMD40201 &reply) {
		if(!reportResult(reply))
			return;
		city.guild_items = reply.guild_items;
		showMsg(text("guildbattle.apply_ret_0"));
	});
	socket.on<SCMD40205>([](const SCMD40205 &reply) {
		if(reportResult(reply))
			showMsg(text("guildbattle.enter_hero_mode_ret_0"));
	});
}

void GuildBattleController::subscribeToFights()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40202>([this](const SCMD40202 &reply) { onEnterReply(reply); });
	socket.on<SCMD40204>([](const SCMD40204 &told) {
		if(auto *fight = the<SceneFeatures>().getCurrentBout<GuildQualifyFight>())
			fight->onFightEnded(told);
	});
	socket.on<SCMD40208>([this](const SCMD40208 &told) {
		isMatching = false;
		finalMatch.initFrom(told);
		if(auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>())
			fight->showTimeLeft(finalMatch.timeLeft);
	});
	socket.on<SCMD40209>([this](const SCMD40209 &told) {
		scores.score = told.score;
		scores.total_score = told.total_score;
		scores.win_streak = told.win_streak;
		the<Event>().Trigger(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED);
	});
	socket.on<SCMD40210>([this](const SCMD40210 &told) {
		scores.defenders = told.defender_total_score;
		scores.attackers = told.attacker_total_score;
		the<Event>().Trigger(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED);
	});
	socket.on<SCMD40211>([](const SCMD40211 &told) {
		const int scene = the<Game>().getSceneType();
		if(scene == SceneType::stGuildBattleFinal || scene == SceneType::stTown)
			GuildBattleFinalResultUI::showDlg(told);
	});
	socket.on<SCMD40212>([this](const SCMD40212 &told) {
		auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
		if(!fight)
			return;
		const MainRole *hero = the<Scene>().hero();
		finalMatch.usesAutoFight = hero && hero->isAIActive();
		fight->finish([told] { GuildBattleFinalSingleResultUI::showDlg(told); });
	});
}

void GuildBattleController::onBattleState(const SCMD40223 &state)
{
	const bool next = std::exchange(battle_state, state.battle_state) != state.battle_state;
	is_open = state.is_open == 1;
	timeToOpening = TimeLeft(state.open_remain_time);
	top_city_owner_career_gender = state.top_city_owner_career_gender;
	top_city_owner_guild_name = state.top_city_owner_guild_name;
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	if(next && GuildBattleEntry::getBuiltInstance()) // a new day: the battle is for another city
		request_city_list();
	if(next && GuildBattleCityDetailUI::getBuiltInstance()) // the buttons there depend on the state of the battle
		request_city_detail(city.level);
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
void GuildBattleController::onEnterReply(const SCMD40202 &reply)
{
	constexpr uint8_t NOT_NOW = 1;
	constexpr const char *TOO_EARLY[] = {"QUALIFY", nullptr, "FINAL", nullptr, "FINAL_END"}; // by state
	if(reply.ret == NOT_NOW) {
		const char *why = battle_state <= FINAL_END ? TOO_EARLY[battle_state] : nullptr;
		if(why)
			showFailMsg(text(std::string("guildbattle.enter_game_ret_1_") + why));
		return;
	}
	if(!reportResult(reply))
		return;
	const double now = the<GameClock>().timeSinceAppStart();
	const auto at = [now](int left) { return left > 0 ? now + left : 0; };
	qualifying = {reply.qualify_boss_instance_id, at(reply.qualify_remain_start_time),
				  at(reply.qualify_remain_end_time)};
	if(reply.battle_state != FINAL)
		return;
	finalMatch.usesAutoFight &= !the<Game>().isTown(); // a player who comes from town starts without auto-fight
	isMatching = true;
	// The player has gone to another scene meanwhile, so stop the search for opponents.
	if(!the<Game>().isTown() && !the<SceneFeatures>().getCurrentBout<GuildFinalFight>())
		return cancel_matching();
	GuildBattleMatchingUI::showDlg();
}

bool GuildBattleController::checkMainUIEntryNotice() const
{
	return is_open && the<RoleController>().is_function_open(FunctionIDS::GuildBattle) && battle_state >= QUALIFY &&
		   battle_state <= FINAL;
}

// Four guilds take part. One of them defends the city if it has an owner; otherwise all four attack. The owner is in
// `city` if the player has opened the screen of today's city, and otherwise in the list of cities.
int GuildBattleController::countAttackingGuilds() const
{
	constexpr int PLACES = 4;
	if(city.level > 0 && (city.level == cities.open_city_level || !cities.open_city_level))
		return PLACES - (city.owner_guild_id ? 1 : 0);
	for(auto &it : cities.city_list)
		if(it.level == cities.open_city_level)
			return PLACES - (it.owner_guild_name.empty() ? 0 : 1);
	return 0;
}

void GuildBattleController::request_city_list()
{
	send<CCMD40221>();
}
void GuildBattleController::request_city_detail(int cityLevel)
{
	send(CCMD40222{uint8_t(cityLevel)});
}
void GuildBattleController::apply_guild_battle()
{
	sendUnlessRepeated<CCMD40201>();
}
void GuildBattleController::enter_game()
{
	the<GameSocket>().sendUnlessRepeated(CCMD40202{});
}
void GuildBattleController::enter_hero_mode()
{
	send<CCMD40205>();
}
void GuildBattleController::cancel_matching()
{
	if(std::exchange(isMatching, false))
		send<CCMD40207>();
}
void GuildBattleController::exit_final_match_scene()
{
	send<CCMD40213>();
}
