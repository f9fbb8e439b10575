/*
 * Runs a player's fight against the waves and keeps its progress in the controller's `run`, which
 * outlives this object. Events from the scene add beaten waves and damage to `run`, and both are
 * reported to the server with the run's token. The HUD panels must exist before the hero enters,
 * because the event handlers write to their labels. startGame() starts the waves at once, or after
 * the countdown of a hero who entered defeated. The end comes through onFightEnded() or, failing
 * that, through a timeout.
 */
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
	infoPanel = Layout::load("ui/union/savageAssaultInfoPanel");
	const int level = the<Controller>().level;
	setInfoText("labelLevel", level ? std::to_string(level) : "");
	setInfoText("labelHarm", std::to_string(run().damageDealt));
	showWaveNumber(run().finish_wave);
	infoPanel->root()->setVisible(false);
	hud.node("nodeTopCenter").add(infoPanel->root());

	constexpr double REPORT_INTERVAL = 7; // seconds
	auto &rankingPanel =
		hud.node("nodeWorldBossRank")
			.addNew<HurtRank>("union.savage_assault_rank_view_title", "union.savage_assault_hide_rank_view");
	// The HUD owns the panel. Once it is gone, the weak pointer lets showRanking() skip the
	// update.
	ranking = std::static_pointer_cast<HurtRank>(rankingPanel.shared_from_this());
	// Sends the total so far and not the increase, so the next report makes up for a lost one.
	const auto reportDamage = [] { the<GameSocket>().send(ReportSavageAssaultDamage{run().token, run().damageDealt}); };
	rankingPanel.run(forever(sequence(wait(REPORT_INTERVAL), call(reportDamage))));

	revivePanel = Layout::load("ui/union/savageAssaultReviveTimer");
	revivePanel->node("layerBg").setSize(the<Theatre>().visibleSize());
	revivePanel->root()->setVisible(false);
	reviveCountdown =
		CountDown("common_num_yellow_", {&revivePanel->node<Sprite>("sprCD1"), &revivePanel->node<Sprite>("sprCD2")});
	hud.node("nodeCenter").add(revivePanel->root());
}

void SavageAssaultFight::onHeroEntered()
{
	// The subscriptions come before any wave can start. Monsters that appeared earlier would keep
	// their original strength, and damage to them wouldn't count.
	keepSubscription(
		the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &monster) { adjustMonsterStrength(monster); }));
	keepSubscription(the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double damage) {
		if(target.getType() == ObjType::eMonster)
			addDamage(damage);
	}));
	keepSubscription(the<Event>().Register(ON_KILL_ONE_WAVE_MONS, [] {
		// Counting comes first, so the report includes the wave just beaten: after the fifth wave
		// it sends 5.
		run().finish_wave++;
		the<GameSocket>().send(ReportSavageAssaultWave{run().token, uint8_t(run().finish_wave)});
	}));
	keepSubscription(the<Event>().Register(ON_NEXT_MONSTER_WAVE,
										   [this] { showWaveNumber(the<MapLayer>().waves.get_cur_monster_wave()); }));

	hasHeroEntered = true;
	const double secondsToStart = run().timeToStart.seconds();
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		for(const char *button : {"btnExit", "menuAutoBattle"})
			hud->node(button).setVisible(false);
		hud->startCountDown(text("fightingui.remain_start_time"), std::ceil(secondsToStart) - 1);
	}
	startServerTimeout(secondsToStart);
	// With 0 seconds to the start and 200 to the end, the player has entered a running assault, so
	// the waves don't wait for a message.
	if(secondsToStart <= 0 && run().timeToEnd.seconds() > 0)
		startGame();
}

void SavageAssaultFight::startGame()
{
	// The countdown and the timeout are set before the early returns below. A player who has
	// already beaten all 12 waves needs them too, and a repeated call brings them up to date
	// without starting the waves again.
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->startCountDown(text("fightingui.remain_end_time"), std::ceil(run().timeToEnd.seconds()) - 1);
	startServerTimeout(run().timeToEnd.seconds());

	if(run().finish_wave >= Controller::WAVES)
		return showMsg(text("union.savage_assault_pass_all_wave"));
	if(areWavesStarted)
		return;
	// Set before the revival countdown and the start sign, so that another call during either
	// can't start the waves twice.
	areWavesStarted = true;

	const auto startWaves = [this] {
		showStartSign([this] {
			if(!isFightOver()) // The fight may have ended while the start sign was visible.
				startNextWave();
		});
	};
	const double secondsToRevival = run().timeToRevival.seconds();
	MainRole *hero = the<Scene>().hero();
	if(secondsToRevival <= 0 || !hero)
		return startWaves();

	hero->Role::setVisible(false); // MainRole::setVisible would log hiding the hero as an error.
	startReviveTimer(secondsToRevival, [startWaves] {
		// Looked up again, because the hero may have changed or gone during the countdown.
		if(MainRole *hero = the<Scene>().hero())
			hero->setVisible(true);
		startWaves();
	});
}

