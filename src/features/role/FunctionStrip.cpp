/*
 * Shows functions as a row of icons and reports each choice with its cell, its function and
 * whether code made it. The list keeps track of the selection; the handlers only redraw the two
 * icons that change.
 */
#include "features/role/FunctionStrip.h"
#include "core/MultiLang.h"
#include "engine/Sprite.h"
#include "ui/Navigation.h"

namespace {
constexpr float NEXT_ICON_WIDTH = 40; // visible part of the icon after the last complete one
constexpr const char *ICON_NAME = "icon";

void showIcon(Sprite &icon, int function, bool isSelected)
{
	constexpr int DIMMED = 150;
	// The selected icon takes the frame named Normal at full opacity, and the others take
	// Selected, dimmed.
	const char *state = isSelected ? "Normal" : "Selected";
	icon.setFrame(fillPlaceholders("mainUI_%s_%s.png", {getFunctionIconName(function), state}));
	icon.setOpacity(isSelected ? 255 : DIMMED);
}
}

FunctionStrip::FunctionStrip(Node &place, std::vector<int> functions, int perPage, std::function<void(Choice)> onChoice)
	: icons(&List<int>::createIn(place, {.repeat_x = perPage, .extra_width = NEXT_ICON_WIDTH, .create_all_page = true}))
{
	icons->renderItemHandler = [list = icons](ListItem &cell, int function) {
		auto &icon = cell.addNew<Sprite>();
		icon.name = ICON_NAME;
		showIcon(icon, function, cell.get_cell_id() == list->get_selectedIndex());
	};
	icons->clickItemHandler = [list = icons, onChoice](int function, ListTap tap) {
		if(tap.previous) {
			// Cell ids count from 1 and the data from 0, so cell 3 shows the function at index 2.
			const int previousFunction = list->get_data()[tap.previous->get_cell_id() - 1];
			showIcon(*tap.previous->find<Sprite>(ICON_NAME), previousFunction, false);
		}
		showIcon(*tap.cell.find<Sprite>(ICON_NAME), function, true);
		onChoice({tap.cell.get_cell_id(), function, tap.byCode});
	};
	// Comes last, so that both handlers are in place when the list gets its data.
	icons->set_data(std::move(functions));
}
