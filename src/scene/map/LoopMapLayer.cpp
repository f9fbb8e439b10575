#include "scene/map/LoopMapLayer.h"
#include "core/Log.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"
#include "scene/map/Scenery.h"
#include "scene/map/View.h"

namespace {
constexpr int GROUND_DEPTH = (Scenery::BACKGROUNDS + 1) * 2; // in front of all backgrounds
constexpr float DISTANCE_FROM_SCREEN = 200; // where monsters appear
}

LoopMapLayer::LoopMapLayer(const Loop &loop, std::shared_ptr<const TileMap> lap, const TileMap &scene,
						   const Scenery &scenery)
	: loop(loop), width(lap->size().width), sceneWidth(scene.size().width), course(*lap, loop.laps, loop.endless)
{
	ground.first = addCopy(lap->size(), GROUND_DEPTH, createTileLayers(*lap));
	ground.second = addCopy(lap->size(), GROUND_DEPTH, createTileLayers(*lap));
	for(int i = 1; i <= Scenery::BACKGROUNDS && scene.findGroup("bg" + std::to_string(i)); i++) {
		const Size size = scenery.getBgSize(i);
		backgrounds[i].first = addCopy(size, 2 * i, Scenery::createPictures(scene, i));
		backgrounds[i].second = addCopy(size, 2 * i + 1, Scenery::createPictures(scene, i));
	}
}

std::shared_ptr<Node> LoopMapLayer::addCopy(Size size, double depth, const std::vector<std::shared_ptr<Node>> &parts)
{
	const auto copy = std::make_shared<Node>();
	copy->setSize(size);
	for(auto &part : parts)
		copy->add(part);
	add(copy, depth);
	return copy;
}

std::vector<std::shared_ptr<Node>> LoopMapLayer::createTileLayers(const TileMap &map)
{
	std::vector<std::shared_ptr<Node>> layers;
	for(const std::string &name : map.layerNames()) {
		layers.push_back(map.createLayerNode(name));
		layers.back()->name = name;
	}
	return layers;
}

std::vector<std::shared_ptr<Node>> LoopMapLayer::getFgLayers()
{
	std::vector<std::shared_ptr<Node>> all;
	for(const Node *copy : {ground.first.get(), ground.second.get()}) {
		all.push_back(std::make_shared<Node>());
		for(Node *tiles : copy->children())
			if(tiles->name.starts_with("Foreground"))
				tiles->moveInto(*all.back());
	}
	return all;
}

void LoopMapLayer::placeInARow(const TwoCopies &copies, float startX)
{
	copies.first->setPosition(startX, 0);
	copies.second->setPosition(startX + copies.first->size().width, 0);
}

// The first copies begin where the scene's own map and backgrounds end.
void LoopMapLayer::initPosition()
{
	placeInARow(ground, sceneWidth);
	mFgPosTbl = {ground.first->position(), ground.second->position()};
	for(auto &[number, copies] : backgrounds) {
		const Node *sceneBackground = the<Game>().layer(LayerOrder::eBackgroundLayer + number);
		const float sceneBackgroundX = sceneBackground ? sceneBackground->position().x : 0;
		placeInARow(copies, sceneBackgroundX + copies.first->size().width);
	}
}

// Backgrounds move as slowly as when the hero walks through the scene's own map.
double LoopMapLayer::getBackgroundSpeed(float backgroundWidth) const
{
	const float screenWidth = the<Scene>().visibleRect.width;
	if(sceneWidth <= screenWidth)
		return 0;
	const float relativeSpeed = (backgroundWidth - screenWidth) / (sceneWidth - screenWidth);
	return std::max(0.0f, relativeSpeed) * loop.speed;
}

