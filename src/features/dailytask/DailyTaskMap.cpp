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
void DailyTaskRole::walkTo(Vec2 to, Arrival onArrived)
{
	RoleGraph::walkTo(to, std::move(onArrived));
	labelCount->setScale(isFlipx() ? -1 : 1, 1);
}

void DailyTaskRole::setTextAboveFigure(const std::string &words)
{
	labelCount->setText(words);
}

void DailyTaskRole::countDown()
{
	const int left = std::atoi(labelCount->text().c_str()) - 1;
	if(left >= 0)
		setTextAboveFigure(left ? std::to_string(left) : "");
}

// ---------------------------------------------------------------- a die

DailyTaskDice::DailyTaskDice(int face, std::function<void()> onStopped)
	: Graph(DIE_FIGURE), face(face), lies(std::move(onStopped))
{
	constexpr float LARGE = 4;
	constexpr double FALLS = 1;
	setGraphScale(LARGE);
	run(ease(Ease::out, scaleTo(FALLS, 0.5f)));
}

void DailyTaskDice::initAfterResLoaded()
{
	runAnimation("stand");
}

void DailyTaskDice::animationHandler(const std::string &movement)
{
	if(movement == "stand")
		return runAnimation("run" + std::to_string(face));
	run(sequence(wait(DIE_LIES), call([this] {
					 const auto then = std::move(lies);
					 remove();
					 callIfSet(then);
				 })));
}

// ---------------------------------------------------------------- the map

namespace {
constexpr const char *MAP = "map/daily_task.tmx", *PICTURE = "map/daily_task.jpg";
constexpr float RAISED = 15, BOX_RAISED = 20;
constexpr double MARKERS = 1, PIECES = 2, SKY = 3; // depths
constexpr int FIRST_CITY = 1, BOX_GOODS = 85200300, BOX = 400, ROUND_LIGHT = 302;

struct Look {
	const char *frame;
	float scale, raised;
};

Look markerLook(int type)
{
	switch(type) {
	case CellType::START_POINT: return {"richang_zhongdian.png", 1, 35};
	case CellType::DICE: return {"richang_saizi.png", 0.8f, 0};
	case CellType::BOX: return {"common_tongmingdi.png", 2, 0};
	case CellType::GAMBLE: return {"richang_dudang.png", 0.8f, 0};
	case CellType::BASIN: return {"richang_jubaopen.png", 0.8f, 0};
	case CellType::DIVINATION: return {"richang_bugua.png", 0.8f, 0};
	case CellType::MIRROR: return {"richang_jing.png", 0.8f, 0};
	default: return {};
	}
}

Look markerLook(const RichCellRow &row, std::string &city)
{
	if(row.type != CellType::CITY)
		return markerLook(row.type);
	city = "bangpaipvp_city_" + std::to_string(7 - row.other_data) + ".png";
	return {city.c_str(), row.other_data == FIRST_CITY ? 0.56f : 0.38f, 6};
}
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
	for(auto &object : group ? group->objects : std::vector<TileMap::Object>())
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
	for(auto &object : group ? group->objects : std::vector<TileMap::Object>()) {
		auto &thing = addNew<Sprite>(object.name);
		if(object.name.find("cloud") != std::string::npos)
			thing.setDepth(SKY);
		thing.setPosition(object.at);
		const float scale = object.numberProperty("scale", 1);
		thing.setScale(scale, std::abs(scale));
		const Vec2 way{float(object.numberProperty("dx")), float(object.numberProperty("dy"))};
		const double seconds = object.numberProperty("seconds", 30);
		const auto turn = [&thing] { thing.setScale(-thing.scaleX(), thing.scaleY()); };
		thing.run(forever(sequence(ease(Ease::sineInOut, moveBy(seconds, way)), call(turn),
								   ease(Ease::sineInOut, moveBy(seconds, way * -1)), call(turn))));
	}
}

// ---------------------------------------------------------------- markers of the cells

void DailyTaskMap::addCellMarkers()
{
	bool hasFirstCity = false; // the first city covers several cells, but gets only one marker
	for(auto &[id, row] : the<DailyTaskCfg>().getRichCellCfg()) {
		if(row.type == CellType::CITY && row.other_data == FIRST_CITY && std::exchange(hasFirstCity, true))
			continue;
		addCellMarker(row);
	}
}

Vec2 DailyTaskMap::centreOfCells(const RichCellRow &row) const
{
	if(row.type != CellType::CITY)
		return getCellPos(row.id);
	Vec2 sum;
	int count = 0;
	for(auto &[id, other] : the<DailyTaskCfg>().getRichCellCfg())
		if(other.type == row.type && other.other_data == row.other_data) {
			sum = sum + getCellPos(id);
			count++;
		}
	return sum * (1.0f / count);
}

