#include "features/story/MDNewOpenLayer.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "engine/TileMap.h"

namespace {
constexpr Size SHIP_1{1472, 512}, SHIP_2{896, 512};
constexpr double DEPTH_BEHIND_SHIP = 17, DEPTH_OF_SHIP = 18, DEPTH_OF_DECK = 19;
constexpr Rgb BLACK{0, 0, 0};

std::vector<std::string> getFireballFrames(int first, int last)
{
	std::vector<std::string> names;
	for(int i = first; i <= last; i++)
		names.push_back("42000717/hy_0000" + std::to_string(i) + ".png");
	return names;
}
}

std::shared_ptr<MDNewOpenLayer> MDNewOpenLayer::create(int heroResId, std::function<void()> onEnded)
{
	return std::make_shared<MDNewOpenLayer>(heroResId, std::move(onEnded));
}

MDNewOpenLayer::MDNewOpenLayer(int heroResId, std::function<void()> onEnded)
	: onEnded(std::move(onEnded)), ui(addNew<Node>())
{
	constexpr double FIREBALL_INTERVAL = 0.35; // seconds
	for(const char *sheet : {"armature/420007170", "armature/420007171"})
		the<Frames>().addSheet(sheet);

	const auto map = the<TileMaps>().load("map/opening.tmx");
	const float mapWidth = map ? map->size().width : SHIP_1.width;
	ui.setScale(the<GameMgr>().getScaleFactor());
	if(map)
		addTMXTiledMap(*map);
	addRole(heroResId);

	auto &darkness = addNew<Fill>(the<Theatre>().visibleSize(), BLACK);
	darkness.run(sequence(fadeOut(3), call([this, mapWidth] { runActions(mapWidth); }), removeSelf()));
	fireballTimer = the<Timers>().every(FIREBALL_INTERVAL, [this](double) { addFireball(); });
}

void MDNewOpenLayer::addTMXTiledMap(const TileMap &map)
{
	for(const char *groupName : {"bg1", "bg2"}) {
		const auto *group = map.findGroup(groupName);
		if(!group)
			continue;
		for(auto &object : group->objects) {
			auto &picture = ui.addNew<Sprite>("map/" + object.name + ".png");
			picture.setAnchor({0, 0});
			picture.setMirrored(object.property("flipX") == "true");
			picture.setPosition(object.at);
		}
	}

	const auto ships = std::make_shared<Node>();
	shipsNode = ships.get();
	ui.add(ships, DEPTH_OF_SHIP);
	for(const char *name : {"ship2", "ship1"})
		if(const auto ship = map.createLayerNode(name)) {
			shipsNode->add(ship);
			ship1 = ship;
		}
}

void MDNewOpenLayer::addRole(int heroResId)
{
	// Resource ids of the figures on deck, in rows of three. 1 to 6 are the careers' figures, 0 is an empty place.
	constexpr int FIGURES[] = {42010207, 1, 0, 0, 5, 42020101, 42010208, 4};
	constexpr int FIGURES_PER_ROW = 3;
	const float startX = -0.25f * SHIP_1.width;
	deck = std::make_shared<Node>();
	ui.add(deck, DEPTH_OF_DECK);
	deck->setPosition(startX, 0);
	if(ship1)
		ship1->setPosition(startX, 0);

	for(int index = 0; index < int(std::size(FIGURES)); index++) {
		const int resource = FIGURES[index];
		if(!resource)
			continue;
		const int column = index % FIGURES_PER_ROW, row = index / FIGURES_PER_ROW;
		const auto figure = RoleGraph::create(resource);
		figure->runAnimation("fightIdle");
		figure->setPosition(SHIP_1.width * (0.325f + column * 0.1f + index * 0.01f),
							SHIP_1.height * (0.6f - row * 0.2f));
		deck->add(figure);
		if(resource == heroResId)
			role = figure;
	}
}

// The background scrolls by while the ship, with everyone on deck, rocks forward.
void MDNewOpenLayer::runActions(float mapWidth)
{
	constexpr double SCROLL_SECONDS = 10, SWING_SECONDS = 3.5, SHAKE_SECONDS = 0.05, LEAP_DELAY = 0.5;
	const float scale = the<GameMgr>().getScaleFactor();
	ui.run(moveBy(SCROLL_SECONDS, {(-mapWidth + 1.65f * SHIP_2.width) * scale, 0}));

	const auto createRocking = [] {
		constexpr float WIDTH = SHIP_1.width;
		return repeat(3, curveBy(SWING_SECONDS, {0.12f * WIDTH, -20}, {0.24f * WIDTH, 20}, {0.35f * WIDTH, 0}));
	};
	const auto shakeShips = [this] {
		if(shipsNode)
			shipsNode->run(shake(SHAKE_SECONDS, 5));
	};
	if(ship1)
		ship1->run(createRocking());
	deck->run(sequence(createRocking(), call(shakeShips), wait(LEAP_DELAY), call([this] { playHeroLeap(); })));
}

// The fireball comes from beyond the right edge. If it lands far behind the ship, the ship hides it.
void MDNewOpenLayer::addFireball()
{
	constexpr double FALL_SECONDS = 1, FLICKER_SECONDS = 0.2;
	auto &random = the<ShowRandom>();
	const Vec2 start{SHIP_1.width - ui.position().x, SHIP_1.height * random.between(1.3f, 1.8f) - ui.position().y};
	const Vec2 distance{-SHIP_1.width * random.between(0.35f, 1), -SHIP_1.height};
	const Vec2 target = start + distance;

	const bool landsBehindShip =
		target.x > deck->position().x + 0.6f * SHIP_1.width || target.y > 0.75f * SHIP_1.height;
	double depth = DEPTH_OF_DECK;
	if(landsBehindShip)
		depth = DEPTH_BEHIND_SHIP;
	else if(target.y > 0.35f * SHIP_1.height)
		depth = DEPTH_OF_SHIP;

	const auto ball = std::make_shared<Sprite>(getFireballFrames(0, 0)[0]);
	ball->setScale(1.5f);
	ball->setMirrored(true);
	ball->setPosition(start);
	ball->run(repeat(int(FALL_SECONDS / FLICKER_SECONDS), playFrames(getFireballFrames(0, 1))));
	ball->run(sequence(moveTo(FALL_SECONDS, target), playFrames(getFireballFrames(2, 6)), removeSelf()));
	ui.add(ball, depth);
}

void MDNewOpenLayer::playHeroLeap()
{
	constexpr double LEAP_SECONDS = 1, FADE_DELAY = 0.4, FADE_SECONDS = 0.5;
	if(role) {
		const Vec2 target{SHIP_1.width, 0.8f * SHIP_1.height};
		role->runAnimation("jumpUp");
		role->run(sequence(jumpTo(LEAP_SECONDS, target, 256, 1), call([this] { endScene(); })));
	} else
		run(sequence(wait(FADE_DELAY + FADE_SECONDS), call([this] { endScene(); })));

	const auto fadeToBlack = [this] {
		if(role)
			slowMotion = the<Theatre>().scaleTime(0.25);
		auto &darkness = addNew<Fill>(the<Theatre>().visibleSize(), BLACK, 0);
		darkness.run(fadeIn(FADE_SECONDS));
	};
	run(sequence(wait(FADE_DELAY), call(fadeToBlack)));
}

void MDNewOpenLayer::endScene()
{
	slowMotion = nullptr;
	fireballTimer.stop();
	const auto callback = onEnded;
	remove();
	if(callback)
		callback();
}
