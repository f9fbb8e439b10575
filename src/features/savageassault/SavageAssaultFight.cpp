#include "features/savageassault/SavageAssaultFight.h"
#include "battle/BattleEvent.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "hud/FightingUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_40.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/HurtRank.h"
#include <cmath>

namespace {
using Controller = GuildSavageAssaultController;

Controller::Run &run()
{
	return the<Controller>().run;
}
}

void SavageAssaultFight::addHudPanels(Hud &hud)
{
	constexpr double REPORTS = 7; // seconds between two reports of the player's damage
	info = Layout::load("ui/union/savageAssaultInfoPanel");
	const int level = the<Controller>().level;
	write("labelLevel", level ? std::to_string(level) : "");
	write("labelHarm", std::to_string(run().hurt));
	showWave(run().finish_wave);
	info->root()->setVisible(false);
	hud.node("nodeTopCenter").add(info->root());
	auto &panel = hud.node("nodeWorldBossRank")
					  .addNew<HurtRank>("union.savage_assault_rank_view_title", "union.savage_assault_hide_rank_view");
	ranking = std::static_pointer_cast<HurtRank>(panel.shared_from_this());
	panel.run(forever(sequence(wait(REPORTS), call([] {
								   the<GameSocket>().send(CCMD40304{run().token, run().hurt});
							   }))));
	timer = Layout::load("ui/union/savageAssaultReviveTimer");
	timer->node("layerBg").setSize(the<Theatre>().visibleSize());
	timer->root()->setVisible(false);
	reviveClock = CountDown("common_num_yellow_", {&timer->node<Sprite>("sprCD1"), &timer->node<Sprite>("sprCD2")});
	hud.node("nodeCenter").add(timer->root());
}

void SavageAssaultFight::onHeroEntered()
{
	keep(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &monster) { harden(monster); }));
	keep(the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double damage) {
		if(target.getType() == ObjType::eMonster)
			hurt(damage);
	}));
	keep(the<Event>().Register(ON_KILL_ONE_WAVE_MONS, [] {
		run().finish_wave++;
		the<GameSocket>().send(CCMD40306{run().token, uint8_t(run().finish_wave)});
	}));
	keep(the<Event>().Register(ON_NEXT_MONSTER_WAVE, [this] { showWave(the<MapLayer>().get_cur_monster_wave()); }));
	here = true;
	const double prepares = run().prepares.seconds();
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		for(const char *button : {"btnExit", "menuAutoBattle"})
			hud->node(button).setVisible(false);
		hud->startCountDown(text("fightingui.remain_start_time"), std::ceil(prepares) - 1);
	}
	awaitNews(prepares);
	if(prepares <= 0 && run().plays.seconds() > 0)
		startGame();
}

void SavageAssaultFight::startGame()
{
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->startCountDown(text("fightingui.remain_end_time"), std::ceil(run().plays.seconds()) - 1);
	awaitNews(run().plays.seconds());
	if(run().finish_wave >= Controller::WAVES)
		return showMsg(text("union.savage_assault_pass_all_wave"));
	if(std::exchange(comes, true))
		return;
	const auto begin = [this] {
		showStartSign([this] {
			if(!isFightOver()) // The fight may have ended while the start sign was visible.
				startNextWave();
		});
	};
	const double lies = run().lies.seconds();
	MainRole *hero = the<Scene>().hero();
	if(lies <= 0 || !hero)
		return begin();
	hero->Role::setVisible(false); // MainRole::setVisible would log hiding the hero as an error.
	startReviveTimer(lies, [begin] {
		if(MainRole *hero = the<Scene>().hero())
			hero->setVisible(true);
		begin();
	});
}

// The server announces the start and the end of the fight. If such a message gets lost, a timeout takes the player back
// to town, because there is no exit button.
void SavageAssaultFight::awaitNews(double seconds)
{
	constexpr double LATE = 30;
	patience = the<Timers>().every(seconds + LATE, [this](double) {
		patience.stop();
		leave();
	});
}

void SavageAssaultFight::startNextWave()
{
	const int wave = run().finish_wave + 1;
	info->root()->setVisible(true);
	showWave(wave);
	the<MapLayer>().setWave(wave);
	the<MapLayer>().startNormalArea();
}

// ---------------------------------------------------------------- defeat and revival

void SavageAssaultFight::onHeroDied()
{
	the<GameSocket>().send(CCMD40307{run().token});
}

void SavageAssaultFight::awaitRevival(int seconds)
{
	startReviveTimer(seconds);
}

// The panel with the countdown covers the screen and blocks all touches.
void SavageAssaultFight::startReviveTimer(double seconds, Call then)
{
	afterRevival = std::move(then);
	timer->root()->setVisible(true);
	reviveClock.start(std::ceil(seconds), whileAlive(*this, [this] {
						  if(afterRevival)
							  stopReviveTimer();
					  }));
}

// If the player entered with a defeated hero, this also starts the wave.
void SavageAssaultFight::stopReviveTimer()
{
	timer->root()->setVisible(false);
	reviveClock.stop();
	callIfSet(std::exchange(afterRevival, {}));
}

void SavageAssaultFight::revive()
{
	stopReviveTimer();
	if(const MainRole *hero = the<Scene>().hero())
		reviveHeroInPlace(hero->attr.hpLim);
}

// ---------------------------------------------------------------- monsters' strength, damage, ranking

void SavageAssaultFight::harden(Obj &monster) const
{
	constexpr double ALL = 100;
	BattleAttr &attr = monster.attr;
	for(double *value : {&attr.total_attack, &attr.total_defence, &attr.hp, &attr.hpLim, &attr.ap})
		*value = std::ceil(*value * run().coeff / ALL); // Multiplying first keeps whole numbers exact.
}

void SavageAssaultFight::hurt(double damage)
{
	run().hurt += std::llround(damage);
	write("labelHarm", std::to_string(run().hurt));
}

void SavageAssaultFight::write(const char *label, const std::string &words)
{
	info->node<Label>(label).setText(words);
}

void SavageAssaultFight::showWave(int wave)
{
	write("labelWave", fill("%d/%d", {wave, Controller::WAVES}));
}

void SavageAssaultFight::showRanking(const SCMD40305 &told)
{
	const auto line = [](const DATA_INVADE_RANK_ITEM &guild) {
		return HurtRank::Line{guild.rank, guild.guild_name, guild.total_hurt, {}};
	};
	std::vector<HurtRank::Line> guilds;
	for(auto &it : told.guild_rank)
		guilds.push_back(line(it));
	if(const auto panel = ranking.lock())
		panel->updateHurtRankList(line(told.my_guild_rank), std::move(guilds));
}

void SavageAssaultFight::isOver()
{
	patience.stop();
	stopFight();
}
