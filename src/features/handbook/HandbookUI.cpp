/*
 * Fills three tabs with rows from the handbook's tables and leads the player to the matching
 * functions. Opening the screen requests the progress from the server, and the power page combines
 * that reply with its table rows. The level and resource pages need only their tables. A tap on a
 * power row first opens an alert with details, whose button goes on to the function, while a level
 * row goes there directly. Lists and click handlers hold pointers or references to table rows, so
 * the tables must stay unchanged while the screen is open.
 */
#include "features/handbook/HandbookUI.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/HandbookCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/handbook/HandbookController.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/Navigation.h"
#include "ui/NodeTools.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"
#include <cmath>

namespace {
// Fills a page with all rows of a table, sorted by id.
template <class Row, class Render> void fillPage(Node &place, const std::map<int, Row> &table, Render render)
{
	constexpr int VISIBLE_ROWS = 3;
	constexpr float EXTRA_HEIGHT = 60; // shows a part of the next row
	auto &list = List<const Row *>::createIn(place, {.repeat_y = VISIBLE_ROWS,
													 .direction = DIRECTION_VERTICAL,
													 .enable_click = false,
													 .extra_height = EXTRA_HEIGHT});
	list.renderItemHandler = [render](ListItem &cell, const Row *row) { render(cell, *row); };

	// The list gets addresses of rows in the table, not copies. This is why the table is passed by
	// reference and has to outlive the list.
	std::vector<const Row *> rows;
	for(auto &[id, row] : table)
		rows.push_back(&row);
	list.set_data(std::move(rows));
}

void showFunctionIcon(Sprite &icon, int function)
{
	const std::string frame = std::string("mainUI_") + getFunctionIconName(function) + "_Normal.png";
	// If no such picture is loaded, the icon keeps the frame from its layout.
	if(the<Frames>().find(frame))
		icon.setFrame(frame);
}

ScreenArg parseScreenArg(const std::string &params)
{
	// The text \"12\" gives the number 12. Text that doesn't begin with a number gives 0, while
	// empty text gives the default argument.
	return params.empty() ? ScreenArg() : ScreenArg{.number = std::atoi(params.c_str())};
}

void showWhyClosed(int function)
{
	const OpenFunctionRow *row = the<OpenFunctionCfg>().get(function);
	// The level is named only if the table has one. A missing row or an opening level of 0 gets
	// the general message.
	if(row && row->open_lv > 0)
		showFailMsg(text("common.function_open_by_lv", row->name, row->open_lv));
	else
		showFailMsg(text("handbook.function_not_open"));
}

// Wide icons are shown smaller.
float getLevelIconScale(float width)
{
	// Both limits are exclusive: a width of 121 is scaled by 0.7 to about 85, 120 by 0.9 to 108,
	// and 100 stays as it is.
	if(width > 120)
		return 0.7f;
	return width > 100 ? 0.9f : 1;
}
}

std::vector<int> HandbookUI::onPullData()
{
	the<HandbookController>().requestHandbookInfo();
	// These are the numbers of the reply to the request just sent.
	return replyCommandNumbers<HandbookProgress>();
}

void HandbookUI::initUI()
{
	const auto titles = nodes<Label>({"tabPowerTitle", "tabLevelTitle", "tabResTitle"});
	// The titles are captured by value, because the handler is still called after initUI has
	// returned.
	const auto lightenTitle = [titles](int selectedTab, int) { // the selected tab is dark
		constexpr Rgb LIGHT_COLOR{0xFF, 0xF3, 0xD2};
		// Tabs are counted from 1, but the titles from 0.
		titles[selectedTab - 1]->setColor(LIGHT_COLOR);
	};
	Tab({.items = nodes<MenuItem>({"tabPower", "tabLevel", "tabRes"}),
		 .labels = titles,
		 .views = nodes({"nodePowerList", "nodeLevelList", "nodeResList"}),
		 .clickHandler = lightenTitle});

	const auto &table = the<HandbookCfg>();
	fillPage(node("nodePowerList"), table.getPowerCfg(), [this](auto &cell, auto &row) { renderPowerItem(cell, row); });
	fillPage(node("nodeLevelList"), table.getLevelCfg(), [this](auto &cell, auto &row) { renderLevelItem(cell, row); });
	fillPage(node("nodeResList"), table.getResCfg(), [this](auto &cell, auto &row) { renderResItem(cell, row); });
}

