/*
 * Owns the view that moves the map, and replaces it when the map mode changes. Each update lets
 * the view move the layers, begins a pending loop once hero and camera have arrived, and then
 * derives the visible rectangle from the game layer. prepareLoopMap just notes the loop and sets
 * up the camera; startLoopMapIfReached makes the change to infinite mode later. Questions about
 * loops are answered by testing whether the current view is a LoopView.
 */
#include "scene/map/MapView.h"
#include "app/GameMgr.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"
#include "scene/map/BoatView.h"
#include "scene/map/LoopMapLayer.h"
#include "scene/map/LoopView.h"
#include "scene/map/MapLayer.h"
#include "scene/map/NormalView.h"
#include "scene/map/SplitView.h"
#include <utility>

namespace {
// In a loop, the hero always faces right, and runs even when he stands.
void setHeroRunsInPlace(bool on)
{
	the<Scene>().runsInPlace = on;
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	// An empty value lets the hero turn freely again.
	hero->setFixOrient(on ? std::optional(ObjOrientation::eRight) : std::nullopt);
	if(hero->scene() && hero->attr.hp > 0) // a dead hero may still be falling
		hero->interruptAndStand();
}

void resetLayers()
{
	using namespace LayerOrder;
	// The plus signs turn the enum values into int, the type of the sums. With mixed types, the
	// list wouldn't compile.
	for(int depth : {+eMapLayer, +eObjLayer, +eEffectLayer, +eForegroundLayer, eBackgroundLayer + 1,
					 eBackgroundLayer + 2, eBackgroundLayer + 3, eBackgroundLayer + 4, eBackgroundLayer + 5})
		if(Node *layer = the<Game>().layer(depth))
			layer->setPosition(0, 0);
}
}

MapView::MapView() : view(std::make_unique<NormalView>()) {}

// The checks come before the first change, so a refused call keeps the old view and triggers no
// event. Asking for the current mode does nothing, even with another loop or defender.
void MapView::changeMapMode(MapMode::Value newMode, MapModeOf what)
{
	cclog("changeMapMode to %d", newMode);
	if(newMode == mode)
		return;
	if(newMode == MapMode::eInfinite && what.loop <= 0)
		return ccerr("ERROR: tmxId is required when create infinite map");
	if(newMode == MapMode::eSeperate && !what.defender)
		return ccerr("ERROR: defender role is required when create seperate map");
	if(newMode == MapMode::eBoat && !the<MapLayer>().getTiledMap())
		return ccerr("ERROR: tmxId is required when create Boat map");

	// Assigning the new view directly would construct it before the old one is destroyed.
	view = nullptr; // removes the nodes of the old view first
	mode = newMode;
	the<Scene>().awakeEverywhere =
		newMode != MapMode::eNormal || sceneKind(the<Game>().getSceneType()).serverClearsAreas;
	switch(newMode) {
	case MapMode::eNormal:
		// Loop and boat views share this record by reference, so it survives a change between
		// them. It is reset here, when no view uses it and the layers return to 0.
		leaving = {};
		resetLayers();
		setHeroRunsInPlace(false);
		view = std::make_unique<NormalView>();
		break;
	case MapMode::eInfinite:
		view = std::make_unique<LoopView>(what.loop, leaving);
		setHeroRunsInPlace(true);
		break;
	case MapMode::eSeperate: view = std::make_unique<SplitView>(*what.defender); break;
	case MapMode::eBoat: view = std::make_unique<BoatView>(leaving); break;
	}
	// Comes last, so that listeners find the new view in place.
	the<Event>().Trigger(ON_MAP_MODE_CHANGE, newMode);
}

void MapView::addBoatProps()
{
	if(auto *boat = dynamic_cast<BoatView *>(view.get()))
		boat->addProps();
}

void MapView::update(double dt)
{
	const Monitored here("MapView::follow");
	// With a fixed camera or without a map, the view stands still and a pending loop doesn't
	// begin, but visibleRect is still updated.
	const bool isCameraFixed = mode == MapMode::eNormal && sceneKind(the<Game>().getSceneType()).heroWatches;
	if(the<MapLayer>().getTiledMap() && !isCameraFixed) {
		camera.setPosition(the<Game>().getGameLayer()->position());
		view->update(dt);
		startLoopMapIfReached();
	}
	updateVisibleRect();
}

void MapView::setGameLayerX(float x)
{
	// Has no effect in the other modes, whose views move the layers themselves.
	if(auto *normal = dynamic_cast<NormalView *>(view.get()))
		normal->moveLayers({x, 0});
}

