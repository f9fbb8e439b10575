/*
 * Decides whether a defeated monster gets a finishing move, runs it over a paused battle and
 * reports the takings to the server. `onFinishingMoveDone` doubles as the flag for a running move:
 * it is set last when a move starts, and cleared before anything else when it ends or the scene
 * changes. Both endings go through resumeBattle, but only a regular one sends a claim and calls
 * the callback. Coins and experience are collected only after the server has accepted the claim.
 */
#include "features/qte/QTEController.h"
#include "config/GameCfg.h"
#include "config/tables/QTECfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "features/qte/PowerSlash.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Monster.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include <utility>

void QTEController::start()
{
	// The claim is taken before the result is checked, so a refused report uses up its claim as
	// well. The amounts collected are those of the claim, not of the reply.
	the<GameSocket>().on<QuickTimeRewardsAccepted>([this](const QuickTimeRewardsAccepted &reply) {
		const auto gained = pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply) || !gained)
			return;
		the<DungeonController>().collectItem({{RewardType::eCoin, gained->coin}});
		the<DungeonController>().collectItem({{RewardType::eExperience, gained->experience}});
	});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		// The flag has to be read before the callback is cleared, since it is derived from it. A
		// move cut short by a scene change reports no reward and doesn't call its callback.
		const bool wasActive = isFinishingMoveActive();
		onFinishingMoveDone = nullptr;
		if(wasActive)
			resumeBattle();
	});
}

// `onDone` must not be empty, because a move counts as active only while a callback is stored.
bool QTEController::checkQTEActive(const Monster &monster, std::function<void()> onDone)
{
	const QTERow *row = the<QTECfg>().getQTEByMonId(monster.mTpltID);
	if(!row || isFinishingMoveActive() || the<GameCfg>().sanity_mode())
		return false;
	// Other players keep fighting, so the game can't pause for a quick-time event.
	const bool hasOtherPlayers = the<Game>().isBattleControlledByRemote();
	if(hasOtherPlayers || !the<DungeonController>().isCurrentBarrierFirstFight())
		return false;

	startFinishingMove(monster, *row);
	onFinishingMoveDone = std::move(onDone);
	return true;
}

// Pauses the battle under a dark cover, which blocks all touches that the finishing move doesn't handle.
void QTEController::startFinishingMove(const Monster &boss, const QTERow &row)
{
	constexpr int MAX_DROPS = 175; // about the number in a perfect game
	for(auto &item : row.reward) {
		// Rounds up, so that MAX_DROPS drops yield at least the configured amount. For 1000 coins,
		// (1000 + 174) / 175 gives 6 per drop, and 175 drops give 1050.
		const int valuePerDrop = (item.num + MAX_DROPS - 1) / MAX_DROPS;
		if(item.type == RewardType::eCoin)
			dropValue.coin = valuePerDrop;
		else
			dropValue.experience = valuePerDrop;
	}

	the<GameSpeed>().pause();
	auto &stage = *the<Theatre>().stage();
	const PowerSlash::Victim monster{boss.mResId, stage.worldToLocal(boss.localToWorld({}))};
	const auto onEnded = [this, monsterId = row.mon_id](const SlashReward &gained) {
		onFinishingMoveEnded(monsterId, gained);
	};
	const auto slash = std::make_shared<PowerSlash>(monster, row.duration, dropValue, onEnded);
	game = slash;
	stage.add(slash, LayerOrder::eMiniGameLayer);

	constexpr int COVER_OPACITY = 191;
	constexpr double FADE_SECONDS = 0.5;
	const auto cover = std::make_shared<Fill>(the<Theatre>().visibleSize(), Color::BLACK, 0);
	the<ScreenLock>().lockScreen(cover);
	cover->run(fadeTo(FADE_SECONDS, COVER_OPACITY));

	const auto bossNode = std::const_pointer_cast<Node>(boss.shared_from_this());
	// The game gets the monster's picture and position above, so the real one is hidden to avoid
	// showing him twice.
	bossNode->setVisible(false);
	victim = bossNode;
}

void QTEController::onFinishingMoveEnded(int monsterId, const SlashReward &gained)
{
	// Emptying the member first makes a second call return early, and lets the callback start
	// another finishing move.
	const auto callback = std::exchange(onFinishingMoveDone, nullptr);
	if(!callback)
		return;
	resumeBattle();
	submit_power_slash_reward(monsterId, gained);
	callback();
}

void QTEController::submit_power_slash_reward(int monsterId, const SlashReward &gained)
{
	pendingClaims.addRequest(gained);
	the<GameSocket>().send(
		ReportQuickTimeRewards{monsterId, gained.coin, gained.experience, gained.coinDrops, gained.experienceDrops});
}

void QTEController::resumeBattle()
{
	the<GameSpeed>().resume();
	// Both pointers are weak, so a game or monster that is already gone is simply skipped.
	if(const auto slash = game.lock())
		slash->remove();
	the<ScreenLock>().unlockScreen();
	if(const auto bossNode = victim.lock())
		bossNode->setVisible(true);
}

void QTEController::startQuickClickSkillQTE(TapGame game)
{
	the<Theatre>().stage()->add(std::make_shared<QuickClick>(std::move(game)), LayerOrder::eMiniGameLayer);
}