// The server announces the start and the end of the fight. If such a message gets lost, a timeout takes the player back
// to town, because there is no exit button.
void SavageAssaultFight::startServerTimeout(double secondsToMessage)
{
	constexpr double MAX_DELAY = 30; // of the message
	// A message due in 600 seconds gets 630. The timer repeats, so it is stopped to make it fire
	// once.
	serverTimeout = the<Timers>().every(secondsToMessage + MAX_DELAY, [this](double) {
		serverTimeout.stop();
		leave();
	});
}

void SavageAssaultFight::startNextWave()
{
	// With 4 waves beaten this starts wave 5. A wave that the player left halfway isn't counted
	// and begins again.
	const int wave = run().finish_wave + 1;
	infoPanel->root()->setVisible(true);
	showWaveNumber(wave);
	the<MapLayer>().waves.setWave(wave);
	the<MapLayer>().startNormalArea();
}

// ---------------------------------------------------------------- defeat and revival

void SavageAssaultFight::onHeroDied()
{
	the<GameSocket>().send(ReportSavageAssaultDefeat{run().token});
}

void SavageAssaultFight::showReviveCountdown(int seconds)
{
	startReviveTimer(seconds);
}

// The panel with the countdown covers the screen and blocks all touches.
void SavageAssaultFight::startReviveTimer(double seconds, Call onDone)
{
	// Tells the end of the countdown which case it is: empty after a defeat in this fight, set if
	// the player entered defeated. It therefore has to be in place before the countdown starts.
	afterRevival = std::move(onDone);
	revivePanel->root()->setVisible(true);
	const auto onCountdownEnded = [this] {
		const bool hasEnteredDefeated = afterRevival != nullptr;
		if(hasEnteredDefeated) // otherwise the server tells when the hero revives
			stopReviveTimer();
	};
	// Rounded up, 7.2 seconds count down from 8, so the hero doesn't rise early. whileAlive()
	// guards against a countdown that ends after this object is gone.
	reviveCountdown.start(std::ceil(seconds), whileAlive(*this, onCountdownEnded));
}

// If the player entered with a defeated hero, this also starts the wave.
void SavageAssaultFight::stopReviveTimer()
{
	revivePanel->root()->setVisible(false);
	reviveCountdown.stop();
	// Emptied before the call, so the waves can't be started again if reviveHero() follows the end
	// of the countdown.
	callIfSet(std::exchange(afterRevival, {}));
}

void SavageAssaultFight::reviveHero()
{
	stopReviveTimer();
	if(const MainRole *hero = the<Scene>().hero())
		reviveHeroInPlace(hero->attr.hpLim);
}

// ---------------------------------------------------------------- monsters' strength, damage, ranking

void SavageAssaultFight::adjustMonsterStrength(Obj &monster) const
{
	// Runs once for a monster, when it is added to the scene. `hp` and `hpLim` get the same
	// factor, so a monster at full health stays at full health. At 150 percent, 333 becomes 499.5
	// and is rounded up to 500.
	const double strengthPercent = run().coeff;
	BattleAttr &attr = monster.attr;
	for(double *value : {&attr.total_attack, &attr.total_defence, &attr.hp, &attr.hpLim, &attr.ap})
		*value = std::ceil(*value * strengthPercent / 100); // Multiplying first keeps whole numbers exact.
}

void SavageAssaultFight::addDamage(double damage)
{
	// Each hit is rounded on its own: 10.5 and 10.4 add 11 and 10.
	run().damageDealt += std::llround(damage);
	setInfoText("labelHarm", std::to_string(run().damageDealt));
}

void SavageAssaultFight::setInfoText(const char *labelName, const std::string &newText)
{
	infoPanel->node<Label>(labelName).setText(newText);
}

void SavageAssaultFight::showWaveNumber(int wave)
{
	setInfoText("labelWave", fillPlaceholders("%d/%d", {wave, Controller::WAVES}));
}

void SavageAssaultFight::showRanking(const SavageAssaultRanking &message)
{
	const auto makeLine = [](const DATA_INVADE_RANK_ITEM &guild) {
		return HurtRank::Line{guild.rank, guild.guild_name, guild.total_hurt, {}};
	};
	std::vector<HurtRank::Line> lines;
	for(auto &guild : message.guild_rank)
		lines.push_back(makeLine(guild));
	if(const auto rankingPanel = ranking.lock())
		rankingPanel->updateHurtRankList(makeLine(message.my_guild_rank), std::move(lines));
}

void SavageAssaultFight::onFightEnded()
{
	// Otherwise the timeout could take the player back to town while the final ranking is still
	// open.
	serverTimeout.stop();
	stopFight();
}
