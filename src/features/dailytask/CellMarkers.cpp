/*
 * Puts tappable markers on the cells of the board, and boxes on the cells that still have one. The
 * constructor creates the markers from the table of cells. After that, refreshBoxes() adds and
 * removes boxes according to the cell states in the controller, and openBox() plays the opening
 * and calls back at its end. The map `markers` holds the button, the box and the pending callback
 * of a cell together.
 */
#include "features/dailytask/CellMarkers.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskMap.h"
#include "ui/TipsManager.h"
#include <utility>

namespace {
// One less than the depth of the piece, so that the piece stands in front of markers and boxes.
constexpr double MARKER_DEPTH = DailyTaskMap::PIECE_DEPTH - 1;
constexpr int LARGEST_CITY = 1; // covers several cells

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
	// This is only the button for the taps. The box itself is an effect that addBox() puts on the
	// same cell.
	case CellType::BOX: return {"common_tongmingdi.png", 2, 0};
	case CellType::GAMBLE: return {"richang_dudang.png", 0.8f, 0};
	case CellType::BASIN: return {"richang_jubaopen.png", 0.8f, 0};
	case CellType::DIVINATION: return {"richang_bugua.png", 0.8f, 0};
	case CellType::MIRROR: return {"richang_jing.png", 0.8f, 0};
	case CellType::CITY: return {getCityFrame(row.other_data), row.other_data == LARGEST_CITY ? 0.56f : 0.38f, 6};
	default: return {};
	}
}

// The cells that share a marker with this one: all cells of the largest city. Any other cell has a marker of its own.
std::vector<int> getCellsWithSameMarker(const RichCellRow &row)
{
	const bool isLargestCity = row.type == CellType::CITY && row.other_data == LARGEST_CITY;
	if(!isLargestCity)
		return {row.id};

	std::vector<int> cells;
	for(auto &[id, otherRow] : the<DailyTaskCfg>().getRichCellCfg()) {
		const bool isSameCity = otherRow.type == CellType::CITY && otherRow.other_data == row.other_data;
		if(isSameCity)
			cells.push_back(id);
	}
	return cells;
}

// Averages the positions: cells at x 100 and 300 give 200. The list must not be empty, because the
// sum is divided by its size.
Vec2 getCentreOfCells(const DailyTaskMap &map, const std::vector<int> &cells)
{
	Vec2 sum;
	for(const int cell : cells)
		sum = sum + map.getCellPos(cell);
	return sum * (1.0f / cells.size());
}

TipText describeCell(const RichCellRow &row)
{
	const std::string type = std::to_string(row.type);
	const RichCityRow *city = nullptr;
	if(row.type == CellType::CITY)
		city = the<DailyTaskCfg>().getRichCityCfgById(row.other_data);
	// Cells without a city, and cities that the table doesn't know, get the general texts for
	// their type.
	if(!city)
		return {text("daily_task.tips_name_" + type), text("daily_task.tips_desc_" + type)};

	TipText tip{city->name, text("daily_task.tips_desc_" + type, city->pass_money, city->guild_contribute)};
	if(const auto *state = boardGameController().getRichCellInfo(row.id)) {
		// The state has "NA" in place of a name if nobody holds the city.
		const std::string occupant = state->str == "NA" ? text("daily_task.tips_NA") : state->str;
		tip.quality = text("daily_task.tips_occupant", occupant);
	}
	return tip;
}

void showCellTip(const RichCellRow &row, const Node &marker)
{
	constexpr int FIRST_BOX_GOODS = 85200300; // id of the goods that describe the first kind of box
	// The kind of box is added to the first id, so kind 2 shows the goods 85200302.
	if(row.type == CellType::BOX)
		the<TipsManager>().showTips(TipsType::about, TipItem(FIRST_BOX_GOODS + row.other_data), marker);
	else
		the<TipsManager>().showTips(TipsType::about, describeCell(row), marker);
}
}

