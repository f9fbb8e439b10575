#include "features/dailytask/DailyTaskMap.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/TileMap.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DiceGamble.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "ui/TipsManager.h"

// ---------------------------------------------------------------- the piece

std::shared_ptr<DailyTaskRole> DailyTaskRole::create()
{
	const auto &player = the<RoleController>();
	const auto &tplt = the<RoleTpltCfg>().getByCareerGender(player.get_career(), player.get_gender());
	const auto role = std::make_shared<DailyTaskRole>(tplt.res_id);
	role->loadAnimate();
	dress(*role, getHeroEquipment(false));
	return role;
}

DailyTaskRole::DailyTaskRole(int resId) : RoleGraph(resId)
{
	constexpr TextStyle COUNT{.size = 46, .outline = 3};
	constexpr Rgb LAMP{255, 214, 132};
	speed = 360;

	labelCount = &addNew<Label>("", COUNT);
	labelCount->setColor(LAMP);
	labelCount->setAnchor({0.5f, 0});
	labelCount->setY(getResourceHeight());
}

// Keeps the number readable when the figure is mirrored.
void DailyTaskRole::walkTo(Vec2 destination, Arrival onArrived)
{
	RoleGraph::walkTo(destination, std::move(onArrived));
	labelCount->setScale(isFlipx() ? -1 : 1, 1);
}

void DailyTaskRole::setTextAboveFigure(const std::string &newText)
{
	cellsLeft = 0;
	labelCount->setText(newText);
}

void DailyTaskRole::startCountdown(int cells)
{
	cellsLeft = cells;
	labelCount->setText(cellsLeft > 0 ? std::to_string(cellsLeft) : "");
}

void DailyTaskRole::countDown()
{
	if(cellsLeft > 0)
		startCountdown(cellsLeft - 1);
}

// ---------------------------------------------------------------- a die

DailyTaskDice::DailyTaskDice(int face, std::function<void()> onStopped)
	: Graph(DIE_FIGURE), face(face), onStopped(std::move(onStopped))
{
	constexpr float FIGURE_SCALE = 4;
	constexpr double FALL_SECONDS = 1;
	setGraphScale(FIGURE_SCALE);
	run(ease(Ease::out, scaleTo(FALL_SECONDS, 0.5f)));
}

void DailyTaskDice::initAfterResLoaded()
{
	runAnimation("stand");
}

void DailyTaskDice::animationHandler(const std::string &movement)
{
	if(movement == "stand")
		return runAnimation("run" + std::to_string(face));

	run(sequence(wait(DIE_REST_SECONDS), call([this] {
					 const auto callback = std::move(onStopped); // remove() may destroy this die
					 remove();
					 callIfSet(callback);
				 })));
}

// ---------------------------------------------------------------- the map

namespace {
constexpr const char *MAP = "map/daily_task.tmx", *PICTURE = "map/daily_task.jpg";
constexpr double MARKER_DEPTH = DailyTaskMap::PIECE_DEPTH - 1, SKY_DEPTH = DailyTaskMap::PIECE_DEPTH + 1;
constexpr int FIRST_CITY = 1; // covers several cells

struct MarkerLook {
	std::string frame;
	float scale = 0;
	float offsetY = 0;
};

// Returns a look without a frame if the type is unknown.
MarkerLook getMarkerLook(const RichCellRow &row)
{
	switch(row.type) {
	case CellType::START_POINT: return {"richang_zhongdian.png", 1, 35};
	case CellType::DICE: return {"richang_saizi.png", 0.8f, 0};
	case CellType::BOX: return {"common_tongmingdi.png", 2, 0};
	case CellType::GAMBLE: return {"richang_dudang.png", 0.8f, 0};
	case CellType::BASIN: return {"richang_jubaopen.png", 0.8f, 0};
	case CellType::DIVINATION: return {"richang_bugua.png", 0.8f, 0};
	case CellType::MIRROR: return {"richang_jing.png", 0.8f, 0};
	case CellType::CITY: return {getCityFrame(row.other_data), row.other_data == FIRST_CITY ? 0.56f : 0.38f, 6};
	default: return {};
	}
}
}

