/*
 * Puts short-lived signs into a battle: the arrow goes into the fighting HUD, the full-screen
 * effects into the game scene. The arrow and the boss announcement have tags of their own, by
 * which later calls find and remove them, so no pointers are kept here. The start sign and the
 * announcements share showFullScreenUIEffect, and the start sign moves an announcement behind
 * itself by chaining callbacks.
 */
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
constexpr int GOGO_TAG = 1000000, BOSS_TAG = 1000001;

void announceBoss(int effectId)
{
	showFullScreenUIEffect(effectId, {}, BOSS_TAG);
}

// Removes the announcement of a boss who is there from the start, since the sign "ready, fight" would cover it.
// Returns the announcement's effect id, so that it can be repeated after the sign. Empty if there was none.
std::optional<int> removeBossAnnouncement()
{
	const auto scene = the<GameMgr>().getGameScene();
	auto *announcement = scene ? dynamic_cast<SceneEffect *>(scene->findChild(BOSS_TAG)) : nullptr;
	if(!announcement)
		return {};
	// The id is read before the removal, which may destroy the effect.
	const int effectId = announcement->mResId;
	announcement->remove();
	return effectId;
}
}

void showGoGo()
{
	constexpr int GOGO_EFFECT = 104;
	constexpr float DISTANCE_FROM_RIGHT = 200;
	// An arrow that is still shown is removed first, so that repeated calls don't pile up arrows
	// under the same tag.
	hideGoGo();
	Hud *hud = the<Huds>().at(HudKind::fighting);
	if(!hud)
		return;
	const Size screen = the<Theatre>().visibleSize();
	const auto arrow = GogoEffect::create(GOGO_EFFECT);
	const float scale = the<GameMgr>().getScaleFactor();
	arrow->setPosition(screen.width - DISTANCE_FROM_RIGHT * scale, screen.height / 2);
	arrow->setScale(scale);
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
	const auto bossEffectId = removeBossAnnouncement();
	if(bossEffectId) {
		auto repeatAnnouncement = the<SceneEntry>().whileInScene([id = *bossEffectId] { announceBoss(id); });
		// The new callback takes over the caller's and runs it before the announcement. The
		// caller's may be empty, and calling an empty std::function throws.
		onEnded = [onEnded = std::move(onEnded), repeatAnnouncement = std::move(repeatAnnouncement)] {
			if(onEnded)
				onEnded();
			repeatAnnouncement();
		};
	}
	showFullScreenUIEffect(ReadyFightEffectId, std::move(onEnded));
}

void showFullScreenUIEffect(int effectId, std::function<void()> onEnded, int tag)
{
	const auto scene = the<GameMgr>().getGameScene();
	if(!scene) {
		ccerr("showFullScreenUIEffect fail");
		if(onEnded)
			onEnded();
		return;
	}

	const Size screen = the<Theatre>().visibleSize();
	const auto effect = SceneEffect::create(effectId, {.onEnded = std::move(onEnded)});
	const Rect box = effect->getBoundingBox();
	// Width and height are scaled separately to fill the screen: a box of 1000 x 500 on a screen
	// of 1500 x 1000 gets the factors 1.5 and 2. An empty box would cause a division by zero, so
	// its scale stays.
	if(box.width > 0 && box.height > 0)
		effect->setScale(screen.width / box.width, screen.height / box.height);
	effect->setPosition(screen.width / 2, screen.height / 2);
	scene->add(effect, LayerOrder::eUIEffect, tag);
}

void showBossAlert(const std::string &effect, const std::string &music, const std::string &sound)
{
	// atoi returns 0 for an empty or non-numeric text, which therefore means no announcement.
	if(const int id = std::atoi(effect.c_str()))
		announceBoss(id);
	if(!music.empty())
		the<SoundManager>().playMusic("sound/scene/" + music + ".mp3");
	if(!sound.empty())
		the<SoundManager>().playEffect("sound/scene/" + sound + ".wav");
}
