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
constexpr int ROWS = 3;
constexpr float EXTRA = 60;
constexpr Rgb LIT{0xFF, 0xF3, 0xD2};

// Fills a page with all rows of a table, sorted by id.
template <class Row, class Render> void fillPage(Node &place, const std::map<int, Row> &table, Render render)
{
	auto &list = List<const Row *>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false, .extra_height = EXTRA});
	list.renderItemHandler = [render](ListItem &cell, const Row *row) { render(cell, *row); };
	std::vector<const Row *> rows;
	for(auto &[id, row] : table)
		rows.push_back(&row);
	list.set_data(std::move(rows));
}

void showFunctionIcon(Sprite &on, int function)
{
	const std::string frame = std::string("mainUI_") + getFunctionIconName(function) + "_Normal.png";
	if(the<Frames>().find(frame))
		on.setFrame(frame);
}

ScreenArg parseScreenArg(const std::string &params)
{
	return params.empty() ? ScreenArg() : ScreenArg{.number = std::atoi(params.c_str())};
}

void showWhyClosed(int function)
{
	const OpenFunctionRow *row = the<OpenFunctionCfg>().get(function);
	showFailMsg(row && row->open_lv > 0 ? text("common.function_open_by_lv", row->name, row->open_lv)
										: text("handbook.function_not_open"));
}
}

std::vector<int> HandbookUI::onPullData()
{
	the<HandbookController>().requestHandbookInfo();
	return replyCommandNumbers<SCMD13005>();
}

void HandbookUI::initUI()
{
	const auto titles = nodes<Label>({"tabPowerTitle", "tabLevelTitle", "tabResTitle"});
	Tab({.items = nodes<MenuItem>({"tabPower", "tabLevel", "tabRes"}),
		 .labels = titles,
		 .views = nodes({"nodePowerList", "nodeLevelList", "nodeResList"}),
		 // The selected tab is dark, so its title needs a light colour.
		 .clickHandler = [titles](int tab, int) { titles[tab - 1]->setColor(LIT); }});
	const auto &table = the<HandbookCfg>();
	fillPage(node("nodePowerList"), table.getPowerCfg(), [this](auto &cell, auto &row) { renderPowerItem(cell, row); });
	fillPage(node("nodeLevelList"), table.getLevelCfg(), [this](auto &cell, auto &row) { renderLevelItem(cell, row); });
	fillPage(node("nodeResList"), table.getResCfg(), [this](auto &cell, auto &row) { renderResItem(cell, row); });
}

void HandbookUI::renderPowerItem(ListItem &cell, const HandbookPowerRow &row)
{
	Layout &form =
		cell.load("ui/target/handbookPowerListItem", {{"onBtnCheck", withClickSound([this, &row] {
														   if(the<RoleController>().is_function_open(row.function_id))
															   checkPowerDetail(row);
														   else
															   showWhyClosed(row.function_id);
													   })}});
	showFunctionIcon(form.node<Sprite>("sprIcon"), row.function_id);
	form.node<Label>("labelTitle").setText(row.function_name);
	const auto *info = the<HandbookController>().getHandbookPowerInfoById(row.id);
	const bool known = info && info->max_value > 0;
	form.node<Gauge>("sprProgress")
		.setPercent(known ? std::clamp(info->my_value * 100.f / info->max_value, 0.f, 100.f) : 0);
	form.node<Label>("labelProgress").setText(std::to_string(known ? std::llround(info->my_value * row.factor) : 0));
}

void HandbookUI::checkPowerDetail(const HandbookPowerRow &row)
{
	const auto form = Layout::load("ui/alert/handbookPowerDetail");
	showFunctionIcon(form->node<Sprite>("sprIcon"), row.function_id);
	form->node<Label>("labelTitle").setText(row.function_name);
	form->node<Label>("labelDesc").setText(row.desc);
	onClick(*form, "onBtnReturn", [] { hideAlert(); });
	onClick(*form, "onBtnGo", [&row] {
		hideAlert();
		goToFunction(row.function_id, parseScreenArg(row.params));
	});
	showAlert(std::make_shared<Alert>(form));
}

void HandbookUI::renderLevelItem(ListItem &cell, const HandbookLevelRow &row)
{
	Layout &form =
		cell.load("ui/target/handbookLevelListItem",
				  {{"onBtnGo", withClickSound([&row] { goToFunction(row.function_id, parseScreenArg(row.params)); })}});
	auto &icon = form.node<Sprite>("sprIcon");
	if(the<Frames>().find(row.function_icon + ".png")) {
		icon.setFrame(row.function_icon + ".png");
		const float width = icon.size().width;
		icon.setScale(width > 120 ? 0.7f : width > 100 ? 0.9f : 1);
	}
	form.node<Label>("labelDesc").setText(row.desc);
}

void HandbookUI::renderResItem(ListItem &cell, const HandbookResRow &row)
{
	Layout &form = cell.load("ui/target/handbookResListItem");
	form.node("nodeIcon")
		.add(the<GoodsCfg>().get(row.res_type) ? createGoodIcon(row.res_type) : createCurrencyIcon(row.res_type));
	form.node<Label>("labelTitle").setText(row.res_name);
	form.node<Label>("labelDesc").setText(row.desc);
}