std::string getCityFrame(int city)
{
	return "bangpaipvp_city_" + std::to_string(7 - city) + ".png"; // the pictures are numbered in reverse order
}

DailyTaskMap::DailyTaskMap(Size screen) : screen(screen), map(the<TileMaps>().load(MAP))
{
	the<Frames>().addSheet("ui/richang");
	the<Frames>().addSheet("ui/bangpaipvp");
	the<Frames>().addSheet("ui/board");
	if(!map)
		return;

	setSize(map->size());
	setScale(minimumMapScale(size(), screen));
	setPosition((screen.width - scaledSize().width) / 2, (screen.height - scaledSize().height) / 2);

	auto &ground = addNew<Sprite>(PICTURE);
	ground.stretchTo(size());
	ground.setPosition(size().width / 2, size().height / 2);
	addMovingObjects();
	addCellMarkers();

	addTouchListener(
		{.allFingers = [this](const std::vector<Touch> &touches, bool ended) { onTouches(touches, ended); },
		 .scrolls = true});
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

bool DailyTaskMap::hasCell(int cell) const
{
	return cell >= 1 && cell <= LAST_CELL && the<DailyTaskCfg>().getRichCellCfg().contains(cell);
}

// Moves boats, clouds and caravans back and forth.
void DailyTaskMap::addMovingObjects()
{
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

// ---------------------------------------------------------------- markers of the cells

void DailyTaskMap::addCellMarkers()
{
	bool hasFirstCity = false; // the first city gets only one marker
	for(auto &[id, row] : the<DailyTaskCfg>().getRichCellCfg()) {
		const bool isFirstCity = row.type == CellType::CITY && row.other_data == FIRST_CITY;
		if(isFirstCity && hasFirstCity)
			continue;
		if(isFirstCity)
			hasFirstCity = true;
		addCellMarker(row);
	}
}

// A marker stands on its cell. The marker of a city stands in the centre of the city's cells.
Vec2 DailyTaskMap::getMarkedPosition(const RichCellRow &row) const
{
	if(row.type != CellType::CITY)
		return getCellPos(row.id);

	Vec2 sum;
	int count = 0;
	for(auto &[id, otherRow] : the<DailyTaskCfg>().getRichCellCfg()) {
		const bool isSameCity = otherRow.type == row.type && otherRow.other_data == row.other_data;
		if(isSameCity) {
			sum = sum + getCellPos(id);
			count++;
		}
	}
	return sum * (1.0f / count);
}

void DailyTaskMap::addCellMarker(const RichCellRow &row)
{
	constexpr int FIRST_TAG = 100; // the cell is added
	constexpr float OFFSET_Y = 15;
	const MarkerLook look = getMarkerLook(row);
	if(look.frame.empty())
		return ccerr("unknown cell type %d", row.type);
	if(!the<Frames>().find(look.frame))
		return;

	auto &marker = addNew<MenuItem>(look.frame);
	marker.setDepth(MARKER_DEPTH);
	marker.tag = FIRST_TAG + row.id;
	marker.setAnchor({0.5f, 0.38f}); // the foot of the marker is on its cell
	marker.setScale(look.scale);
	marker.setPosition(getMarkedPosition(row) + Vec2{0, OFFSET_Y + look.offsetY});
	marker.onTap = [this, &row](int, MenuItem &) {
		if(!isDragging)
			showCellTip(row);
	};
	cells[row.id] = {&marker, getCellPos(row.id), nullptr};
}

void DailyTaskMap::showCellTip(const RichCellRow &row)
{
	const Node &marker = *cells.at(row.id).marker;
	if(row.type == CellType::BOX) {
		constexpr int FIRST_BOX_GOODS = 85200300; // id of the goods that describe the first kind of box
		the<TipsManager>().showTips(TipsType::about, TipItem(FIRST_BOX_GOODS + row.other_data), marker);
		return;
	}

	const std::string type = std::to_string(row.type);
	TipText tip{text("daily_task.tips_name_" + type), text("daily_task.tips_desc_" + type)};
	const RichCityRow *city = nullptr;
	if(row.type == CellType::CITY)
		city = the<DailyTaskCfg>().getRichCityCfgById(row.other_data);
	if(city) {
		tip.name = city->name;
		tip.desc = text("daily_task.tips_desc_" + type, city->pass_money, city->guild_contribute);
		if(const auto *state = boardGameController().getRichCellInfo(row.id)) {
			const std::string occupant = state->str == "NA" ? text("daily_task.tips_NA") : state->str;
			tip.quality = text("daily_task.tips_occupant", occupant);
		}
	}
	the<TipsManager>().showTips(TipsType::about, tip, marker);
}

void DailyTaskMap::refreshBoxes(ShownBoxes shownBoxes)
{
	constexpr int FIRST_BOX_EFFECT = 400;
	constexpr float BOX_OFFSET_Y = 20;
	for(auto &[id, cell] : cells) {
		const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(id);
		if(row.type != CellType::BOX)
			continue;

		cell.marker->setEnabled(false);
		if(cell.box)
			std::exchange(cell.box, nullptr)->remove();

		const auto *state = boardGameController().getRichCellInfo(id);
		const bool isShown = state && (shownBoxes == allBoxes || state->value == BoxState::NOT_RECEIVE);
		if(!isShown)
			continue;
		const auto callBack = [this, id] { callIfSet(std::exchange(onBoxOpened[id], {})); };
		cell.box = SceneEffect::create(FIRST_BOX_EFFECT + row.other_data, {.onEnded = callBack});
		cell.box->setPosition(cell.position + Vec2{0, BOX_OFFSET_Y});
		add(cell.box, MARKER_DEPTH);
		cell.marker->setEnabled(true);
	}
}

bool DailyTaskMap::openBox(int cell, std::function<void()> onOpened)
{
	const auto it = cells.find(cell);
	if(it == cells.end() || !it->second.box)
		return false;
	onBoxOpened[cell] = std::move(onOpened);
	std::exchange(it->second.box, nullptr)->runAnimation("hit1");
	return true;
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

// ---------------------------------------------------------------- touches

void DailyTaskMap::onTouches(const std::vector<Touch> &touches, bool ended)
{
	constexpr float MIN_DRAG = 20; // a shorter movement is a tap
	if(ended) {
		draggedDistance = {};
		return mapMove({});
	}
	if(touches.size() > 1) {
		isDragging = true;
		return mapScale(touches[0], touches[1]);
	}

	const Touch &finger = touches.front();
	const bool hasJustBegun = finger.at == finger.start && finger.at == finger.previous;
	if(hasJustBegun)
		isDragging = false;
	draggedDistance = draggedDistance + finger.movement();
	if(std::abs(draggedDistance.x) >= MIN_DRAG || std::abs(draggedDistance.y) >= MIN_DRAG)
		isDragging = true;
	if(isDragging)
		mapMove(finger.movement());
}

Size DailyTaskMap::scaledSize() const
{
	return {size().width * scaleX(), size().height * scaleY()};
}

void DailyTaskMap::mapMove(Vec2 delta)
{
	setPosition(clampMapPosition(position() + delta, scaledSize(), screen));
}

void DailyTaskMap::mapScale(const Touch &finger, const Touch &otherFinger)
{
	const float distance = (finger.at - otherFinger.at).length();
	const float previousDistance = (finger.previous - otherFinger.previous).length();
	setScale(scaleByPinch(scaleX(), distance - previousDistance, size(), screen));
}

// Moves the map only as far as needed to show the position.
void DailyTaskMap::scrollIntoView(Vec2 positionOnMap)
{
	constexpr float MARGIN = 200; // between the position and each edge of the screen
	constexpr double SECONDS = 0.3;
	const auto distanceToMargin = [](float coordinate, float screenLength) {
		const float missingBefore = std::max(0.0f, MARGIN - coordinate);
		const float missingAfter = std::max(0.0f, coordinate - screenLength + MARGIN);
		return missingBefore - missingAfter;
	};

	const Vec2 positionOnScreen = position() + positionOnMap * scaleX();
	const Vec2 movement{distanceToMargin(positionOnScreen.x, screen.width),
						distanceToMargin(positionOnScreen.y, screen.height)};
	const Vec2 destination = clampMapPosition(position() + movement, scaledSize(), screen);
	run(ease(Ease::sineInOut, moveTo(SECONDS, destination)));
}
