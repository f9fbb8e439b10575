/*
 * Runs the three fights that cells of the board game can start and carries their results back to
 * the board. A request goes to the server, its reply is stored, and only then is the scene
 * entered. The fight reports its outcome with the key from that reply, and a result handler
 * finishes the fight with a dialog. Back in town, the board opens again for the remembered cell
 * type, and showFightResultOnBoard() shows what is known about the fight.
 */
#include "features/dailytask/BoardFights.h"
#include "app/update/UpdateController.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/MirrorResultUI.h"
#include "features/duel/ChallengeResultUI.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/Monster.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/ScreenLock.h"
#include <utility>

namespace {
constexpr ObjId BASIN_MONSTER_ID{10001}; // id of the toad, the first monster of its map

// Replaces the position in the passed copy, so the opponents of both kinds of board duel start at
// the same place.
Rival placeOpposite(Rival rival)
{
	constexpr Vec2 POSITION{1400, 200};
	rival.x = POSITION.x;
	rival.y = POSITION.y;
	return rival;
}

// The position isn't filled in here, because the constructor of BoardDuel passes the rival through
// placeOpposite().
Rival makeMirrorRival(const MirrorDuelStarted &accepted)
{
	Rival rival;
	rival.player_id = accepted.mirror_id;
	rival.name = accepted.mirror_name;
	rival.career = accepted.mirror_career;
	rival.gender = accepted.mirror_gender;
	rival.lv = accepted.mirror_level;
	rival.wing_id = accepted.mirror_wing_id;
	rival.battle_attr = accepted.mirror_battle_attr;
	rival.skills = accepted.mirror_skill_infos;
	return rival;
}

// A defeat is reported as 2, not as 0.
uint8_t resultCode(bool won)
{
	return won ? 1 : 2;
}

// Shows a lamp with the seconds left, and below it the damage done so far.
class BasinPanel : public Node {
public:
	// The panel keeps only a weak pointer, so it doesn't prolong the life of the fight. update()
	// has to lock it each time and does nothing once the fight is gone.
	explicit BasinPanel(std::weak_ptr<BasinFight> fight) : weakFight(std::move(fight))
	{
		constexpr float LAMP_Y = 52, DAMAGE_Y = -34; // relative to "nodeTopCenter"
		constexpr Rgb DAMAGE_COLOR{255, 243, 210};
		for(const char *sheet : {"ui/duels", "ui/common_num", "ui/fubenjiesuan"})
			the<Frames>().addSheet(sheet);

		addNew<Sprite>("duel_lantern.png").setY(LAMP_Y);
		// An empty parent for the digits. update() can replace its children without losing the
		// position and scale set here.
		clock = &addNew<Node>();
		clock->setY(LAMP_Y);
		clock->setScale(1.7f);

		addNew<Panel>("common_toast.png", Size{460, 52}).setY(DAMAGE_Y);
		addNew<Sprite>("jiesuan_zaochengshanghai.png").setPosition(-76, DAMAGE_Y);
		damageLabel = &addNew<Label>("0", TextStyle{.size = 34, .outline = 2.4f});
		damageLabel->setColor(DAMAGE_COLOR);
		// The anchor is at the left edge, so a growing number extends to the right, away from the
		// caption.
		damageLabel->setAnchor({0, 0.5f});
		damageLabel->setPosition(16, DAMAGE_Y);

		enableUpdates(true);
		// Fills in the real values at once. Both `clock` and `damageLabel` must have been created
		// by now.
		update(0);
	}

protected:
	void update(double) override
	{
		const auto fight = weakFight.lock();
		if(!fight)
			return;
		damageLabel->setText(std::to_string(fight->getDamage()));

		const int seconds = fight->getDisplayedSeconds();
		// The damage changes with any hit, but the digit images are rebuilt only when the second
		// changes.
		if(seconds == shownSeconds)
			return;
		shownSeconds = seconds;
		clock->removeChildren();
		clock->add(createCentredDigitImages("common_num_yellow_", shownSeconds));
	}

private:
	const std::weak_ptr<BasinFight> weakFight;
	Node *clock;
	Label *damageLabel;
	// -1 is no time to display, so the first update draws the clock even if 0 seconds are left.
	int shownSeconds = -1;
};
}

