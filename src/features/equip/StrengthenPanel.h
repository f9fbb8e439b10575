#pragma once

class EquipUI;

// The workshop's tab for strengthening a worn item, step by step.
class StrengthenPanel {
public:
	explicit StrengthenPanel(EquipUI &workshop);
	void show(int cell);

private:
	void strengthen(int times);
	void showValues(int goodsId, int steps, bool goesOn);
	void showLevel(int steps, bool goesOn);

	EquipUI &workshop;
	int cell = 0;
};
