#include "features/role/FunctionStrip.h"
#include "core/MultiLang.h"
#include "engine/Sprite.h"
#include "ui/Navigation.h"

namespace {
constexpr float PEEPS_IN = 40; // visible part of the icon after the last complete one
constexpr int UNLIT = 150;
constexpr const char *ICON = "icon";

void show(Sprite &icon, int function, bool chosen)
{
	icon.setFrame(
		fillPlaceholders("mainUI_%s_%s.png", {getFunctionIconName(function), chosen ? "Normal" : "Selected"}));
	icon.setOpacity(chosen ? 255 : UNLIT);
}
}

FunctionStrip::FunctionStrip(Node &place, std::vector<int> functions, int perPage, std::function<void(Choice)> onChoice)
	: icons(&List<int>::createIn(place, {.repeat_x = perPage, .extra_width = PEEPS_IN, .create_all_page = true}))
{
	icons->renderItemHandler = [list = icons](ListItem &cell, int function) {
		auto &icon = cell.addNew<Sprite>();
		icon.name = ICON;
		show(icon, function, cell.get_cell_id() == list->get_selectedIndex());
	};
	icons->clickItemHandler = [list = icons, onChoice](int function, ListTap tap) {
		if(tap.previous)
			show(*tap.previous->find<Sprite>(ICON), list->get_data()[tap.previous->get_cell_id() - 1], false);
		show(*tap.cell.find<Sprite>(ICON), function, true);
		onChoice({tap.cell.get_cell_id(), function, tap.byCode});
	};
	icons->set_data(std::move(functions));
}