void DailyTaskMap::addCellMarker(const RichCellRow &row)
{
	constexpr int TAG = 100;
	std::string city;
	const Look look = markerLook(row, city);
	if(!look.frame)
		return ccerr("unknown cell type %d", row.type);
	if(!the<Frames>().find(look.frame))
		return;
	auto &marker = addNew<MenuItem>(look.frame);
	marker.setDepth(MARKERS);
	marker.tag = TAG + row.id;
	marker.setAnchor({0.5f, 0.38f}); // the foot of the marker is on its cell
	marker.setScale(look.scale);
	marker.setPosition(centreOfCells(row) + Vec2{0, RAISED + look.raised});
	marker.onTap = [this, &row](int, MenuItem &) {
		if(!isDragging)
			showCellTip(row);
	};
	cells[row.id] = {&marker, getCellPos(row.id), nullptr};
}

void DailyTaskMap::showCellTip(const RichCellRow &row)
{
	const Node &beside = *cells.at(row.id).marker;
	if(row.type == CellType::BOX)
		return void(the<TipsManager>().showTips(TipsType::about, TipItem(BOX_GOODS + row.other_data), beside));
	const std::string type = std::to_string(row.type);
	TipText tip{text("daily_task.tips_name_" + type), text("daily_task.tips_desc_" + type)};
	if(const RichCityRow *city =
		   row.type == CellType::CITY ? the<DailyTaskCfg>().getRichCityCfgById(row.other_data) : nullptr) {
		tip.name = city->name;
		tip.desc = text("daily_task.tips_desc_" + type, city->pass_money, city->guild_contribute);
		if(const auto *state = boardGameController().getRichCellInfo(row.id))
			tip.quality =
				text("daily_task.tips_occupant", state->str == "NA" ? text("daily_task.tips_NA") : state->str);
	}
	the<TipsManager>().showTips(TipsType::about, tip, beside);
}

void DailyTaskMap::refreshBoxes(bool showAll)
{
	for(auto &[id, cell] : cells) {
		const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(id);
		if(row.type != CellType::BOX)
			continue;
		cell.marker->setEnabled(false);
		if(cell.box)
			std::exchange(cell.box, nullptr)->remove();
		const auto *state = boardGameController().getRichCellInfo(id);
		if(!state || (state->value != BoxState::NOT_RECEIVE && !showAll))
			continue;
		cell.box = SceneEffect::create(BOX + row.other_data,
									   {.onEnded = [this, id] { callIfSet(std::exchange(onBoxOpened[id], {})); }});
		cell.box->setPosition(cell.at + Vec2{0, BOX_RAISED});
		add(cell.box, MARKERS);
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
	for(int cell = 1; cell <= LAST_CELL; cell++) {
		const auto light = SceneEffect::create(
			ROUND_LIGHT, {.onEnded = cell == LAST_CELL ? std::move(onDone) : std::function<void()>()});
		light->setPosition(getCellPos(cell));
		add(light, PIECES);
	}
}

// ---------------------------------------------------------------- touches

void DailyTaskMap::onTouches(const std::vector<Touch> &touches, bool ended)
{
	constexpr float TOLERANCE = 20;
	if(ended) {
		dragged = {};
		return mapMove({});
	}
	if(touches.size() > 1) {
		isDragging = true;
		return mapScale(touches[0], touches[1]);
	}
	const Touch &finger = touches.front();
	if(finger.at == finger.start && finger.at == finger.previous)
		isDragging = false; // the finger has just touched the screen
	dragged = dragged + finger.movement();
	isDragging = isDragging || std::abs(dragged.x) >= TOLERANCE || std::abs(dragged.y) >= TOLERANCE;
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

void DailyTaskMap::mapScale(const Touch &one, const Touch &other)
{
	const float spread = (one.at - other.at).length() - (one.previous - other.previous).length();
	setScale(scaleByPinch(scaleX(), spread, size(), screen));
}

// Moves the map only as far as needed to show the place.
void DailyTaskMap::scrollIntoView(Vec2 place)
{
	constexpr float ASIDE = 200;
	constexpr double FOLLOWS = 0.3;
	const Vec2 seen = position() + place * scaleX();
	const auto lacks = [](float at, float room) {
		return std::max(0.0f, ASIDE - at) - std::max(0.0f, at - room + ASIDE);
	};
	const Vec2 to = position() + Vec2{lacks(seen.x, screen.width), lacks(seen.y, screen.height)};
	run(ease(Ease::sineInOut, moveTo(FOLLOWS, clampMapPosition(to, scaledSize(), screen))));
}