bool LoopMapLayer::updateView(double dt)
{
	mFgPosTbl.clear();
	if(isLoopOver())
		return false;

	const Rect &visibleRect = the<Scene>().visibleRect;
	scrollEndlessly(*ground.first, *ground.second, nullptr, loop.speed * dt, visibleRect.x);
	for(auto &[number, copies] : backgrounds) {
		const float distance = getBackgroundSpeed(copies.first->size().width) * dt;
		const Node *sceneBackground = the<Game>().layer(LayerOrder::eBackgroundLayer + number); // may still be visible
		scrollEndlessly(*copies.first, *copies.second, sceneBackground, distance, visibleRect.x);
	}

	for(const Node *copy : {ground.first.get(), ground.second.get()}) {
		const float x = copy->position().x;
		mFgPosTbl.push_back(copy->position());
		const bool isAtRightEdge = visibleRect.right() - width < x && x <= visibleRect.right();
		if(isAtRightEdge)
			updateLapAndCreateObjs(x);
	}
	return isLoopOver();
}

// `groundX` is the start of the copy that lies at the right edge of the screen, where new objects appear.
void LoopMapLayer::updateLapAndCreateObjs(float groundX)
{
	if(!mLastGroundPos || *mLastGroundPos < groundX)
		startNextLap();
	mLastGroundPos = groundX;
	if(isLoopOver())
		return;

	mRealX = the<Scene>().visibleRect.right() - groundX + (mCurLoopCount - 1) * width;
	while(const auto entry = course.takeNextObj(mRealX + width / 2))
		createLoopObj(*entry);
	while(const auto entry = course.takeNextMonster(mRealX))
		createLoopMonster(*entry);
}

void LoopMapLayer::startNextLap()
{
	mCurLoopCount++;
	cclog("curLoopCount:%d", mCurLoopCount);
	if(loop.endless && mCurLoopCount >= loop.laps)
		course.addRepeatedLap(mCurLoopCount + 1);

	const bool isLastLap = !loop.endless && mCurLoopCount == loop.laps;
	if(isLastLap)
		for(auto &monster : activeMonsters())
			if(monster->brain)
				monster->brain->stop();
}

int LoopMapLayer::getCurrentPercent() const
{
	return mRealX / (loop.laps * width) * 100;
}

// ---------------------------------------------------------------- objects and monsters

void LoopMapLayer::createLoopObj(const LoopCourse::Entry &entry) const
{
	auto &scene = the<Scene>();
	const auto prop = LoopProp::create(entry.id);
	prop->loadAnimate();
	prop->initSceneConfig(loop.speed, entry.touch);
	// This is the object's exact place on the ground, no matter in which frame it is created.
	prop->setPosition(scene.visibleRect.right() + entry.x - mRealX, entry.y);
	scene.objJoinScene(prop);
}

void LoopMapLayer::createLoopMonster(const LoopCourse::Entry &entry)
{
	const auto monster = std::dynamic_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, entry.id));
	if(!monster)
		return ccwarn("can't create loop monster %d", entry.id);

	auto &scene = the<Scene>();
	const bool isBehindHero = loop.monsterArea && loop.roleArea && loop.monsterArea->x < loop.roleArea->x;
	if(isBehindHero)
		monster->setPosition(scene.visibleRect.x - DISTANCE_FROM_SCREEN, entry.y);
	else
		monster->setPosition(scene.visibleRect.right() + DISTANCE_FROM_SCREEN, entry.y);
	monster->mTpltID = entry.id;
	monster->actArea = loop.monsterArea;
	monster->setFixOrient(ObjOrientation::eRight);
	scene.objJoinScene(monster);
	if(monster->brain)
		monster->brain->start();

	if(entry.mountId)
		if(const auto mount = the<ObjMgr>().create(ObjType::eMount, entry.mountId))
			std::static_pointer_cast<Mount>(mount)->joinSceneWithRider(*monster);
	mActiveLoopMons.push_back(monster);
}

std::vector<std::shared_ptr<Monster>> LoopMapLayer::activeMonsters() const
{
	std::vector<std::shared_ptr<Monster>> monsters;
	for(auto &it : mActiveLoopMons) {
		const auto monster = it.lock();
		if(monster && monster->scene())
			monsters.push_back(monster);
	}
	return monsters;
}

void LoopMapLayer::removeAllLoopMonsters()
{
	for(auto &monster : activeMonsters())
		monster->rushOut();
}
