#pragma once

class EquipUI;
class Icon;
struct ComposeRow;

// The workshop's tab for composing: turns materials from the bag into other items.
class ComposePanel {
public:
	explicit ComposePanel(EquipUI &workshop);
	void clearSelection();
	void refresh(); // shows the selection while the bag has material for it

private:
	void select(const ComposeRow &rule);
	void showSelection();
	int countMaterial() const; // in the bag, for the selected rule
	void clearItemDetails();
	void showIcon(const char *place, const std::shared_ptr<Icon> &icon);

	EquipUI &workshop;
	const ComposeRow *selection = nullptr; // null for none
};
