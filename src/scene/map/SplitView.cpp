/*
 * Shows a duel with one camera while the fighters are close, and with two when they are a screen
 * or more apart. The normal layers then serve as the left half, and a clipped node on top of them,
 * with its own copy of the ground and backgrounds, as the right half. Each frame, `update` decides
 * which fighter is on the left and which of the two ways applies. The right fighter's node moves
 * between the object layer and the clipped node accordingly, and the destructor puts it back.
 */
#include "scene/map/SplitView.h"
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "engine/Clip.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr float DIVIDER = 10; // width in units

// A node that only shows its content on the right half of the screen.
std::shared_ptr<Node> createRightHalf(Size screen, float scale)
{
	// The fill covers the left half, and the clip shows what lies outside it. On a screen 1280
	// wide at scale 1, the fill reaches from 0 to 635.
	const float middle = (screen.width / 2 - DIVIDER / 2) / scale;
	return std::make_shared<Clip>(std::make_shared<Fill>(Size{middle, screen.height / scale}, INK), true);
}
}

SplitView::SplitView(Obj &defender)
	: defender(std::static_pointer_cast<Obj>(defender.shared_from_this())),
	  half(createRightHalf(screenSize(), sceneScale())), ground(half->addNew<Node>()), fighters(half->addNew<Node>())
{
	// The game layers can show only one part of the map at a time, so the right half needs its own
	// copy.
	if(const TileMap *map = the<MapLayer>().getTiledMap()) {
		for(int i = 1; i <= BACKGROUNDS && map->findGroup("bg" + std::to_string(i)); i++) {
			auto node = std::make_shared<Node>();
			for(auto &picture : Scenery::createPictures(*map, i))
				node->add(std::move(picture));
			// The background's number is stored with the node, so that `showApart` can find it
			// again.
			ground.add(std::move(node), 0, i);
		}
		for(const std::string &name : map->layerNames())
			ground.add(map->createLayerNode(name));
	}

	the<Frames>().addSheet("ui/common");
	auto &divider = half->addNew<Panel>("common_ladongtiaodi.png", Size{DIVIDER, screenSize().height / sceneScale()});
	divider.setAnchor({0, 0});
	divider.setPosition((screenSize().width / 2 - DIVIDER / 2) / sceneScale(), 0);

	half->setVisible(false);
	gameLayer().add(half, LayerOrder::eMapLayer);
}

// When the game ends, its layers may have been destroyed already.
SplitView::~SplitView()
{
	// A fighter left in the right half would disappear from the scene together with it.
	Node *objects = half->parent() ? half->parent()->findChild(LayerOrder::eObjLayer) : nullptr;
	for(Node *fighter : fighters.children())
		if(objects)
			fighter->moveInto(*objects, fighter->depth());
	half->remove();
}

void SplitView::update(double)
{
	Obj *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	// Decided anew each frame, so the fighters swap halves when they pass each other.
	const bool heroIsLeft = hero->position().x < defender->position().x;
	Obj &left = heroIsLeft ? *hero : *defender;
	Obj &right = heroIsLeft ? *defender : *hero;
	// At scale 2, fighters 700 units apart are 1400 apart on the screen, too far for a screen of
	// 1280. A distance of exactly the screen's width already splits the view.
	const float distanceOnScreen = (right.position().x - left.position().x) * sceneScale();
	if(distanceOnScreen < screenSize().width)
		showTogether(left, right);
	else
		showApart(left, right);
}

// Does nothing if the fighter is already in the layer, so it can be called each frame. A fighter
// without a parent isn't on display and stays that way.
void SplitView::moveToLayer(Node &layer, Obj &fighter)
{
	if(fighter.parent() && fighter.parent() != &layer)
		fighter.moveInto(layer, fighter.depth());
}

void SplitView::showTogether(Obj &left, Obj &right)
{
	if(half->visible())
		cclog("change to normal mode");
	for(Obj *fighter : {&left, &right})
		moveToLayer(layer(LayerOrder::eObjLayer), *fighter);
	half->setVisible(false);

	// An area has to be set while this view is active; `showApart` needs one too.
	const Rect &area = *the<Scene>().areas.current;
	const Vec2 middle{(left.position().x + right.position().x) / 2, 0};
	const float layerX = getLayerPositionCenteredOn(middle, area.x, area.right()).x;
	gameLayer().setPosition(layerX, 0);
	for(int i = 1; i <= BACKGROUNDS; i++)
		background(i).setPosition(backgroundX(i, layerX), 0);
}

// Each fighter is in the middle of his half.
void SplitView::showApart(Obj &left, Obj &right)
{
	if(!half->visible())
		cclog("change to seperate mode");
	moveToLayer(layer(LayerOrder::eObjLayer), left);
	moveToLayer(fighters, right);
	half->setVisible(true);

	const Rect &area = *the<Scene>().areas.current;
	const float scale = sceneScale();
	const Vec2 quarterOfScreen{screenSize().width / 4 / scale, 0};
	// On a screen of 1280 at scale 2, a quarter is 160 units. For a left fighter at 1000 the view
	// centres on 1160, which puts the layer at 640 - 2320 = -1680 and the fighter at 2000 - 1680 =
	// 320, the middle of the left half. Near the edges of the area the view stops, and the fighter
	// leaves the middle.
	const Vec2 leftView = getLayerPositionCenteredOn(left.position() + quarterOfScreen, area.x, area.right());
	const Vec2 rightView = getLayerPositionCenteredOn(right.position() - quarterOfScreen, area.x, area.right());

	gameLayer().setPosition(leftView);
	// The half is a child of the game layer and would move along with it. With the layer at -1680
	// and scale 2, it is put at 840, and 840 * 2 - 1680 = 0.
	half->setPosition(leftView * (-1 / scale)); // keeps this half at its place on the screen
	ground.setPosition(rightView * (1 / scale));
	fighters.setPosition(rightView * (1 / scale));
	for(int i = 1; i <= BACKGROUNDS; i++) {
		background(i).setPosition(backgroundX(i, leftView.x), 0);
		if(Node *rightBackground = ground.findChild(i))
			rightBackground->setPosition(backgroundX(i, rightView.x), 0);
	}
}