std::string getCityFrame(int city)
{
	// City 1 gets picture 6, and city 6 gets picture 1.
	return "bangpaipvp_city_" + std::to_string(7 - city) + ".png"; // the pictures are numbered in reverse order
}

CellMarkers::CellMarkers(DailyTaskMap &map) : map(map)
{
	for(auto &[id, row] : the<DailyTaskCfg>().getRichCellCfg())
		addMarker(row);
}

void CellMarkers::addMarker(const RichCellRow &row)
{
	constexpr int FIRST_TAG = 100; // the cell is added
	constexpr float OFFSET_Y = 15;
	const std::vector<int> cells = getCellsWithSameMarker(row);
	// All cells of the largest city get the same list, so only the first of them adds the marker.
	// If the city covers cells 12, 13 and 14, the marker is stored under 12.
	if(row.id != cells.front())
		return;

	const MarkerLook look = getMarkerLook(row);
	if(look.frame.empty())
		return ccerr("unknown cell type %d", row.type);
	// A cell that is skipped here has no entry in `markers`. It never gets a box, and openBox()
	// returns false for it.
	if(!the<Frames>().find(look.frame))
		return;

	auto &button = map.addNew<MenuItem>(look.frame);
	button.setDepth(MARKER_DEPTH);
	button.tag = FIRST_TAG + row.id;
	button.setAnchor({0.5f, 0.38f}); // the foot of the marker is on its cell
	button.setScale(look.scale);
	button.setPosition(getCentreOfCells(map, cells) + Vec2{0, OFFSET_Y + look.offsetY});
	// The row is captured by reference, so the configuration table must outlive the button.
	button.onTap = [this, &row](int, MenuItem &tappedButton) {
		if(!map.isBeingDragged())
			showCellTip(row, tappedButton);
	};
	markers[row.id].button = &button;
}

// ---------------------------------------------------------------- boxes

void CellMarkers::refreshBoxes(ShownBoxes shownBoxes)
{
	for(auto &[cell, marker] : markers) {
		const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(cell);
		if(row.type != CellType::BOX)
			continue;
		// Remove the old box first, or a second refresh would put another one on top of it.
		if(marker.box)
			std::exchange(marker.box, nullptr)->remove();

		const auto *state = boardGameController().getRichCellInfo(cell);
		// Even with `allBoxes`, a cell without a state from the server gets no box.
		const bool isShown = state && (shownBoxes == allBoxes || state->value == BoxState::NOT_RECEIVE);
		if(isShown)
			addBox(row, marker);
		marker.button->setEnabled(isShown);
	}
}

void CellMarkers::addBox(const RichCellRow &row, Marker &marker)
{
	constexpr int FIRST_BOX_EFFECT = 400;
	constexpr float OFFSET_Y = 20;
	// The callback is taken out before it is called, so it can't run twice. The reference to the
	// marker stays valid because a std::map doesn't move its elements.
	const auto onEnded = [&marker] { callIfSet(std::exchange(marker.onBoxOpened, {})); };
	marker.box = SceneEffect::create(FIRST_BOX_EFFECT + row.other_data, {.onEnded = onEnded});
	marker.box->setPosition(map.getCellPos(row.id) + Vec2{0, OFFSET_Y});
	map.add(marker.box, MARKER_DEPTH);
}

bool CellMarkers::openBox(int cell, std::function<void()> onOpened)
{
	const auto it = markers.find(cell);
	if(it == markers.end() || !it->second.box)
		return false;

	Marker &marker = it->second;
	// Set the callback before the animation starts, since the end of the animation looks for it.
	marker.onBoxOpened = std::move(onOpened);
	// The pointer is cleared at once, so a second call returns false and a refresh doesn't cut the
	// animation short.
	std::exchange(marker.box, nullptr)->runAnimation("hit1"); // the box removes itself after this movement
	return true;
}
