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
#include "scene/SceneEvents.h"
#include "scene/actors/Monster.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include <cmath>
#include <utility>

void QTEController::start()
{
	the<GameSocket>().on<SCMD12516>([this](const SCMD12516 &reply) {
		const auto gained = pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply) || !gained)
			return;
		the<DungeonController>().collectItem({{RewardType::eCoin, gained->coin}});
		the<DungeonController>().collectItem({{RewardType::eExperience, gained->experience}});
	});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		if(std::exchange(onFinishingMoveDone, nullptr))
			resumeBattle();
	});
}

bool QTEController::checkQTEActive(const Monster &monster, std::function<void()> onDone)
{
	const QTERow *row = the<QTECfg>().getQTEByMonId(monster.mTpltID);
	// Other players keep fighting, so the game can't pause for a quick-time event.
	const bool others = the<Game>().isBattleControlledByRemote();
	if(the<GameCfg>().sanity_mode() || onFinishingMoveDone || !row || others ||
	   !the<DungeonController>().isCurrentBarrierFirstFight())
		return false;
	startFinishingMove(monster, *row);
	onFinishingMoveDone = std::move(onDone);
	return true;
}

// Pauses the battle under a dark cover, which blocks all touches that the finishing move doesn't handle.
void QTEController::startFinishingMove(const Monster &boss, const QTERow &row)
{
	constexpr int DARK = 191, MOST_DROPS = 175; // MOST_DROPS: about the number in a perfect game
	constexpr double DARKENS = 0.5;
	for(auto &it : row.reward)
		(it.type == RewardType::eCoin ? dropValue.coin : dropValue.experience) = (it.num + MOST_DROPS - 1) / MOST_DROPS;
	the<Game>().pause();
	auto &stage = *the<Theatre>().stage();
	const PowerSlash::Victim who{boss.mResId, stage.worldToLocal(boss.localToWorld({}))};
	const auto slash = std::make_shared<PowerSlash>(
		who, row.duration, dropValue,
		[this, monster = row.mon_id](const SlashReward &gained) { onFinishingMoveEnded(monster, gained); });
	game = slash;
	stage.add(slash, LayerOrder::eMiniGameLayer);
	const auto cover = std::make_shared<Fill>(the<Theatre>().visibleSize(), Color::BLACK, 0);
	the<ScreenLock>().lockScreen(cover);
	cover->run(fadeTo(DARKENS, DARK));
	const auto body = std::const_pointer_cast<Node>(boss.shared_from_this());
	body->setVisible(false);
	victim = body;
}

void QTEController::onFinishingMoveEnded(int monsterId, const SlashReward &gained)
{
	const auto done = std::exchange(onFinishingMoveDone, nullptr);
	if(!done)
		return;
	resumeBattle();
	submit_power_slash_reward(monsterId, gained);
	done();
}

void QTEController::submit_power_slash_reward(int monsterId, const SlashReward &gained)
{
	pendingClaims.addRequest(gained);
	the<GameSocket>().send(
		CCMD12516{monsterId, gained.coin, gained.experience, gained.coinDrops, gained.experienceDrops});
}

void QTEController::resumeBattle()
{
	the<Game>().resume();
	if(const auto layer = game.lock())
		layer->remove();
	the<ScreenLock>().unlockScreen();
	if(const auto body = victim.lock())
		body->setVisible(true);
}

void QTEController::startQuickClickSkillQTE(TapGame game)
{
	the<Theatre>().stage()->add(std::make_shared<QuickClick>(std::move(game)), LayerOrder::eMiniGameLayer);
}
