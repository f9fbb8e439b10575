#include "scene/Game.h"
#include "app/GameMgr.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/show/EffectMgr.h"
#include "engine/Theatre.h"
#include "hud/Huds.h"
#include "scene/Scene.h"

namespace {
constexpr double SORT_EVERY = 0.2; // seconds
constexpr int BACKGROUNDS = 5;
}

Game::Game() = default;
Game::~Game() = default;

void Game::start(Stage &stage)
{
	using namespace LayerOrder;
	resume();
	if(gameLayer)
		return;
	gameLayer = &stage.make<Node>();
	gameLayer->setDepth(eGameLayer);
	gameLayer->setScale(the<GameMgr>().getSceneScaleFactor());
	std::vector<int> depths{eObjLayer, eMapLayer, eForegroundLayer, eEffectLayer, eMiddlegroundLayer};
	for(int i = 1; i <= BACKGROUNDS; i++)
		depths.push_back(eBackgroundLayer + i);
	for(int depth : depths)
		gameLayer->add(std::make_shared<Node>(), depth, depth);
	show = std::make_unique<BattleShow>(*layer(eObjLayer), *layer(eEffectLayer));
	the<Scene>().show = show.get();
	hudsHear = the<Scene>().events.connect([](const BattleEvent &event) { the<Huds>().lisUI(event); });
	gameLayer->everyFrame([this](double dt) { update(dt); });
}

void Game::update(double dt)
{
	auto &scene = the<Scene>();
	scene.sweep();
	if(scene.paused)
		return;
	// Here the battle moves on to the next area.
	if(!scene.areas.current)
		return;
	// Here the camera follows, and a stretch of running begins.
	scene.sight = sight();
	scene.step(dt);
	if(const double now = the<GameClock>().timeSinceAppStart(); now - sortedAt > SORT_EVERY) {
		show->sort(scene);
		sortedAt = now;
	}
	the<Huds>().updateView(dt);
	// Here heroes take on other bodies.
	the<EffectMgr>().update(*layer(LayerOrder::eEffectLayer));
	// Here an area without a fight ends.
}

Rect Game::sight() const
{
	const float scale = gameLayer->scaleX();
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 camera = gameLayer->position();
	return {-camera.x / scale, -camera.y / scale, screen.width / scale, screen.height / scale};
}

bool Game::isBattleControlledByRemote() const
{
	return !the<Scene>().authority->decides();
}

void Game::pause()
{
	the<Scene>().paused = true;
	the<GameClock>().appTimerPause();
	for(Obj *obj : the<Scene>().getObjs())
		obj->pauseAnimation();
}

void Game::resume()
{
	the<Scene>().paused = false;
	the<GameClock>().appTimerResume();
	for(Obj *obj : the<Scene>().getObjs())
		obj->resumeAnimation();
}

bool Game::getPauseState() const
{
	return the<Scene>().paused;
}
