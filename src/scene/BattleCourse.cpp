/*
 * Moves a battle from stage to stage: an area is cleared, its story plays, the hero walks on, and
 * after the last area he leaves the map. readyToNextArea() only marks the area as cleared.
 * updateAreaChange() checks the stage each frame, starts the story and later notices that the hero
 * has passed `nextAreaX`; the end of the story leads to prepareNextArea() in between. If the
 * battle isn't decided here, the server is also asked for the next area or map.
 */
#include "scene/BattleCourse.h"
#include "battle/BattleAuthority.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "features/dungeon/DungeonController.h"
#include "features/story/StoryMgr.h"
#include "hud/BattleCues.h"
#include "scene/AreaFight.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/TutorialBattle.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"

BattleCourse::BattleCourse() = default;
BattleCourse::~BattleCourse() = default;

void BattleCourse::start()
{
	// An active subscription is kept, or onSceneEntered() would run twice for each scene.
	if(!enterSceneSubscription.isActive())
		enterSceneSubscription = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { onSceneEntered(); });
}

void BattleCourse::onSceneEntered()
{
	// This comes before the return for towns, so that a hero who arrives in town doesn't remain in
	// `leaveMap`.
	if(stage == Stage::leaveMap)
		setStage(Stage::stayInArea);
	if(the<Game>().isTown())
		return;
	if(the<Game>().isBattleControlledByRemote() || the<Game>().getSceneType() == SceneType::stPVP)
		the<SceneController>().sendEnterSceneDone();

	// Makes up for a clear that the server sent during loading. The flag is reset, so that it
	// counts for one entry only.
	const bool isAreaCleared = isClearedBeforeEntry;
	isClearedBeforeEntry = false;
	if(isAreaCleared)
		readyToNextArea();
}

void BattleCourse::onSceneLeft()
{
	// endFight() sets the stage anew, so a departure that is under way has to be passed on.
	// isPendingNextDungeon() then stays true until the next scene is entered.
	const bool isGoingToNextMap = stage == Stage::leaveMap;
	endFight(isGoingToNextMap ? Stage::leaveMap : Stage::stayInArea);
}

void BattleCourse::endFight(Stage nextStage)
{
	the<AreaFight>().stopTimers();
	isClearedBeforeEntry = false;
	resetProgress(nextStage);
}

void BattleCourse::resetProgress(Stage firstStage)
{
	hideGoGo();
	setStage(firstStage);
	areasCleared = 0;
	emptyAreaEndX.reset();
}

void BattleCourse::resetForBattle()
{
	// `isClearedBeforeEntry` isn't reset here, so a clear that the server has already sent still
	// counts on entry.
	resetProgress(Stage::stayInArea);
	the<AreaFight>().resetForBattle();
	the<BattleOutcome>().resetForBattle();
}

void BattleCourse::startFight(int loopId)
{
	if(MapLayer::isLoop(loopId))
		return the<MapView>().prepareLoopMap(loopId, true);
	// This must come before skipAreaWithoutMonsters(), which reads the `emptyAreaEndX` that is set
	// here.
	onAreaEntered();
	the<MapLayer>().readyAll();
	skipAreaWithoutMonsters();
}

// ---------------------------------------------------------------- a new area

void BattleCourse::onAreaEntered()
{
	the<DungeonController>().save_dungeon_check_point();
	const auto &area = the<Scene>().areas.current;
	const MainRole *hero = the<Game>().getMainRole();
	if(!area || !hero)
		return;
	hero->followers->updateFollowersActArea(*area);
	updateEmptyAreaEnd();
}

// Ends an area without monsters. Otherwise the barrier (campaign level) would never end. An area can be empty because
// its monsters are missing in the tables.
void BattleCourse::skipAreaWithoutMonsters()
{
	// An area with `emptyAreaEndX` is left out, because it ends when the hero has crossed it.
	if(the<Game>().getSceneType() != SceneType::stCopy || emptyAreaEndX || the<Scene>().areaMonsterNum() > 0)
		return;
	ccwarn("skipping area %d of scene %d, which has no monsters", the<MapLayer>().getCurAreaIndex(),
		   the<Game>().getSceneID());
	// Ends the area in the same way as a last kill. It only works in `stayInArea`, so inNextArea()
	// sets that stage beforehand.
	the<AreaFight>().killMonster();
}

void BattleCourse::updateEmptyAreaEnd()
{
	const auto &area = the<Scene>().areas.current;
	const std::optional<float> distance = the<MapLayer>().check_empty_area();
	emptyAreaEndX.reset();
	// The distance counts from the area's x: an area at 1000 with a distance of 300 ends at 1300.
	if(area && distance)
		emptyAreaEndX = area->x + *distance;
}

