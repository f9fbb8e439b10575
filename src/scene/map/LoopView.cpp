#include "scene/map/LoopView.h"
#include "battle/fighter/Act.h"
#include "hud/Huds.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/map/LoopMapLayer.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr double DISMOUNT_HEIGHT = 300; // of the jump with which the hero leaves his mount
constexpr double LEAVING_MOUNT_SPEED = 600; // in units a second

void startArea()
{
	the<Huds>().setInLoopMap(false);
	if(const MainRole *hero = the<Game>().getMainRole())
		hero->followers->updateFollowersActArea(*the<Scene>().areas.current);
	the<MapLayer>().startNormalArea();
	the<BattleCourse>().updateEmptyAreaEnd();
}
}

LoopView::LoopView(int loop, LeavingLayers &leaving)
	: leaving(leaving), loopMap(the<MapLayer>().loops.getLoopMapLayer(loop)),
	  speed(the<MapLayer>().loops.getTMXLoopSpeed(loop))
{
	if(!loopMap)
		return;
	gameLayer().add(loopMap, LayerOrder::eMapLayer, Game::MODE_LAYER);
	loopMap->initPosition();
	for(auto &foreground : loopMap->getFgLayers())
		gameLayer().add(foreground, LayerOrder::eForegroundLayer);
}

LoopView::~LoopView()
{
	if(!loopMap)
		return;
	loopMap->remove();
	for(auto &foreground : loopMap->getFgLayers())
		foreground->remove();
}

void LoopView::update(double dt)
{
	if(over || the<BattleOutcome>().isFailed())
		return; // the ground no longer moves

	const float step = dt * speed;
	Node &ground = layer(LayerOrder::eMapLayer);
	Node &foreground = layer(LayerOrder::eForegroundLayer);
	if(!leaving.hasLeft(LeavingLayers::GROUND))
		foreground.setPosition(foreground.position().x - step, 0);
	leaving.moveLeft(LeavingLayers::GROUND, ground, step, mapSize().width);
	for(int i = 1; i <= BACKGROUNDS; i++)
		leaving.moveLeft(i, background(i), step * getRelativeBackgroundSpeed(i), backgroundWidth(i));

	if(!loopMap || loopMap->updateView(dt))
		return endLoop();
	const auto positions = loopMap->getFgPosTbl();
	for(size_t i = 0; i < positions.size(); i++)
		loopMap->getFgLayers()[i]->setPosition(positions[i]);
}

// A mounted hero jumps off, and his mount runs away. The fight begins after the jump, even if it was interrupted.
void LoopView::endLoop()
{
	over = true;
	if(loopMap)
		loopMap->removeAllLoopMonsters();
	the<Scene>().runsInPlace = false;

	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return startArea();
	hero->setFixOrient({});

	const auto mount = hero->riding.offMount();
	if(!mount) {
		if(hero->attr.hp > 0) // something on the last stretch may have killed the hero
			hero->interruptAndStand();
		return startArea();
	}

	hero->jump(DISMOUNT_HEIGHT, {}, [](Ended how) {
		if(how != Ended::gone)
			startArea();
	});
	mount->mSpeed = LEAVING_MOUNT_SPEED;
	mount->rushOut();
}
