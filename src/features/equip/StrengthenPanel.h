#pragma once

class EquipUI;

// The workshop's tab for strengthening a worn item, step by step.
class StrengthenPanel {
public:
	explicit StrengthenPanel(EquipUI &workshop);
	void show(int cell);

private:
	void strengthen(int times);
	void showAttributes(int goodsId, int steps, bool hasNextStep);
	void showLevel(int steps, bool hasNextStep);

	EquipUI &workshop;
	int cell = 0;
};
