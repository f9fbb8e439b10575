#pragma once

class EquipUI;
struct ComposeRow;

// The workshop's shelf: what a material of the bag becomes.
class ComposePanel {
public:
	explicit ComposePanel(EquipUI &workshop);
	void forget(); // what was chosen
	void show(const ComposeRow *rule = nullptr); // null: the one chosen before, as long as there is material for it

private:
	void showEmpty();

	EquipUI &workshop;
	const ComposeRow *chosen = nullptr;
};
