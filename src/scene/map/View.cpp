/*
 * Common calculations for the views: where the game layer must be to show a place, and how
 * backgrounds and loops move relative to it. Layer positions are in screen units, while positions
 * inside the game layer are in map units, so most formulas multiply or divide by the scene scale.
 * The accessors dereference the game's layers directly and may be used only while these exist.
 */
#include "scene/map/View.h"
#include "app/GameMgr.h"
#include "engine/Theatre.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"

Node &View::gameLayer()
{
	return *the<Game>().getGameLayer();
}

Node &View::layer(int layerOrder)
{
	return *the<Game>().layer(layerOrder);
}

Node &View::background(int number)
{
	return layer(LayerOrder::eBackgroundLayer + number);
}

Size View::screenSize()
{
	return the<Theatre>().visibleSize();
}

float View::sceneScale()
{
	return the<GameMgr>().getSceneScaleFactor();
}

Size View::mapSize()
{
	return the<MapLayer>().getTileMapSize();
}

float View::backgroundWidth(int number)
{
	return the<MapLayer>().getBgSize(number).width;
}

Vec2 View::getLayerPositionCenteredOn(Vec2 center, float leftEdge, float rightEdge)
{
	const Size screen = screenSize();
	const float scale = sceneScale();

	// With a screen of 1280, scale 2 and edges at 0 and 1000, x stays between -720 and 0. A centre
	// at 900 would give 640 - 1800 = -1160 and is held at -720.
	const float minX = screen.width - rightEdge * scale, maxX = -leftEdge * scale;
	float x = std::max(std::min(screen.width / 2 - center.x * scale, maxX), minX);
	// The view never goes beyond the left edge of the map. If the window is wider than the first area, it shows a part
	// of the next area instead.
	x = std::min(x, 0.f);

	const float minY = screen.height - mapSize().height * scale;
	// The lower limit is applied last. If the map is lower than the screen, its top edge therefore
	// stays at the top of the screen.
	const float y = std::max(std::min(screen.height / 2 - center.y * scale, 0.f), minY);
	return {x, y};
}

Vec2 View::getCameraFocus()
{
	if(the<StoryMgr>().isPlayingStory())
		return the<StoryMgr>().getCameraPosition();
	const MainRole *hero = the<Game>().getMainRole();
	return hero ? hero->position() : Vec2{};
}

float View::getRelativeBackgroundSpeed(int number)
{
	const float scale = sceneScale();
	// The `::` selects the free function below; without it, the name would mean this method.
	return ::getRelativeBackgroundSpeed(backgroundWidth(number) * scale, mapSize().width * scale, screenSize().width);
}

float View::backgroundX(int number, float cameraX)
{
	const float speed = getRelativeBackgroundSpeed(number);
	// The background is inside the game layer and already moves with it, so this x takes back the
	// excess. With speed 0.25, `cameraX` -400 and scale 2, x is 150, and on the screen -400 + 150
	// * 2 = -100, a quarter of the way.
	return speed > 0 ? cameraX * (speed - 1) / sceneScale() : 0;
}

float getRelativeBackgroundSpeed(float backgroundWidth, float mapWidth, float screenWidth)
{
	const float backgroundDistance = backgroundWidth - screenWidth, mapDistance = mapWidth - screenWidth;
	if(mapDistance <= 0 || backgroundDistance <= 0)
		return 0;
	// Widths of 1880 and 3680 on a screen of 1280 give 600 / 2400 = 0.25. The background thus
	// reaches its right end exactly when the map does.
	return backgroundDistance / mapDistance;
}

void LeavingLayers::moveLeft(int layerNumber, Node &layer, float distance, float width)
{
	if(hasLeft(layerNumber))
		return;
	const float x = layer.position().x - distance;
	// The layer still makes this last step, which takes it fully off the screen. Later calls leave
	// it there.
	if(x < -width)
		leftLayers.insert(layerNumber);
	layer.setPosition(x, 0);
}

void scrollEndlessly(Node &one, Node &other, const Node *ahead, float distance, float edge)
{
	Node *first = &one, *second = &other;
	if(first->position().x > second->position().x)
		std::swap(first, second);
	const float width = first->size().width;
	const bool follows = ahead && ahead->position().x >= edge - width; // `ahead` is still on the screen
	float x = follows ? ahead->position().x + width : first->position().x - distance;
	// With width 1000 and edge 0, a first node that would reach -1005 has left. The second one
	// becomes the first, at -5, and the old one goes behind it, at 995. There is at most one jump
	// per call, so `distance` must be smaller than the width.
	if(x < edge - width) {
		std::swap(first, second);
		x += width;
	}
	first->setPosition(x, 0);
	second->setPosition(x + width, 0);
}