// ---------------------------------------------------------------- the basin

void BasinFight::onHeroEntered()
{
	constexpr int FIGHT_SECONDS = 20;
	setDisplayedTime(FIGHT_SECONDS, Count::down);
	// The timer isn't cancelled when the fight ends early. If the hero dies after 8 seconds, this
	// still runs after 20 and must not report again.
	const auto onTimeUp = [this] {
		if(!isFightOver())
			endFight();
	};
	the<Scene>().callLater(FIGHT_SECONDS, whileAlive(*this, onTimeUp));

	keepSubscription(the<Scene>().events.connect([this](const BattleEvent &) { updateDamage(); }));
	const auto onMonsterKilled = [this](Monster &monster) {
		if(monster.getInstID() != BASIN_MONSTER_ID)
			return;
		// A kill counts as the full life of the toad: with a limit of 5000, the damage is 5000. If
		// the fight is already over, the reported value must stay as it is.
		if(!isFightOver())
			damage = monster.attr.hpLim;
		endFight();
	};
	keepSubscription(the<Event>().Register(ON_MONSTER_KILLED, whileAlive(*this, onMonsterKilled)));
}

void BasinFight::addHudPanels(Hud &hud)
{
	constexpr int ENEMIES_TAG = 2000; // the HUD's block with the enemies' life
	hud.blockWithTag(ENEMIES_TAG).setVisible(false);
	// shared_from_this() returns a pointer to a base type, hence the cast. The fight must already
	// be owned by a shared pointer here.
	hud.node("nodeTopCenter").addNew<BasinPanel>(std::static_pointer_cast<BasinFight>(shared_from_this()));
}

// Updates the damage as long as the toad is in the scene. After that, the last value stays.
void BasinFight::updateDamage()
{
	// Hits that land while the server's reply is awaited must not change the damage that was
	// reported.
	if(isFightOver())
		return;
	// The lower bound keeps an excessive last hit from counting more than the toad's life. With a
	// limit of 5000, 3200 life left gives 1800 damage, and -50 gives 5000 instead of 5050.
	if(const Obj *toad = the<Scene>().findObj(BASIN_MONSTER_ID))
		damage = toad->attr.hpLim - std::max(0.0, double(toad->attr.hp));
}

// Reports the damage to the server when the time is up, when the toad or the hero is defeated, or when the player gives
// up. If two of these things happen, the second report has no effect, because only the first one contains the key.
void BasinFight::endFight()
{
	// This must come before stopFight(), because updateDamage() ignores everything once the fight
	// is over.
	updateDamage();
	if(stopFight())
		the<ScreenLock>().showLoadingEffect();

	const int reportedKey = key;
	key = 0;
	the<GameSocket>().send(ReportBasinFight{reportedKey, damage});
}

// ---------------------------------------------------------------- duels

BoardDuel::BoardDuel(Rival rival, int sceneType)
	: CopyDuel(placeOpposite(std::move(rival)), sceneKind(sceneType).life, "dungeon.exit_confirm")
{
}

MirrorDuel::MirrorDuel(const MirrorDuelStarted &accepted, int strengthPercent)
	: BoardDuel(makeMirrorRival(accepted), SceneType::stMirror), key(accepted.cipher_key), percent(strengthPercent)
{
}

// Stops the clock at the time that is sent to the server.
void MirrorDuel::sendResult(bool hasWon)
{
	// Remember the outcome, because the handler of MirrorDuelResult asks for it through isWon().
	won = hasWon;
	setDisplayedTime(getDisplayedSeconds());
	the<GameSocket>().send(ReportMirrorDuel{key, resultCode(won), int16_t(percent), int16_t(getDisplayedSeconds())});
}

