#include "hud/BattleCues.h"
#include "app/GameMgr.h"
#include "battle/show/GogoEffect.h"
#include "battle/show/SceneEffect.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Theatre.h"
#include "hud/Huds.h"
#include "scene/SceneEntry.h"

namespace {
constexpr int GOGO_EFFECT = 104, GOGO_TAG = 1000000, BOSS_TAG = 1000001;
constexpr float GOGO_FROM_RIGHT = 200;

void announceBoss(int effect)
{
	showFullScreenUIEffect(effect, {}, BOSS_TAG);
}

// Removes the announcement of a boss who is there from the start, since the sign "ready, fight" would cover it.
// Returns the announcement's effect id, so that it can be repeated after the sign, or 0 if there was none.
int takeBossAway()
{
	const auto scene = the<GameMgr>().getGameScene();
	auto *card = scene ? dynamic_cast<SceneEffect *>(scene->findChild(BOSS_TAG)) : nullptr;
	if(!card)
		return 0;
	const int effect = card->mResId;
	card->remove();
	return effect;
}
}

void showGoGo()
{
	hideGoGo();
	Hud *hud = the<Huds>().at(HudKind::fighting);
	if(!hud)
		return;
	const Size screen = the<Theatre>().visibleSize();
	const auto arrow = GogoEffect::create(GOGO_EFFECT);
	arrow->setPosition(screen.width - GOGO_FROM_RIGHT, screen.height / 2);
	hud->add(arrow, 0, GOGO_TAG);
}

void hideGoGo()
{
	Hud *hud = the<Huds>().at(HudKind::fighting);
	if(Node *arrow = hud ? hud->findChild(GOGO_TAG) : nullptr)
		arrow->remove();
}

void showReadyFight(std::function<void()> onEnded)
{
	the<SoundManager>().playEffect("sound/ui/battle_start.wav");
	if(const int boss = takeBossAway())
		onEnded = [onEnded = std::move(onEnded),
				   then = the<SceneEntry>().whileInScene([boss] { announceBoss(boss); })] {
			if(onEnded)
				onEnded();
			then();
		};
	showFullScreenUIEffect(ReadyFightEffectId, std::move(onEnded));
}

void showFullScreenUIEffect(int effectId, std::function<void()> onEnded, int tag)
{
	const auto scene = the<GameMgr>().getGameScene();
	if(!scene) {
		ccerr("showFullScreenUIEffect fail");
		return onEnded ? onEnded() : void();
	}
	const Size screen = the<Theatre>().visibleSize();
	const auto effect = SceneEffect::create(effectId, {.onEnded = std::move(onEnded)});
	const Rect box = effect->getBoundingBox();
	if(box.width > 0 && box.height > 0)
		effect->setScale(screen.width / box.width, screen.height / box.height);
	effect->setPosition(screen.width / 2, screen.height / 2);
	scene->add(effect, LayerOrder::eUIEffect, tag);
}

void showBossAlert(const std::string &effect, const std::string &music, const std::string &sound)
{
	if(const int id = std::atoi(effect.c_str()))
		announceBoss(id);
	if(!music.empty())
		the<SoundManager>().playMusic("sound/scene/" + music + ".mp3");
	if(!sound.empty())
		the<SoundManager>().playEffect("sound/scene/" + sound + ".wav");
}
