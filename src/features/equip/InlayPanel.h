#pragma once
#include <map>

class EquipUI;
class Node;

// The workshop's cushion: jade stones in the holes of a worn piece, over the stones of the bag.
class InlayPanel {
public:
	explicit InlayPanel(EquipUI &workshop);
	void show(int cell);
	Node *guideHole() const; // the first empty one that a stone fits; null for none

private:
	struct Hole {
		int cell = 0; // whose it is; 0 where there is none
		int stoneType = 0;
		int stone = 0; // 0 for none
		bool grows = false; // it can be raised, or the bag has a better one
		bool operator==(const Hole &) const = default;
	};

	void draw(int hole, const Hole &its);
	void showStone(int hole, int stone, bool grows);
	void showEmpty(int hole, int stoneType);
	void chooseStone(int hole, int stoneType);

	EquipUI &workshop;
	int cell = 0;
	int firstToFill = 0; // a hole for which the bag has a stone; 0 for none
	std::map<int, Hole> shown;
};