void BattleCourse::checkEmptyAreaCrossed()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!emptyAreaEndX || !hero || hero->position().x < *emptyAreaEndX)
		return;

	// Reset first, or the area would end again in the next frame.
	emptyAreaEndX.reset();
	the<TutorialBattle>().onEmptyAreaCrossed();
	readyToNextArea();
}

// ---------------------------------------------------------------- the way to the next area

// MapView updates `hold` each frame, before the objects act. It is also changed here for objects that act later in the
// same frame.
void BattleCourse::setStage(Stage newStage)
{
	using enum Areas::Hold;
	// Stored first, because getIsReadyToNextArea() reads it below. `stayInArea` and `leaveMap`
	// give the hold `area`, the other stages `onTheWay`, but `afterLoop` is left as it is.
	stage = newStage;
	auto &hold = the<Scene>().areas.hold;
	if(hold != afterLoop)
		hold = getIsReadyToNextArea() ? onTheWay : area;
}

bool BattleCourse::getIsReadyToNextArea() const
{
	return stage == Stage::areaCleared || stage == Stage::areaStory || stage == Stage::walk;
}

std::optional<float> BattleCourse::getPendingNextAreaX() const
{
	return stage == Stage::walk ? std::optional(nextAreaX) : std::nullopt;
}

void BattleCourse::readyToNextArea()
{
	// Further calls have no effect, so an area that is reported as cleared twice plays its story
	// and counts only once.
	if(stage == Stage::stayInArea)
		setStage(Stage::areaCleared);
}

void BattleCourse::onAreaClearedByServer()
{
	if(!the<SceneEntry>().isEnterSceneCompleted())
		isClearedBeforeEntry = true;
	else if(stage == Stage::leaveMap)
		nextDungeon(); // the server hasn't answered the request for the next map, so ask again
	else
		readyToNextArea();
}

void BattleCourse::updateAreaChange()
{
	const Monitored here("BattleCourse::advance");
	if(the<BattleOutcome>().isFailed())
		return;
	if(stage == Stage::areaCleared && !the<StoryMgr>().isPlayingStory())
		nextArea();

	const MainRole *hero = the<Game>().getMainRole();
	// The hero has to be beyond the border: if it is at 2000, an x of 2000 isn't enough.
	if(stage == Stage::walk && hero && hero->position().x > nextAreaX)
		inNextArea();
}

void BattleCourse::nextArea()
{
	// Without this change of stage, updateAreaChange() would start the story again in the next
	// frame.
	setStage(Stage::areaStory);
	the<DungeonController>().storeEvaluationPerArea();
	// Raised before the story is chosen, so the first cleared area of a map has number 1.
	areasCleared++;
	the<StoryMgr>().playStory(the<Game>().getSceneID(), {StoryMoment::areaCleared, areasCleared},
							  the<SceneEntry>().whileInScene([this] { prepareNextArea(); }));
}

void BattleCourse::prepareNextArea()
{
	// nextDungeon() hides this again through endFight(), so it only stays if the hero has to walk
	// on or use a portal.
	showGoGo();
	if(const auto nextBounds = the<MapLayer>().getNextArea()) {
		cclog("go to next area, pendingNextAreaX %d", nextBounds->x);
		nextAreaX = nextBounds->x;
		setStage(Stage::walk);
		return;
	}

	cclog("instance complete");
	if(the<MapLayer>().createDungeonPortal())
		setStage(Stage::stayInArea); // the hero can now walk through the portal to the next map
	else
		nextDungeon();
}

void BattleCourse::inNextArea()
{
	// The client doesn't wait for an answer, but enters the area at once.
	if(!the<Scene>().authority->isBattleDecidedHere())
		the<SceneController>().sendRequestNextArea();
	the<SceneFeatures>().getCurrentFeature().onNextAreaEntered();
	setStage(Stage::stayInArea);
	hideGoGo();

	const int loopId = the<MapLayer>().goNextArea();
	cclog("in next area, goNextRes %d, curSceneType = %d", loopId, the<Game>().getSceneType());
	if(loopId == MapLayer::NO_NEXT_AREA)
		return the<DungeonController>().enterNextDungeon();
	if(MapLayer::isLoop(loopId))
		return the<MapView>().prepareLoopMap(loopId);

	the<TutorialBattle>().onNextAreaEntered();
	onAreaEntered();
	skipAreaWithoutMonsters();
}

void BattleCourse::nextDungeon()
{
	if(the<BattleOutcome>().isFailed()) // a portal or a story may call this when the hero is already on his way home
		return;
	cclog("Game.nextDungeon() >>");
	// The stage is `leaveMap` before the request goes out. If the server then reports a clear
	// again, onAreaClearedByServer() repeats the request.
	endFight(Stage::leaveMap);

	if(the<Scene>().authority->isBattleDecidedHere())
		the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	else
		the<SceneController>().sendRequestNextDungeon();
}
