/*
 * Builds the whole picture in ui under a black cover, and then plays the scene as a chain of
 * action callbacks. The constructor lifts the cover and starts runActions(), which leads to
 * playHeroLeap(), which in turn schedules fadeToBlack() and endScene(). Fireballs come from a
 * separate timer that runs from construction until endScene(). ship1 and role may be null; their
 * movements are then left out, but the chain still reaches endScene().
 */
#include "features/story/MDNewOpenLayer.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "engine/TileMap.h"

// All places and distances are in pixels of the map "opening".
namespace {
constexpr Vec2 SHIP_START{-368, 0}; // the ship enters from the left

constexpr double DEPTH_BEHIND_SHIP = 17, DEPTH_OF_SHIP = 18, DEPTH_OF_DECK = 19;
constexpr Rgb BLACK{0, 0, 0};

// clang-format off
constexpr struct {
	int resId; // 1 to 6 are the heroes of the careers
	Vec2 place; // relative to the ship
} FIGURES_ON_DECK[] = {
	{42010207, {478.4f, 307.2f}},
	{1, {640.32f, 307.2f}},
	{5, {684.48f, 204.8f}},
	{42020101, {846.4f, 204.8f}},
	{42010208, {566.72f, 102.4f}},
	{4, {728.64f, 102.4f}},
};
// clang-format on

std::vector<std::string> getFireballFrames(int first, int last)
{
	// Both bounds are included: 2 and 6 give the five names from hy_00002.png to hy_00006.png.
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
	: onEnded(std::move(onEnded)), ui(addNew<Node>()), ships(std::make_shared<Node>()), deck(std::make_shared<Node>())
{
	constexpr double BRIGHTEN_SECONDS = 3, FIREBALL_INTERVAL = 0.35;
	constexpr float WIDTH_AT_END = 1478.4f; // the part of the map that is left when the scrolling ends
	for(const char *sheet : {"armature/420007170", "armature/420007171"})
		the<Frames>().addSheet(sheet);

	ui.setScale(the<GameMgr>().getScaleFactor());
	ui.add(ships, DEPTH_OF_SHIP);
	ui.add(deck, DEPTH_OF_DECK);
	const auto map = the<TileMaps>().load("map/opening.tmx");
	if(map)
		addTMXTiledMap(*map);
	addRole(heroResId);

	// A map 3000 pixels wide scrolls by 3000 - 1478.4 = 1521.6. Without a map the picture doesn't
	// scroll, but the rest of the scene plays.
	const float scrolledWidth = map ? map->size().width - WIDTH_AT_END : 0;
	auto &darkness = addNew<Fill>(the<Theatre>().visibleSize(), BLACK);
	darkness.run(
		sequence(fadeOut(BRIGHTEN_SECONDS), call([this, scrolledWidth] { runActions(scrolledWidth); }), removeSelf()));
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

	if(const auto ship2 = map.createLayerNode("ship2"))
		ships->add(ship2);
	ship1 = map.createLayerNode("ship1");
	if(ship1) {
		ship1->setPosition(SHIP_START);
		ships->add(ship1);
	}
}

void MDNewOpenLayer::addRole(int heroResId)
{
	deck->setPosition(SHIP_START);
	for(auto &[resId, place] : FIGURES_ON_DECK) {
		const auto figure = RoleGraph::create(resId);
		figure->runAnimation("fightIdle");
		figure->setPosition(place);
		deck->add(figure);
		// An id outside the table, such as 2, leaves role null, and playHeroLeap() then only
		// waits.
		if(resId == heroResId)
			role = figure;
	}
}

// The picture scrolls to the left, while the ship with everyone on deck rocks to the right.
void MDNewOpenLayer::runActions(float scrolledWidth)
{
	constexpr double SCROLL_SECONDS = 10;
	// The position of ui is in its parent's units, so map pixels are scaled first: 1000 pixels at
	// a scale of 0.5 become 500.
	ui.run(moveBy(SCROLL_SECONDS, {-scrolledWidth * ui.scaleX(), 0}));

	const auto createRocking = [] {
		constexpr int WAVES = 3;
		constexpr double SECONDS_PER_WAVE = 3.5;
		constexpr Vec2 TROUGH{176.64f, -20}, CREST{353.28f, 20}, END{515.2f, 0};
		return repeat(WAVES, curveBy(SECONDS_PER_WAVE, TROUGH, CREST, END));
	};
	const auto shakeShips = [this] {
		constexpr double SHAKE_SECONDS = 0.05;
		constexpr float SHAKE_DISTANCE = 5;
		ships->run(shake(SHAKE_SECONDS, SHAKE_DISTANCE));
	};
	constexpr double LEAP_DELAY = 0.5;
	// ship1 and deck start at the same place and rock alike, which keeps the figures on their
	// ship. The rocking takes 3 * 3.5 = 10.5 seconds, half a second longer than the scrolling, so
	// the leap starts after 11.
	if(ship1)
		ship1->run(createRocking());
	deck->run(sequence(createRocking(), call(shakeShips), wait(LEAP_DELAY), call([this] { playHeroLeap(); })));
}

// A fireball falls from beyond the upper right corner of the screen towards the left.
void MDNewOpenLayer::addFireball()
{
	constexpr double FALL_SECONDS = 1, FLICKER_SECONDS = 0.2;
	constexpr float START_X = 1472, LOWEST_START = 665.6f, HIGHEST_START = 921.6f;
	constexpr float FALL_HEIGHT = 512, SHORTEST_WAY = 515.2f, LONGEST_WAY = 1472; // the way to the left
	auto &random = the<ShowRandom>();
	// ui moves left during the scrolling, and subtracting its position makes up for that: with ui
	// at x = -500, the ball starts at 1972.
	const Vec2 start = Vec2{START_X, random.between(LOWEST_START, HIGHEST_START)} - ui.position();
	const Vec2 target = start - Vec2{random.between(SHORTEST_WAY, LONGEST_WAY), FALL_HEIGHT};

	// Where the fireball lands decides what hides it.
	constexpr float BOW_X = 883.2f; // relative to the ship; farther to the right is the open sea
	constexpr float DECK_TOP = 179.2f, SHIP_TOP = 384;
	double depth = DEPTH_OF_DECK;
	// Targets lie between 665.6 - 512 = 153.6 and 921.6 - 512 = 409.6, so all three depths can
	// occur. A ball that starts at a height of 800 lands at 288: in front of the ship but behind
	// the figures, unless it falls beyond the bow.
	if(target.x > deck->position().x + BOW_X || target.y > SHIP_TOP)
		depth = DEPTH_BEHIND_SHIP;
	else if(target.y > DECK_TOP)
		depth = DEPTH_OF_SHIP;

	const auto ball = std::make_shared<Sprite>(getFireballFrames(0, 0)[0]);
	ball->setScale(1.5f);
	ball->setMirrored(true);
	ball->setPosition(start);
	// Both run() calls act at the same time: the flicker repeats 1 / 0.2 = 5 times during the
	// fall, and frames 2 to 6 follow at the target.
	ball->run(repeat(int(FALL_SECONDS / FLICKER_SECONDS), playFrames(getFireballFrames(0, 1))));
	ball->run(sequence(moveTo(FALL_SECONDS, target), playFrames(getFireballFrames(2, 6)), removeSelf()));
	ui.add(ball, depth);
}

void MDNewOpenLayer::playHeroLeap()
{
	// Without a leap the scene ends after 0.4 + 0.5 = 0.9 seconds, just when the screen is black.
	// A leap takes 1 second and so outlasts the fade.
	constexpr double LEAP_SECONDS = 1, SECONDS_WITHOUT_LEAP = 0.9, FADE_DELAY = 0.4;
	constexpr float LEAP_HEIGHT = 256;
	constexpr Vec2 LEAP_TARGET{1472, 409.6f};
	const auto end = [this] { endScene(); };
	if(role) {
		role->runAnimation("jumpUp");
		role->run(sequence(jumpTo(LEAP_SECONDS, LEAP_TARGET, LEAP_HEIGHT, 1), call(end)));
	} else {
		run(sequence(wait(SECONDS_WITHOUT_LEAP), call(end)));
	}
	run(sequence(wait(FADE_DELAY), call([this] { fadeToBlack(); })));
}

void MDNewOpenLayer::fadeToBlack()
{
	constexpr double FADE_SECONDS = 0.5, TIME_SCALE_OF_LEAP = 0.25;
	if(role)
		slowMotion = the<Theatre>().scaleTime(TIME_SCALE_OF_LEAP);
	auto &darkness = addNew<Fill>(the<Theatre>().visibleSize(), BLACK, 0);
	darkness.run(fadeIn(FADE_SECONDS));
}

void MDNewOpenLayer::endScene()
{
	slowMotion = nullptr;
	fireballTimer.stop();
	// remove() may release the last owner of this layer, and onEnded with it. The local copy can
	// still be called afterwards.
	const auto callback = onEnded;
	remove();
	if(callback)
		callback();
}