void HandbookUI::renderPowerItem(ListItem &cell, const HandbookPowerRow &row)
{
	// Whether the function is open is checked at the tap, not when the row is drawn, so a function
	// that opens meanwhile works without a redraw.
	const auto showDetail = withClickSound([this, &row] {
		if(the<RoleController>().is_function_open(row.function_id))
			checkPowerDetail(row);
		else
			showWhyClosed(row.function_id);
	});
	Layout &layout = cell.load("ui/target/handbookPowerListItem", {{"onBtnCheck", showDetail}});
	showFunctionIcon(layout.node<Sprite>("sprIcon"), row.function_id);
	layout.node<Label>("labelTitle").setText(row.function_name);

	float progressPercent = 0;
	int64_t progress = 0;
	const auto *info = the<HandbookController>().getHandbookPowerInfoById(row.id);
	// Without an entry from the server, or with a maximum of 0, the row shows an empty bar and 0.
	// The check also prevents a division by zero.
	if(info && info->max_value > 0) {
		// Only the bar is limited. With a value of 250, a maximum of 200 and a factor of 10, the
		// bar stops at 100 percent, but the label shows 2500.
		progressPercent = std::clamp(info->my_value * 100.f / info->max_value, 0.f, 100.f);
		progress = std::llround(info->my_value * row.factor);
	}
	layout.node<Gauge>("sprProgress").setPercent(progressPercent);
	layout.node<Label>("labelProgress").setText(std::to_string(progress));
}

void HandbookUI::checkPowerDetail(const HandbookPowerRow &row)
{
	const auto layout = Layout::load("ui/alert/handbookPowerDetail");
	showFunctionIcon(layout->node<Sprite>("sprIcon"), row.function_id);
	layout->node<Label>("labelTitle").setText(row.function_name);
	layout->node<Label>("labelDesc").setText(row.desc);
	onClick(*layout, "onBtnReturn", [] { hideAlert(); });
	onClick(*layout, "onBtnGo", [&row] {
		// The alert is closed first, so that it doesn't cover the screen that opens next.
		hideAlert();
		goToFunction(row.function_id, parseScreenArg(row.params));
	});
	showAlert(std::make_shared<Alert>(layout));
}

void HandbookUI::renderLevelItem(ListItem &cell, const HandbookLevelRow &row)
{
	const auto openFunction = withClickSound([&row] { goToFunction(row.function_id, parseScreenArg(row.params)); });
	Layout &layout = cell.load("ui/target/handbookLevelListItem", {{"onBtnGo", openFunction}});
	auto &icon = layout.node<Sprite>("sprIcon");
	const std::string frame = row.function_icon + ".png";
	if(the<Frames>().find(frame)) {
		// The frame is set before the scale, because the scale depends on the width of the new
		// picture.
		icon.setFrame(frame);
		icon.setScale(getLevelIconScale(icon.size().width));
	}
	layout.node<Label>("labelDesc").setText(row.desc);
}

void HandbookUI::renderResItem(ListItem &cell, const HandbookResRow &row)
{
	// The same column holds ids of goods and of currencies, and the goods table decides: an id
	// found there is treated as goods.
	const bool isGoods = the<GoodsCfg>().get(row.res_type); // otherwise a currency
	Layout &layout = cell.load("ui/target/handbookResListItem");
	layout.node("nodeIcon").add(isGoods ? createGoodIcon(row.res_type) : createCurrencyIcon(row.res_type));
	layout.node<Label>("labelTitle").setText(row.res_name);
	layout.node<Label>("labelDesc").setText(row.desc);
}
