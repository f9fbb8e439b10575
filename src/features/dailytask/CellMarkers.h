#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

class DailyTaskMap;
class Graph;
class MenuItem;
struct RichCellRow;

std::string getCityFrame(int city); // the picture of a city of the board game

// The markers on the map, which explain their cells when they are tapped, and the boxes that lie on some cells.
class CellMarkers {
public:
	explicit CellMarkers(DailyTaskMap &map);

	enum ShownBoxes { closedBoxes, allBoxes }; // `allBoxes` also closes the opened ones again, for a new round
	void refreshBoxes(ShownBoxes shownBoxes);
	bool openBox(int cell, std::function<void()> onOpened); // returns false if the cell has no closed box

private:
	struct Marker {
		MenuItem *button = nullptr;
		std::shared_ptr<Graph> box; // null if the cell has no closed box
		std::function<void()> onBoxOpened;
	};

	void addMarker(const RichCellRow &row);
	void addBox(const RichCellRow &row, Marker &marker);

	DailyTaskMap &map;
	std::map<int, Marker> markers; // by cell
};
