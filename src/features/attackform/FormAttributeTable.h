#pragma once
#include "ui/widgets/List.h"

class DialogUI;

// The table of what each formation adds to the hero's attributes. The player can fold it away.
class FormAttributeTable {
public:
	explicit FormAttributeTable(const DialogUI &screen);

	void update();
	void setOpen(bool open); // ignored while the table is moving

private:
	Node &table, &openButton;
	List<int> *rows; // formation ids
	bool isOpen = true;
};
