/*
 * Scrolls the land to the left and moves the ground up and down, so that the boat seems to sail.
 * The constructor builds two banks of pictures for each background, and addProps() hangs props
 * into these banks, so that they scroll along. Each update() then moves the land, the boat and the
 * camera.
 */
#include "scene/map/BoatView.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/SceneObj.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"

namespace {
constexpr int SKY = 1;
// Speeds in units a second. The boat moves up and down between LOWEST_BOAT_Y and 0.
constexpr float LAND_SPEED = 50, BOAT_SPEED = 10, LOWEST_BOAT_Y = -30;
}

BoatView::BoatView(LeavingLayers &leaving) : leaving(leaving)
{
	const TileMap &map = *the<MapLayer>().getTiledMap();
	// Stops at the first missing group, so the backgrounds must be numbered without gaps: with bg1
	// and bg3 alone, only bg1 gets banks.
	for(int i = 1; i <= BACKGROUNDS && map.findGroup("bg" + std::to_string(i)); i++)
		for(int copy : {0, 1}) {
			auto bank = createBank(i, copy);
			// Added at the depth of its background, so that the sky doesn't cover the hills.
			gameLayer().add(bank, LayerOrder::eBackgroundLayer + i, Game::MODE_LAYER);
			banks[i][copy] = std::move(bank);
		}
}

std::shared_ptr<Node> BoatView::createBank(int number, int copy)
{
	const auto bank = std::make_shared<Node>();
	bank->setSize(the<MapLayer>().getBgSize(number));
	for(float x : getPictureOffsets(number)) {
		Node &pictures = bank->addNew<Node>();
		pictures.setPosition(x, 0);
		if(copy == 0 && number == SKY) { // the sky isn't seamless, so every other picture is mirrored
			pictures.setScale(-1, 1);
			// Mirroring flips the pictures to the left of their origin, so the origin moves one
			// width to the right to make them fill their place again.
			pictures.setPosition(x + bank->size().width, 0);
		}
		for(auto &picture : Scenery::createPictures(*the<MapLayer>().getTiledMap(), number))
			pictures.add(std::move(picture));
	}
	// With a background 500 wide at 0, copy 0 starts at 500 and copy 1 at 1000, so the first bank
	// follows directly on the background.
	bank->setPosition(backgroundWidth(number) * (copy + 1) + background(number).position().x, 0);
	return bank;
}

BoatView::~BoatView()
{
	for(auto &[number, copies] : banks)
		for(auto &bank : copies)
			bank->remove();
}

void BoatView::addProps()
{
	const auto *props = the<MapLayer>().getTiledMap()->findGroup("objs");
	if(!props)
		return;
	for(auto &object : props->objects) {
		const int number = object.numberProperty("id");
		const auto copies = banks.find(number);
		if(copies == banks.end() || object.property("layer") != "bg")
			continue;
		for(auto &bank : copies->second)
			for(float x : getPictureOffsets(number)) {
				// Each picture in both banks needs a prop of its own, at the same place within the
				// picture.
				const auto prop = the<ObjMgr>().create(ObjType::eSceneObj, std::atoi(object.name.c_str()));
				if(!prop)
					continue;
				prop->setPosition(object.at + Vec2{x, 0});
				bank->add(prop);
			}
	}
}

std::vector<float> BoatView::getPictureOffsets(int background)
{
	const float width = backgroundWidth(background);
	std::vector<float> offsets;
	// A width of 0 would never end the loop, so it gives no offsets. A map 2000 wide with pictures
	// of 500 gives 0, 1000 and 2000.
	for(float x = 0; width > 0 && x < mapSize().width + width; x += 2 * width)
		offsets.push_back(x);
	return offsets;
}

void BoatView::update(double dt)
{
	moveLand(dt * LAND_SPEED);
	rockBoat(dt);
	gameLayer().setPosition(the<MapView>().camera.moveTowards(cameraTarget(), dt));
}

void BoatView::moveLand(float step)
{
	for(int i = 1; i <= BACKGROUNDS; i++) {
		const float distance = step * getRelativeBackgroundSpeed(i);
		leaving.moveLeft(i, background(i), distance, backgroundWidth(i));
		const auto copies = banks.find(i);
		if(copies != banks.end())
			scrollEndlessly(*copies->second[0], *copies->second[1], &background(i), distance, 0);
	}
}

void BoatView::rockBoat(double dt)
{
	Node &ground = layer(LayerOrder::eMapLayer);
	// The direction turns only after a limit has been passed, so y may overshoot it by one step.
	// At 10 units a second, one way takes about 3 seconds.
	if(ground.position().y > 0)
		isRising = false;
	if(ground.position().y < LOWEST_BOAT_Y)
		isRising = true;

	const float y = ground.position().y + (isRising ? dt : -dt) * BOAT_SPEED;
	// All four layers take their position from the ground instead of adding up their own, so they
	// can't drift apart.
	for(int depth :
		{LayerOrder::eMapLayer, LayerOrder::eObjLayer, LayerOrder::eEffectLayer, LayerOrder::eForegroundLayer})
		layer(depth).setPosition(ground.position().x, y);
}

Vec2 BoatView::cameraTarget() const
{
	const auto &view = the<MapView>();
	// No area is set while a story plays before the fight.
	const Rect area = the<Scene>().areas.current.value_or(Rect{});
	const bool isStory = the<StoryMgr>().isPlayingStory();
	const bool mayLeaveArea = view.isLoopMapPending() || isStory || the<BattleCourse>().getIsReadyToNextArea();
	const float left = isStory ? 0 : area.x;
	const float right = mayLeaveArea ? mapSize().width : area.right();
	Vec2 target = getLayerPositionCenteredOn(getCameraFocus(), left, right);
	// Holds the area's left edge at the left of the screen. The layer moves against the view: an
	// area at 300 with scale 2 gives -600.
	if(view.isLoopMapPending())
		target.x = -area.x * sceneScale();
	return target;
}