void MapView::updateVisibleRect()
{
	const Node &layer = *the<Game>().getGameLayer();
	const float scale = layer.scaleX();
	const Size screen = the<Theatre>().visibleSize();
	auto &scene = the<Scene>();
	// A layer at x = -600 with a scale of 1.2 on a screen 960 wide gives a rectangle that begins
	// at 500 and is 800 wide.
	scene.visibleRect = {-layer.position().x / scale, -layer.position().y / scale, screen.width / scale,
						 screen.height / scale};

	// Has to be asked first: an ended LoopView stays until the mode changes, and would keep the
	// hold at afterLoop.
	if(the<BattleCourse>().getIsReadyToNextArea())
		scene.areas.hold = Areas::Hold::onTheWay;
	else if(isLoopMapEnd())
		scene.areas.hold = Areas::Hold::afterLoop;
	else
		scene.areas.hold = Areas::Hold::area;
}

// ---------------------------------------------------------------- loops

void MapView::prepareLoopMap(int loopId, bool jumpsToStart)
{
	pendingLoop = loopId;
	// The same speed that the ground will have in the loop, so the camera's linear motion matches
	// it.
	camera.linearSpeed = the<MapLayer>().loops.getTMXLoopSpeed(loopId);
	camera.motion = jumpsToStart ? Camera::Motion::eNone : Camera::Motion::eLinear;
}

void MapView::startLoopMapIfReached()
{
	MainRole *hero = the<Game>().getMainRole();
	if(!pendingLoop || !hero)
		return;

	const Rect &area = *the<Scene>().areas.current; // contains the pending loop
	// Without a start point on the map, the loop begins at the left edge of the area.
	const Vec2 start = the<MapLayer>().loops.getLoopStartPoint(pendingLoop).value_or(Vec2{area.x, 0});
	// The layer moves left as the camera moves right. An area at 2000 with a scale of 1.2 is
	// reached when the layer is at -2400, give or take 1.
	const float layerTargetX = -area.x * the<GameMgr>().getSceneScaleFactor();
	const bool isCameraThere = std::abs(the<Game>().getGameLayer()->position().x - layerTargetX) <= 1;
	if(hero->position().x < start.x || !isCameraThere)
		return;

	// Copied because pendingLoop is reset before the change, so that the loop begins once and not
	// again in the next frame.
	const int loopId = pendingLoop;
	pendingLoop = 0;
	camera.motion = Camera::Motion::eSlowDown;
	changeMapMode(MapMode::eInfinite, {.loop = loopId});
	the<Huds>().setInLoopMap(true);
	if(Mount *mount = hero->riding.mount())
		mount->setShaking(true);
	cclog("start loop tmx %d, subArea", loopId);
	hero->subArea = the<MapLayer>().loops.getLoopRoleArea(loopId);
	hero->brain->stop();
	FightingUI::setAutofightMarkVisible(false);
}

const LoopMapLayer *MapView::getLoopLayer() const
{
	const auto *loop = dynamic_cast<const LoopView *>(view.get());
	// Null outside of a loop, and also in a loop without a layer. The view owns the layer, so
	// don't keep the pointer across a change of mode.
	return loop ? loop->getLoopLayer() : nullptr;
}

bool MapView::isLoopMapEnd() const
{
	const auto *loop = dynamic_cast<const LoopView *>(view.get());
	// Stays true from the end of the loop until the mode changes.
	return loop && loop->hasEnded();
}

bool MapView::isInParkour() const
{
	// Already true before the loop begins, because isLoopMapEnd is false without a LoopView.
	return the<Game>().getSceneType() == SceneType::stParkour && !isLoopMapEnd();
}

bool MapView::isParkourRunning() const
{
	return isInParkour() && !the<BattleOutcome>().isFailed() && !the<BattleOutcome>().isPassed();
}

double MapView::getCurrentParkourSpeed() const
{
	// 0 stands for no loop layer. An ended loop still reports its speed, as its layer stays until
	// the view is replaced.
	return getLoopLayer() ? getLoopLayer()->getCurrentSpeed() : 0;
}

bool MapView::isFiniteLoopMap() const
{
	return getLoopLayer() && getLoopLayer()->isFiniteLooMap();
}

int MapView::getLoopMapPercent() const
{
	// Ask isFiniteLoopMap first: in an endless loop the value passes 100. With laps = 3, a width
	// of 2000 and a distance of 9000, it is 150.
	return getLoopLayer() ? getLoopLayer()->getCurrentPercent() : 0;
}