GovernorDuel::GovernorDuel(const GovernorDuelStarted &accepted)
	: BoardDuel(createRival(accepted), SceneType::stTaiShou), key(accepted.cipher_key)
{
}

// Neither the winner nor the time is needed later: GovernorDuelResult brings the outcome, and the
// report has no field for the seconds.
void GovernorDuel::sendResult(bool won)
{
	setDisplayedTime(getDisplayedSeconds());
	the<GameSocket>().send(ReportGovernorDuel{key, resultCode(won)});
}

// ---------------------------------------------------------------- start and end of the fights

void DailyTaskController::challengeBasin()
{
	// The screen stays locked until the handler of BasinFightStarted unlocks it.
	the<ScreenLock>().showLoadingEffect();
	the<GameSocket>().send(StartBasinFight{});
}
// The dialog isn't opened here but by the handler of MirrorDuelState, when the data has arrived.
void DailyTaskController::query_mirror_info()
{
	the<GameSocket>().sendUnlessRepeated(RequestMirrorDuelState{});
}
void DailyTaskController::go_vs_mirror(int strengthPercent)
{
	auto &socket = the<GameSocket>();
	// Do nothing while the player is already entering a scene. A second request would restart the duel.
	if(socket.isReplyPending(SceneEntered::command))
		return;
	// The strength is remembered only if the request was really sent. If a request with 100 is
	// pending and the player taps again with 120, 100 remains, which is what the server was told.
	if(socket.sendUnlessReplyPending(StartMirrorDuel{int16_t(strengthPercent)}))
		mirrorStrengthPercent = strengthPercent;
}
void DailyTaskController::challengeTaiShou(ObjId governorId)
{
	the<GameSocket>().sendUnlessReplyPending(StartGovernorDuel{governorId});
}

void DailyTaskController::registerFightModes()
{
	auto &features = the<SceneFeatures>();
	// The modes are registered with the members that their constructors take. The handlers below
	// fill these members before they enter the scene.
	features.registerMode<BasinFight>({SceneType::stBasin}, basinAccepted);
	features.registerMode<MirrorDuel>({SceneType::stMirror}, mirrorAccepted, mirrorStrengthPercent);
	features.registerMode<GovernorDuel>({SceneType::stTaiShou}, governorAccepted);
	features.reopenOnReturnToTown(ReturnTo::rich, {SceneType::stBasin, SceneType::stMirror, SceneType::stTaiShou},
								  [this] { check_return_to_rich(); });

	auto &socket = the<GameSocket>();
	// The cell type is set only when the check of the scene's resources calls back. Until then, a
	// return to town must not open the board as if after this fight.
	const auto enter = [this](CellType::Value cellType, int scene) {
		the<UpdateController>().check_res_by_scene(scene, [=, this] {
			returnToRichType = cellType;
			the<SceneController>().enterScene(scene);
		});
	};

	// `enter` is a local variable, so each handler that uses it keeps a copy of it.
	socket.on<BasinFightStarted>([=, this](const BasinFightStarted &accepted) {
		the<ScreenLock>().unlockScreen();
		basinAccepted = accepted;
		// Without this, the result of the previous basin fight would make the handler of
		// BasinFightResult ignore the new one.
		basin = {};
		enter(CellType::BASIN, CHALLENGE_BASIN_SCENE_ID);
	});
	// No old result needs clearing here: the winner comes from the duel itself, and the board asks
	// the server again afterwards.
	socket.on<MirrorDuelStarted>([=, this](const MirrorDuelStarted &accepted) {
		mirrorAccepted = accepted;
		enter(CellType::MIRROR, CHALLENGE_MIRROR_SCENE_ID);
	});
	socket.on<GovernorDuelStarted>([=, this](const GovernorDuelStarted &accepted) {
		the<ScreenLock>().unlockScreen();
		governorAccepted = accepted;
		governor = {}; // a player who leaves early must not see the previous result
		enter(CellType::CITY, CHALLENGE_TAISHOU_SCENE_ID);
	});
	subscribeToFightMessages();
}

