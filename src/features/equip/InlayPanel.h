#pragma once
#include <map>

class EquipUI;
class Node;

// The workshop's tab for jade stones: the holes of a worn item, and below them the stones in the bag.
class InlayPanel {
public:
	explicit InlayPanel(EquipUI &workshop);
	void show(int cell);
	Node *getHoleForGuide() const; // the first empty hole for which the bag has a stone, or null

private:
	struct Hole {
		int cell = 0; // cell of the item with this hole; 0 if the hole doesn't exist
		int stoneType = 0;
		int stone = 0; // goods id of the inlaid stone; 0 for an empty hole
		bool canImprove = false; // the stone can be upgraded, or the bag has a better one
		bool operator==(const Hole &) const = default;
	};

	void redrawHole(int hole, const Hole &state);
	void showStone(int hole, int stone, bool canImprove);
	void showEmptyHole(int hole, int stoneType);
	void openStoneDialog(int hole, int stoneType);

	EquipUI &workshop;
	int cell = 0;
	int firstToFill = 0; // a hole for which the bag has a stone; 0 for none
	std::map<int, Hole> shown;
};
