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
constexpr double BEHIND = 17, SHIP = 18, DECK = 19; // drawing depths
// Resource ids of the figures on deck, in rows of three. 1 to 6 are the careers' figures, 0 is an empty place.
constexpr int RES_ID[] = {42010207, 1, 0, 0, 5, 42020101, 42010208, 4};
constexpr double PAN = 10, SWING = 3.5, SHAKE = 0.05, FALL = 1, BETWEEN_FIRE = 0.35, LEAP = 1; // seconds
constexpr Rgb NIGHT{0, 0, 0};

std::vector<std::string> framesFrom(int first, int last)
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

MDNewOpenLayer::MDNewOpenLayer(int hero, std::function<void()> onEnded)
	: onEnded(std::move(onEnded)), ui(addNew<Node>())
{
	for(const char *sheet : {"armature/420007170", "armature/420007171"})
		the<Frames>().addSheet(sheet);
	const auto map = the<TileMaps>().load("map/opening.tmx");
	ui.setScale(the<GameMgr>().getScaleFactor());
	if(map)
		addTMXTiledMap(*map);
	addRole(hero);
	auto &dark = addNew<Fill>(the<Theatre>().visibleSize(), NIGHT);
	dark.run(sequence(fadeOut(3), call([this, width = map ? map->size().width : SHIP_1.width] { runActions(width); }),
					  removeSelf()));
	fireballTimer = the<Timers>().every(BETWEEN_FIRE, [this](double) { addFireball(); });
}

void MDNewOpenLayer::addTMXTiledMap(const TileMap &map)
{
	for(const char *name : {"bg1", "bg2"})
		if(const auto *group = map.findGroup(name))
			for(auto &object : group->objects) {
				auto &picture = ui.addNew<Sprite>("map/" + object.name + ".png");
				picture.setAnchor({0, 0});
				picture.setMirrored(object.property("flipX") == "true");
				picture.setPosition(object.at);
			}
	const auto ships = std::make_shared<Node>();
	shipsNode = ships.get();
	ui.add(ships, SHIP);
	for(const char *name : {"ship2", "ship1"})
		if(const auto ship = map.createLayerNode(name)) {
			shipsNode->add(ship);
			ship1 = ship;
		}
}

void MDNewOpenLayer::addRole(int heroResId)
{
	const float left = -0.25f * SHIP_1.width;
	deck = std::make_shared<Node>();
	ui.add(deck, DECK);
	deck->setPosition(left, 0);
	if(ship1)
		ship1->setPosition(left, 0);
	for(int k = 0; k < int(std::size(RES_ID)); k++) {
		if(!RES_ID[k])
			continue;
		const auto actor = RoleGraph::create(RES_ID[k]);
		actor->runAnimation("fightIdle");
		actor->setPosition(SHIP_1.width * (0.325f + k % 3 * 0.1f + k * 0.01f), SHIP_1.height * (0.6f - k / 3 * 0.2f));
		deck->add(actor);
		if(RES_ID[k] == heroResId)
			role = actor;
	}
}

// The background scrolls by while the ship, with everyone on deck, rocks forward.
void MDNewOpenLayer::runActions(float mapWidth)
{
	const float scale = the<GameMgr>().getScaleFactor(), w = SHIP_1.width;
	ui.run(moveBy(PAN, {(-mapWidth + 1.65f * SHIP_2.width) * scale, 0}));
	const auto rock = [w] { return repeat(3, curveBy(SWING, {0.12f * w, -20}, {0.24f * w, 20}, {0.35f * w, 0})); };
	if(ship1)
		ship1->run(rock());
	deck->run(sequence(rock(), call([this] {
						   if(shipsNode)
							   shipsNode->run(shake(SHAKE, 5));
					   }),
					   wait(0.5), call([this] { playHeroLeap(); })));
}

// The fireball comes from beyond the right edge. If it lands far behind the ship, the ship hides it.
void MDNewOpenLayer::addFireball()
{
	auto &chance = the<ShowRandom>();
	const Vec2 from{SHIP_1.width - ui.position().x, SHIP_1.height * chance.between(1.3f, 1.8f) - ui.position().y};
	const Vec2 way{-SHIP_1.width * chance.between(0.35f, 1), -SHIP_1.height}, to = from + way;
	double depth = to.y > 0.35f * SHIP_1.height ? SHIP : DECK;
	if(to.x > deck->position().x + 0.6f * SHIP_1.width || to.y > 0.75f * SHIP_1.height)
		depth = BEHIND;
	const auto ball = std::make_shared<Sprite>(framesFrom(0, 0)[0]);
	ball->setScale(1.5f);
	ball->setMirrored(true);
	ball->setPosition(from);
	ball->run(repeat(int(FALL / 0.2), playFrames(framesFrom(0, 1))));
	ball->run(sequence(moveTo(FALL, to), playFrames(framesFrom(2, 6)), removeSelf()));
	ui.add(ball, depth);
}

void MDNewOpenLayer::playHeroLeap()
{
	constexpr double HOLDS_BREATH = 0.4, DARKENS = 0.5;
	if(role) {
		static_cast<RoleGraph &>(*role).runAnimation("jumpUp");
		role->run(sequence(jumpTo(LEAP, {SHIP_1.width, 0.8f * SHIP_1.height}, 256, 1), call([this] { endScene(); })));
	} else
		run(sequence(wait(HOLDS_BREATH + DARKENS), call([this] { endScene(); })));
	run(sequence(wait(HOLDS_BREATH), call([this] {
					 if(role)
						 slowMotion = the<Theatre>().scaleTime(0.25);
					 auto &dark = addNew<Fill>(the<Theatre>().visibleSize(), NIGHT, 0);
					 dark.run(fadeIn(DARKENS));
				 })));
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
