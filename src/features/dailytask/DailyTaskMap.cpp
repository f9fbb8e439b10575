#include "features/dailytask/DailyTaskMap.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/TileMap.h"
#include "features/dailytask/Board.h"

DailyTaskMap::DailyTaskMap(Size screen) : screen(screen), map(the<TileMaps>().load("map/daily_task.tmx"))
{
	for(const char *sheet : {"ui/richang", "ui/bangpaipvp", "ui/board"})
		the<Frames>().addSheet(sheet);
	if(!map)
		return;

	setSize(map->size());
	setScale(minimumMapScale(size(), screen));
	setPosition((screen.width - scaledSize().width) / 2, (screen.height - scaledSize().height) / 2);

	auto &ground = addNew<Sprite>("map/daily_task.jpg");
	ground.stretchTo(size());
	ground.setPosition(size().width / 2, size().height / 2);
	addMovingObjects();

	addTouchListener(
		{.allFingers = [this](const std::vector<Touch> &touches, bool ended) { onTouches(touches, ended); },
		 .scrolls = true});
}

// Moves boats, clouds and caravans back and forth.
void DailyTaskMap::addMovingObjects()
{
	constexpr double SKY_DEPTH = PIECE_DEPTH + 1;
	const auto *group = map->findGroup("life");
	if(!group)
		return;

	for(auto &object : group->objects) {
		auto &sprite = addNew<Sprite>(object.name);
		const bool isCloud = object.name.find("cloud") != std::string::npos;
		if(isCloud)
			sprite.setDepth(SKY_DEPTH);
		sprite.setPosition(object.at);
		const float scale = object.numberProperty("scale", 1); // negative for an object that faces the other way
		sprite.setScale(scale, std::abs(scale));

		const Vec2 distance{float(object.numberProperty("dx")), float(object.numberProperty("dy"))};
		const double seconds = object.numberProperty("seconds", 30);
		const auto turnRound = [&sprite] { sprite.setScale(-sprite.scaleX(), sprite.scaleY()); };
		sprite.run(forever(sequence(ease(Ease::sineInOut, moveBy(seconds, distance)), call(turnRound),
									ease(Ease::sineInOut, moveBy(seconds, distance * -1)), call(turnRound))));
	}
}

Vec2 DailyTaskMap::getCellPos(int cell) const
{
	const auto *group = map ? map->findGroup("cells") : nullptr;
	if(!group)
		return {};
	for(auto &object : group->objects)
		if(object.name == std::to_string(cell))
			return object.at;
	return {};
}

void DailyTaskMap::lightAllCells(std::function<void()> onDone)
{
	constexpr int LIGHT_EFFECT = 302;
	for(int cell = 1; cell <= LAST_CELL; cell++) {
		std::function<void()> onEnded;
		if(cell == LAST_CELL)
			onEnded = std::move(onDone);
		const auto light = SceneEffect::create(LIGHT_EFFECT, {.onEnded = std::move(onEnded)});
		light->setPosition(getCellPos(cell));
		add(light, PIECE_DEPTH);
	}
}

// ---------------------------------------------------------------- moving and zooming

void DailyTaskMap::onTouches(const std::vector<Touch> &touches, bool ended)
{
	if(ended) {
		draggedDistance = {};
		mapMove({}); // zooming may have moved an edge of the map into the screen
	} else if(touches.size() == 1) {
		dragWithOneFinger(touches.front());
	} else {
		isDragging = true;
		mapScale(touches[0], touches[1]);
	}
}

void DailyTaskMap::dragWithOneFinger(const Touch &finger)
{
	constexpr float MIN_DRAG = 20; // a shorter movement is a tap
	const bool hasJustBegun = finger.at == finger.start && finger.at == finger.previous;
	if(hasJustBegun)
		isDragging = false;

	draggedDistance = draggedDistance + finger.movement();
	if(std::abs(draggedDistance.x) >= MIN_DRAG || std::abs(draggedDistance.y) >= MIN_DRAG)
		isDragging = true;
	if(isDragging)
		mapMove(finger.movement());
}

void DailyTaskMap::mapMove(Vec2 delta)
{
	setPosition(clampMapPosition(position() + delta, scaledSize(), screen));
}

// Zooms around the lower left corner of the map. The position is corrected when a finger is lifted.
void DailyTaskMap::mapScale(const Touch &finger, const Touch &otherFinger)
{
	const float distance = (finger.at - otherFinger.at).length();
	const float previousDistance = (finger.previous - otherFinger.previous).length();
	setScale(scaleByPinch(scaleX(), distance - previousDistance, size(), screen));
}

Size DailyTaskMap::scaledSize() const
{
	return {size().width * scaleX(), size().height * scaleY()};
}

// Moves the map only as far as needed to show the position.
void DailyTaskMap::scrollIntoView(Vec2 positionOnMap)
{
	constexpr float MIN_MARGIN = 200; // between the position and each edge of the screen
	constexpr float MARGIN_ON_MAP = 264; // room for the piece, which grows with the map
	constexpr float MAX_SHARE = 0.4f; // of the screen, even if the player has zoomed in
	constexpr double SECONDS = 0.3;
	const float wantedMargin = std::max(MIN_MARGIN, MARGIN_ON_MAP * scaleX());
	const auto distanceToMargin = [wantedMargin](float coordinate, float screenLength) {
		const float margin = std::min(wantedMargin, MAX_SHARE * screenLength);
		const float missingBefore = std::max(0.0f, margin - coordinate);
		const float missingAfter = std::max(0.0f, coordinate - screenLength + margin);
		return missingBefore - missingAfter;
	};

	const Vec2 positionOnScreen = position() + positionOnMap * scaleX();
	const Vec2 movement{distanceToMargin(positionOnScreen.x, screen.width),
						distanceToMargin(positionOnScreen.y, screen.height)};
	const Vec2 destination = clampMapPosition(position() + movement, scaledSize(), screen);
	run(ease(Ease::sineInOut, moveTo(SECONDS, destination)));
}
