/*
 * Pausing sets a flag on the scene, stops the game clock and the figures' animations, and moves
 * the layers out of the game layer; resuming puts the layers back first and then undoes the rest.
 * Both return early if the scene is already in the wanted state, so pauses don't nest.
 */
#include "scene/GameSpeed.h"
#include "battle/fighter/Obj.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "scene/Game.h"
#include "scene/Scene.h"

void GameSpeed::pause()
{
	auto &scene = the<Scene>();
	if(scene.paused)
		return;
	if(!scene.areas.current)
		return ccwarn("can not get scene %d", the<Game>().getSceneID());

	scene.paused = true;
	the<GameClock>().appTimerPause();
	for(Obj *obj : scene.getObjs())
		obj->pauseAnimation();
	if(Node *gameLayer = the<Game>().getGameLayer())
		pausedLayers.takeLayersFrom(*gameLayer);
}

void GameSpeed::resume()
{
	auto &scene = the<Scene>();
	if(!scene.paused)
		return;

	if(Node *gameLayer = the<Game>().getGameLayer())
		pausedLayers.returnLayersTo(*gameLayer);
	scene.paused = false;
	the<GameClock>().appTimerResume();
	for(Obj *obj : scene.getObjs())
		obj->resumeAnimation();
}

bool GameSpeed::getPauseState() const
{
	return the<Scene>().paused;
}

void GameSpeed::slowDown(double seconds, double scale)
{
	slowMotion = the<Theatre>().scaleTime(scale);
	// The timer runs on scaled time: with the defaults, 3 * 0.15 = 0.45 scaled seconds last 3 real
	// seconds.
	slowMotionEnd = the<Timers>().every(seconds * scale, [this](double) { slowDownEnd(); });
}

void GameSpeed::slowDownEnd()
{
	slowMotionEnd.stop();
	slowMotion = nullptr;
}
