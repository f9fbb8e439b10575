/*
 * Builds and moves the ground that passes below the hero during a loop: two copies of the lap map
 * and two of each scene background, laid in a row. initPosition has to run before the first
 * updateView, as it puts the copies to the right of the scene's own map. Each updateView scrolls
 * the ground, then the backgrounds, and passes the start of the copy at the right screen edge to
 * LoopRun, which counts the laps from it.
 */
#include "scene/map/LoopMapLayer.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/map/Scenery.h"
#include "scene/map/View.h"

namespace {
// The background of the scene's own map. It may still be visible while the loop begins.
const Node *findSceneBackground(int number)
{
	return the<Game>().layer(LayerOrder::eBackgroundLayer + number);
}
}

// The lap must not be null, since it is dereferenced here. Loops::read checks that before it
// creates a layer.
LoopMapLayer::LoopMapLayer(const Loop &loop, std::shared_ptr<const TileMap> lap, const TileMap &scene,
						   const Scenery &scenery)
	: loop(loop), sceneWidth(scene.size().width), run(loop, *lap)
{
	addGround(*lap);
	// Stops at the first gap in the numbers: with bg1, bg2 and bg4 on the map, only 1 and 2 are
	// built.
	for(int i = 1; i <= Scenery::BACKGROUNDS && scene.findGroup("bg" + std::to_string(i)); i++)
		addBackground(i, scene, scenery.getBgSize(i));
}

void LoopMapLayer::addGround(const TileMap &lap)
{
	constexpr int DEPTH = (Scenery::BACKGROUNDS + 1) * 2; // in front of all backgrounds
	for(size_t i = 0; i < ground.size(); i++) {
		ground[i] = std::make_shared<Node>();
		// This width decides where the second copy begins, and when updateView finds a copy at the
		// screen edge.
		ground[i]->setSize(lap.size());
		add(ground[i], DEPTH);
		foregrounds[i] = std::make_shared<Node>();

		for(const std::string &name : lap.layerNames()) {
			const bool isForeground = name.starts_with("Foreground");
			Node &parent = isForeground ? *foregrounds[i] : *ground[i];
			parent.add(lap.createLayerNode(name));
		}
	}
}

void LoopMapLayer::addBackground(int number, const TileMap &scene, Size size)
{
	TwoCopies &copies = backgrounds[number];
	for(size_t i = 0; i < copies.size(); i++) {
		copies[i] = std::make_shared<Node>();
		copies[i]->setSize(size);
		for(auto &picture : Scenery::createPictures(scene, number))
			copies[i]->add(picture);
		// Background 1 gets the depths 2 and 3, background 2 gets 4 and 5. The highest is one less
		// than the depth of the ground.
		add(copies[i], 2 * number + i);
	}
}

void LoopMapLayer::placeInARow(const TwoCopies &copies, float startX)
{
	copies[0]->setPosition(startX, 0);
	copies[1]->setPosition(startX + copies[0]->size().width, 0);
}

// The first copies begin where the scene's own map and backgrounds end.
void LoopMapLayer::initPosition()
{
	placeInARow(ground, sceneWidth);
	for(auto &[number, copies] : backgrounds) {
		const Node *sceneBackground = findSceneBackground(number);
		const float sceneBackgroundX = sceneBackground ? sceneBackground->position().x : 0;
		// A background at -300 with a width of 2000 ends at 1700, so its copies begin at 1700 and
		// 3700.
		placeInARow(copies, sceneBackgroundX + copies[0]->size().width);
	}
}

bool LoopMapLayer::updateView(double dt)
{
	// Because of this exit, true is returned in a single frame, the one that ends the loop.
	if(run.isOver())
		return false;

	const Rect &visibleRect = the<Scene>().visibleRect;
	scrollEndlessly(*ground[0], *ground[1], nullptr, loop.speed * dt, visibleRect.x);
	scrollBackgrounds(dt);

	for(auto &copy : ground) {
		const float startX = copy->position().x, endX = startX + copy->size().width;
		// The end is exclusive: with copies from 0 to 2000 and from 2000 to 4000, an edge at 2000
		// belongs to the second alone. Neither matches while the edge is still on the scene's own
		// map, so no lap is counted yet.
		const bool isAtRightEdge = startX <= visibleRect.right() && visibleRect.right() < endX;
		if(isAtRightEdge)
			run.update(startX);
	}
	return run.isOver();
}

// Backgrounds move as slowly as when the hero walks through the scene's own map.
void LoopMapLayer::scrollBackgrounds(double dt)
{
	const Rect &visibleRect = the<Scene>().visibleRect;
	for(auto &[number, copies] : backgrounds) {
		const float width = copies[0]->size().width;
		const double speed = loop.speed * getRelativeBackgroundSpeed(width, sceneWidth, visibleRect.width);
		scrollEndlessly(*copies[0], *copies[1], findSceneBackground(number), speed * dt, visibleRect.x);
	}
}