void DailyTaskController::subscribeToFightMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BasinFightResult>([this](const BasinFightResult &reply) {
		the<ScreenLock>().unlockScreen();
		auto *fight = the<SceneFeatures>().getCurrentBout<BasinFight>();
		// The server replies to each message, but only the message with the key brings a reward. Ignore later replies.
		if(!fight || basin.hasResult())
			return;

		// The coins come from the reply, the damage from the fight. Store both before win(),
		// because its callback reads `basin`, as does showBasinRewards() later on the board.
		basin = {fight->getDamage(), {{RewardType::eCoin, reply.reward_coin, 0}}};
		// The fight ends as a victory whatever the damage is, even if the hero was defeated.
		fight->win([this] {
			ChallengeResultUI::showDlg(
				ChallengeResult{.desc = {text("daily_task.basin_result_desc_title"), std::to_string(basin.hurt)},
								.rewardItems = basin.rewardItems});
		});
	});

	socket.on<MirrorDuelState>([this](const MirrorDuelState &info) {
		// The dialog reads this state while it is being built, so it has to be stored first.
		mirror = info;
		ChallengeMirrorUI::showDlg();
	});
	socket.on<MirrorDuelResult>([](const MirrorDuelResult &result) {
		auto *duel = the<SceneFeatures>().getCurrentBout<MirrorDuel>();
		if(!duel)
			return;
		// Copy the outcome now, so that the callback doesn't need the duel any more when it opens
		// the dialog.
		const bool won = duel->isWon();
		duel->finish(won, [won, result] { MirrorResultUI::showDlg(won, result.rewards); });
	});

	socket.on<GovernorDuelResult>([this](const GovernorDuelResult &result) {
		// Store the result even if the duel has already been left, since the board shows it later.
		governor = result;
		// Both other outcomes, 2 and 3, count as a defeat in the scene. Only the message on the
		// board tells them apart.
		const bool won = result.result == 1;
		if(auto *duel = the<SceneFeatures>().getCurrentBout<GovernorDuel>())
			duel->finish(won, [won] { MirrorResultUI::showDlg(won); });
	});
}

void DailyTaskController::check_return_to_rich()
{
	if(!returnToRichType)
		return;
	// ChallengeMirrorUI takes this flag when it opens next, and then offers no second duel.
	if(returnToRichType == CellType::MIRROR)
		mirrorDuelEnded = true;
	DailyTaskUI::showDlg(returnToRichType);
}

// ---------------------------------------------------------------- results on the board

namespace {
void showBasinRewards()
{
	const auto &basin = boardGameController().getChallengeBasinInfo();
	// If the player left before the server replied, there is no result and nothing is shown.
	if(basin.hasResult())
		showRewardMsg(basin.rewardItems, {.header = markup("daily_task.tips_basin_hurt", basin.hurt)});
}

void showGovernorResult()
{
	enum { WON = 1, LOST, CANNOT_PAY };
	const auto &governor = boardGameController().getChallengeTaiShouResult();
	// Only the values 1 to 3 have a message. Anything else is treated as no result.
	const bool hasResult = governor.result >= WON && governor.result <= CANNOT_PAY;
	if(!hasResult)
		return;

	// The result is part of the text's key: 2 gives "daily_task.challenge_tai_shou_result_2". The
	// toll is passed as its argument.
	const std::string message =
		text("daily_task.challenge_tai_shou_result_" + std::to_string(governor.result), governor.pass_money);
	if(governor.result == WON)
		showMsg(message);
	else
		showFailMsg(message);
}
}

// The basin and the city show a result that is already stored. The mirror sends a request instead,
// and its dialog appears when the reply arrives.
void showFightResultOnBoard(CellType::Value fight)
{
	switch(fight) {
	case CellType::MIRROR: return boardGameController().query_mirror_info();
	case CellType::BASIN: return showBasinRewards();
	case CellType::CITY: return showGovernorResult();
	default: return;
	}
}
