#pragma once

class EquipUI;
class Node;

// The workshop's cushion: jade stones in the holes of a worn piece, over the stones of the bag.
class InlayPanel {
public:
	explicit InlayPanel(EquipUI &workshop);
	void show(int cell);
	Node *guideHole() const; // the first empty one that a stone fits; null for none

private:
	void showStone(int hole, int stone);
	void showEmpty(int hole, int stoneType);
	void chooseStone(int hole, int stoneType);

	EquipUI &workshop;
	int cell = 0;
	int firstToFill = 0; // a hole for which the bag has a stone; 0 for none
};
