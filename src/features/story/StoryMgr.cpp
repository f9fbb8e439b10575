/*
 * Interrupts the battle for a story and resumes it afterwards. playStory() pauses the timers,
 * looks up the row for the moment, prepares the scene in beginStoryMode() and gives the Story a
 * callback. That callback runs endStoryMode() first, then the caller's `onDone`, and only then
 * drops the story. Between fights the actors stay where they are, while before and after a fight
 * the scene is emptied. `wasAutoFighting` carries the hero's state from the beginning to the end.
 */
#include "features/story/StoryMgr.h"
#include "config/tables/SceneCfg.h"
#include "core/Format.h"
#include "core/FunctionMonitor.h"
#include "features/dungeon/DungeonController.h"
#include "features/role/RoleController.h"
#include "features/story/Story.h"
#include "features/story/StoryPart.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"

namespace {
bool isBetweenFights(StoryMoment moment)
{
	return moment.kind == StoryMoment::areaCleared || moment.kind == StoryMoment::waveCleared;
}

// Scenes in which no battle has to be resumed after a story.
bool hasNoBattle(int sceneType)
{
	using namespace SceneType;
	return sceneType == stTown || sceneType == stArena || sceneType == stRing || sceneType == stParkour;
}

void startBrain(Obj &obj)
{
	if(obj.brain)
		obj.brain->start();
}

// Removes the hero and the actors who came only for the story, and starts the actors who fight from now on.
void removeStoryActors()
{
	auto &scene = the<Scene>();
	for(Obj *obj : scene.getObjs()) {
		const auto &part = obj->attachedData<StoryPart>();
		const bool isMonsterOrNpc = obj->getType() == ObjType::eMonster || obj->getType() == ObjType::eNPC;
		const bool stays = isMonsterOrNpc || part.keepAfterStory;
		// Tested first, so the hero leaves the scene whatever his StoryPart says. Unlike the
		// story's other actors, he isn't removed with removeSelf().
		if(obj->getType() == ObjType::eMainRole)
			scene.objLeaveScene(*obj);
		else if(!stays) {
			obj->stand();
			obj->removeSelf();
		} else if(part.startAIAfterStory)
			startBrain(*obj);
	}
}

// Fighters who joined the battle during the story have no area yet. They get the one in which the battle continues.
void assignAreas(StoryMoment moment)
{
	const auto &scene = the<Scene>();
	const auto area = moment.kind == StoryMoment::areaCleared ? the<MapLayer>().getNextArea() : scene.areas.current;
	for(Obj *obj : scene.getObjs()) {
		const bool isFighter = obj->getType() == ObjType::eMonster || obj->getType() == ObjType::eAssistNPC;
		if(isFighter && !obj->actArea)
			obj->actArea = area;
	}
}
}

int StoryMoment::getStoryStage() const
{
	switch(kind) {
	case beforeFight: return StoryStage::eBeforeFight;
	case afterFight: return StoryStage::eAfterFight;
	case areaCleared: return StoryStage::eAreaStoryBegin + area - 1;
	// Area 2, wave 3 gives eMonWaveStoryBegin + 203. Wave numbers have to stay below 100, or they
	// run into those of the next area.
	case waveCleared: return StoryStage::eMonWaveStoryBegin + 100 * area + wave;
	}
	return 0;
}

Vec2 StoryMgr::getCameraPosition() const
{
	return story ? story->getCameraPosition() : Vec2{};
}

