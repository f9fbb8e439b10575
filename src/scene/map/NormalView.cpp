#include "scene/map/NormalView.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/map/MapView.h"

namespace {
// Units by which the camera looks higher in fights against a world boss, to show more of the boss.
constexpr float BOSS_ABOVE = 150;
constexpr float FOREGROUND = 0.1f; // speed relative to the first background
}

Vec2 NormalView::cameraTarget() const
{
	const auto &view = the<MapView>();
	// No area is set while a story plays before the fight.
	const Rect area = the<Scene>().areas.current.value_or(Rect{});
	const bool story = the<StoryMgr>().isPlayingStory(), goesOn = the<BattleCourse>().getIsReadyToNextArea();
	const float right = view.isLoopMapPending() || goesOn || story ? mapSize().width : area.right();
	float left = story || the<BattleCourse>().isPassed() ? 0 : area.x;
	if(goesOn && !story)
		left = -view.camera.position().x / sceneScale(); // the camera never goes back
	Vec2 place = getCameraFocus();
	if(the<Game>().getSceneType() == SceneType::stWorldBoss)
		place.y += BOSS_ABOVE / sceneScale();
	const Vec2 to = getLayerPositionCenteredOn(place, left, right);
	return view.isLoopMapPending() ? Vec2{-area.x * sceneScale(), to.y} : to;
}

void NormalView::update(double dt)
{
	moveLayers(the<MapView>().camera.moveTowards(cameraTarget(), dt));
}

void NormalView::moveLayers(Vec2 at)
{
	gameLayer().setPosition(at);
	const float before = background(1).position().x;
	for(int i = 1; i <= BACKGROUNDS; i++)
		background(i).setPosition(backgroundX(i, at.x), 0);
	Node &foreground = layer(LayerOrder::eForegroundLayer);
	foreground.setPosition(foreground.position().x + (background(1).position().x - before) * FOREGROUND, 0);
}
