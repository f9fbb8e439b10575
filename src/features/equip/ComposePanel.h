#pragma once

class EquipUI;
class Icon;
struct ComposeRow;

// The workshop's tab for composing: turns materials from the bag into other items.
class ComposePanel {
public:
	explicit ComposePanel(EquipUI &workshop);
	void clearSelection();
	// Without a rule, shows the last selection again if there is still material for it.
	void show(const ComposeRow *rule = nullptr);

private:
	void clearItemDetails();
	void showIcon(const char *place, const std::shared_ptr<Icon> &icon);

	EquipUI &workshop;
	const ComposeRow *chosen = nullptr;
};