void StoryMgr::playStory(int64_t scene, StoryMoment moment, std::function<void()> onDone)
{
	const Monitored here("StoryMgr::playStory");
	const int sceneId = sceneRowId(scene);
	the<HudTimers>().pauseAllTimers();
	const auto endStory = [=, this] {
		// This copy keeps the Story alive while its own callback runs, even if `onDone` replaces
		// `story` by calling playStory() again. It also shows whether that happened: a new story
		// must not be cleared below.
		const auto endedStory = story;
		// Needs `story` to be still set, because it reads whether the hero took part.
		endStoryMode(sceneId, moment);
		onDone();
		const bool hasNextStory = story != endedStory; // started by `onDone`
		if(hasNextStory)
			return;
		story = nullptr;
		the<Scene>().playsStory = false;
	};

	const int stage = moment.getStoryStage();
	const StoryRow *row = the<StoryCfg>().getStoryByScene(sceneId, stage);
	if(!row)
		return endStory();

	auto &dungeons = the<DungeonController>();
	if(CHECK_POINT_ENABLED && dungeons.getCurBarrier() && dungeons.isCurrentBarrierFirstFight()) {
		const std::string checkPoint = fillPlaceholders("cp_story_%d_stage_%d", {sceneId, stage});
		the<RoleController>().save_check_point(dungeons.getCurBarrier(), checkPoint);
	}

	beginStoryMode(moment);
	// Set before the story starts to play, because the end callback reads `story`.
	story = std::make_shared<Story>(row->steps, endStory);
	the<Scene>().playsStory = true;
	// Between fights the hero is already in the scene. In other stories he takes part only from
	// addMainRole or mainRoleWalkTo on.
	story->isHeroActing = isBetweenFights(moment);
	if(isBetweenFights(moment))
		story->playWhenHeroIsIdle();
	else
		story->play();
}

void StoryMgr::leaveScene()
{
	// `enterPosition` is kept, so it still holds for the next scene entry.
	story = nullptr;
	wasAutoFighting = false;
	the<Scene>().playsStory = false;
}

// Stops the hero, hides the HUD and, except between fights, clears the scene for the story.
void StoryMgr::beginStoryMode(StoryMoment moment)
{
	if(MainRole *hero = the<Game>().getMainRole()) {
		hero->mIgnoreJs = true;
		hero->clearAtkInput();
		// Has to be read before the brain is stopped.
		wasAutoFighting = hero->brain && hero->brain->isActive();
		if(hero->brain)
			hero->brain->stop();
		hero->sayNode().hide();
		hero->sayNode().removeAllExtraChildren();
		hero->followers->stopAI();
		if(isBetweenFights(moment))
			hero->stand();
	}

	// The rest would take all actors out of the scene, but between fights they stay for the
	// battle.
	if(isBetweenFights(moment))
		return the<Huds>().setFightingUIVisible(false);

	auto &scene = the<Scene>();
	if(moment.kind == StoryMoment::beforeFight)
		scene.areas.current = the<MapLayer>().getArea({200, 200});
	the<Huds>().nullMode();
	for(Obj *obj : scene.getObjs())
		scene.objLeaveScene(*obj);
}

void StoryMgr::endStoryMode(int sceneId, StoryMoment moment)
{
	MainRole *hero = the<Game>().getMainRole();
	if(hero)
		hero->mIgnoreJs = false;
	// Copied and cleared before the early return below, so that the value can't reach a later
	// story.
	const bool continuesAutoFight = wasAutoFighting;
	wasAutoFighting = false;
	if(hero && story && story->isHeroActing)
		enterPosition = hero->position();

	const SceneRow *row = the<SceneCfg>().get(sceneId);
	const int sceneType = row ? row->sceneType : 0;
	if(hasNoBattle(sceneType))
		return;

	// After the last fight, neither the hero nor his followers start to fight again.
	if(hero && moment.kind != StoryMoment::afterFight) {
		if(continuesAutoFight)
			startBrain(*hero);
		for(auto &follower : hero->followers->getFollowers())
			startBrain(*follower);
	}
	the<HudTimers>().startAllTimers();

	if(moment.kind == StoryMoment::beforeFight && !sceneKind(sceneType).serverDecides)
		removeStoryActors();
	else if(isBetweenFights(moment)) {
		assignAreas(moment);
		the<Huds>().setFightingUIVisible(true);
	}
}
