#include "scene/map/NormalView.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/map/MapView.h"

namespace {
// Units by which the camera looks higher in fights against a world boss, to show more of the boss.
constexpr float WORLD_BOSS_CAMERA_HEIGHT = 150;
constexpr float FOREGROUND_SPEED = 0.1f; // relative to the first background
}

Vec2 NormalView::cameraTarget() const
{
	const auto &view = the<MapView>();
	// No area is set while a story plays before the fight.
	const Rect area = the<Scene>().areas.current.value_or(Rect{});
	const bool isStory = the<StoryMgr>().isPlayingStory();
	const bool isAreaCleared = the<BattleCourse>().getIsReadyToNextArea();

	const bool mayLeaveArea = view.isLoopMapPending() || isAreaCleared || isStory;
	const float right = mayLeaveArea ? mapSize().width : area.right();
	float left = area.x;
	if(isStory || the<BattleOutcome>().isPassed())
		left = 0;
	if(isAreaCleared && !isStory)
		left = -view.camera.position().x / sceneScale(); // the camera never goes back

	Vec2 focus = getCameraFocus();
	if(the<Game>().getSceneType() == SceneType::stWorldBoss)
		focus.y += WORLD_BOSS_CAMERA_HEIGHT / sceneScale();
	Vec2 target = getLayerPositionCenteredOn(focus, left, right);
	if(view.isLoopMapPending())
		target.x = -area.x * sceneScale();
	return target;
}

void NormalView::update(double dt)
{
	moveLayers(the<MapView>().camera.moveTowards(cameraTarget(), dt));
}

void NormalView::moveLayers(Vec2 at)
{
	gameLayer().setPosition(at);
	const float oldX = background(1).position().x;
	for(int i = 1; i <= BACKGROUNDS; i++)
		background(i).setPosition(backgroundX(i, at.x), 0);

	const float backgroundStep = background(1).position().x - oldX;
	Node &foreground = layer(LayerOrder::eForegroundLayer);
	foreground.setPosition(foreground.position().x + backgroundStep * FOREGROUND_SPEED, 0);
}
