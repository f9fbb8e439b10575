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
std::shared_ptr<Node> rightHalf(Size screen, float scale)
{
	const float middle = (screen.width / 2 - DIVIDER / 2) / scale;
	return std::make_shared<Clip>(std::make_shared<Fill>(Size{middle, screen.height / scale}, INK), true);
}
}

SplitView::SplitView(Obj &defender)
	: defender(std::static_pointer_cast<Obj>(defender.shared_from_this())), half(rightHalf(screenSize(), sceneScale())),
	  ground(half->addNew<Node>()), fighters(half->addNew<Node>())
{
	const TileMap *map = the<MapLayer>().getTiledMap();
	for(int i = 1; map && i <= BACKGROUNDS && map->findGroup("bg" + std::to_string(i)); i++) {
		auto node = std::make_shared<Node>();
		for(auto &picture : Scenery::createPictures(*map, i))
			node->add(std::move(picture));
		ground.add(std::move(node), 0, i);
	}
	if(map)
		for(const std::string &name : map->layerNames())
			ground.add(map->createLayerNode(name));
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
	const bool heroIsLeft = hero->position().x < defender->position().x;
	Obj &left = heroIsLeft ? *hero : *defender, &right = heroIsLeft ? *defender : *hero;
	if((right.position().x - left.position().x) * sceneScale() < screenSize().width)
		showTogether(left, right);
	else
		showApart(left, right);
}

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
	const Rect &area = *the<Scene>().areas.current;
	const Vec2 middle{(left.position().x + right.position().x) / 2, 0};
	const Vec2 at{getLayerPositionCenteredOn(middle, area.x, area.right()).x, 0};
	gameLayer().setPosition(at);
	for(int i = 1; i <= BACKGROUNDS; i++)
		background(i).setPosition(backgroundX(i, at.x), 0);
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
	const float s = sceneScale();
	const Vec2 quarter{screenSize().width / 4 / s, 0};
	const Vec2 one = getLayerPositionCenteredOn(left.position() + quarter, area.x, area.right());
	const Vec2 other = getLayerPositionCenteredOn(right.position() - quarter, area.x, area.right());
	gameLayer().setPosition(one);
	half->setPosition(one * (-1 / s)); // keeps this half at its place on the screen
	ground.setPosition(other * (1 / s));
	fighters.setPosition(other * (1 / s));
	for(int i = 1; i <= BACKGROUNDS; i++) {
		background(i).setPosition(backgroundX(i, one.x), 0);
		if(Node *its = ground.findChild(i))
			its->setPosition(backgroundX(i, other.x), 0);
	}
}
