#include "scene/map/BoatView.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/SceneObj.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"

namespace {
constexpr int SKY = 1;
// The land passes by at SPEED units a second. The boat moves up and down at BOB units a second, between the heights 0
// and DEEPEST.
constexpr float SPEED = 50, BOB = 10, DEEPEST = -30;

int tagOf(int background, int copy)
{
	return 2 * background + copy;
}
}

BoatView::BoatView(LeavingLayers &leaving) : leaving(leaving)
{
	const TileMap &map = *the<MapLayer>().getTiledMap();
	for(int copy : {0, 1})
		for(int i = 1; i <= BACKGROUNDS && map.findGroup("bg" + std::to_string(i)); i++) {
			auto bank = std::make_shared<Node>();
			bank->setSize(the<MapLayer>().scenery.getBgSize(i));
			for(float x : getPictureOffsets(i)) {
				Node &pictures = bank->addNew<Node>();
				pictures.setPosition(x, 0);
				if(copy == 0 && i == SKY) { // the sky isn't seamless, so every other picture is mirrored
					pictures.setScale(-1, 1);
					pictures.setPosition(x + bank->size().width, 0);
				}
				for(auto &picture : Scenery::createPictures(map, i))
					pictures.add(std::move(picture));
			}
			bank->setPosition(backgroundWidth(i) * (copy + 1) + background(i).position().x, 0);
			// Added at the depth of its background, so that the sky doesn't cover the hills.
			gameLayer().add(bank, LayerOrder::eBackgroundLayer + i);
			banks[tagOf(i, copy)] = std::move(bank);
		}
}

BoatView::~BoatView()
{
	for(auto &[tag, bank] : banks)
		bank->remove();
}

void BoatView::addProps()
{
	const auto *props = the<MapLayer>().getTiledMap()->findGroup("objs");
	if(!props)
		return;
	for(auto &object : props->objects)
		for(int copy : {0, 1}) {
			const auto bank = banks.find(tagOf(object.numberProperty("id"), copy));
			if(bank == banks.end() || object.property("layer") != "bg")
				continue;
			for(float x : getPictureOffsets(object.numberProperty("id"))) {
				const auto prop = the<ObjMgr>().create(ObjType::eSceneObj, std::atoi(object.name.c_str()));
				if(!prop)
					continue;
				prop->setPosition(object.at + Vec2{x, 0});
				bank->second->add(prop);
			}
		}
}

std::vector<float> BoatView::getPictureOffsets(int background)
{
	const float width = backgroundWidth(background);
	std::vector<float> all;
	for(float x = 0; width > 0 && x < mapSize().width + width; x += 2 * width)
		all.push_back(x);
	return all;
}

void BoatView::update(double dt)
{
	moveLand(dt * SPEED);
	rockBoat(dt);
	gameLayer().setPosition(the<MapView>().camera.moveTowards(cameraTarget(), dt));
}

void BoatView::moveLand(float step)
{
	for(int i = 1; i <= BACKGROUNDS; i++) {
		const float by = step * getRelativeBackgroundSpeed(i);
		leaving.moveLeft(i, background(i), by, backgroundWidth(i));
		if(const auto bank = banks.find(tagOf(i, 0)); bank != banks.end())
			scrollEndlessly(*bank->second, *banks[tagOf(i, 1)], &background(i), by, 0);
	}
}

void BoatView::rockBoat(double dt)
{
	Node &ground = layer(LayerOrder::eMapLayer);
	if(ground.position().y > 0)
		up = false;
	if(ground.position().y < DEEPEST)
		up = true;
	const float y = ground.position().y + (up ? dt : -dt) * BOB;
	for(int depth :
		{LayerOrder::eMapLayer, LayerOrder::eObjLayer, LayerOrder::eEffectLayer, LayerOrder::eForegroundLayer})
		layer(depth).setPosition(ground.position().x, y);
}

Vec2 BoatView::cameraTarget() const
{
	const auto &view = the<MapView>();
	// No area is set while a story plays before the fight.
	const Rect area = the<Scene>().areas.current.value_or(Rect{});
	const bool story = the<StoryMgr>().isPlayingStory();
	const bool further = view.isLoopMapPending() || story || the<BattleCourse>().getIsReadyToNextArea();
	const Vec2 to =
		getLayerPositionCenteredOn(getCameraFocus(), story ? 0 : area.x, further ? mapSize().width : area.right());
	return view.isLoopMapPending() ? Vec2{-area.x * sceneScale(), to.y} : to;
}
