#include "features/equip/JadeStoneSuiteUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/equip/EquipController.h"
#include "features/role/RoleController.h"
#include "ui/CombatPower.h"
#include "ui/widgets/Palette.h"

std::vector<int> JadeStoneSuiteUI::onPullData()
{
	the<EquipController>().requireJadeStoneSuiteInfo();
	return replyCommandNumbers<SCMD15032>();
}

void JadeStoneSuiteUI::initUI()
{
	infos = &List<Suite>::createIn(node("nodeInfo"),
								   {.repeat_y = 6, .direction = DIRECTION_VERTICAL, .enable_click = false});
	infos->renderItemHandler = [this](ListItem &row, const Suite &suite) { renderJadeStoneSuiteInfoItem(row, suite); };
	Node &place = node("nodeEffect");
	effects = &place.addNew<PageList<Suite>>(
		ListOptions{.width = place.size().width, .height = place.size().height, .align_page = true});
	effects->setHandlers([this](ListItem &page, const Suite &suite) { renderJadeStoneSuiteEffectItem(page, suite); },
						 {});
	effects->listView.pageChangeHandler = [this](int) { updateEffectNode(); };
	const auto turn = [this](int by) {
		if(!checkPageExists(effects->get_cur_page(), by, effects->get_total_page()))
			return;
		by > 0 ? effects->next_page() : effects->prev_page();
		updateEffectNode();
	};
	on("onPrePage", [turn] { turn(-1); });
	on("onNextPage", [turn] { turn(1); });
}

// Turns to the highest active suite. The ids count from 1 without gaps, so an id is also the number of a page.
void JadeStoneSuiteUI::refresh()
{
	std::vector<Suite> suites = the<EquipController>().getJadeStoneSuiteInfo();
	std::sort(suites.begin(), suites.end(), [](auto &a, auto &b) { return a.id < b.id; });
	int awake = 1;
	for(auto &suite : suites)
		if(suite.match)
			awake = suite.id;
	infos->set_data(suites);
	effects->set_data(std::move(suites));
	effects->listView.set_page(awake);
	updateEffectNode();
}

void JadeStoneSuiteUI::renderJadeStoneSuiteInfoItem(ListItem &cell, const Suite &suite)
{
	const JadeStoneSuitRow *row = the<EquipPartCfg>().getJadeStoneSuit(suite.id);
	if(!row)
		return;
	Layout &form = cell.load("ui/jade_stone_suite_info_item");
	form.node("sprOn").setVisible(suite.match);
	form.node("sprOff").setVisible(!suite.match);
	form.node<Label>("ttfTitle").setText(text("equip.jade_stone_suit_title", row->level));
	const Rgb color = colorOnDarkBackground(suite.match ? Color::GREEN : Color::RED);
	for(auto &[name, words] :
		{std::pair("ttfNum", fillPlaceholders("%d/%d", {std::min<int>(suite.up_num, row->num), row->num})),
		 {"ttfState", text("equip.jade_stone_suit_match_" + std::to_string(suite.match))}}) {
		form.node<Label>(name).setText(words);
		form.node<Label>(name).setColor(color);
	}
	std::string gains;
	for(size_t i = 0; i < std::min<size_t>(row->attr_list.size(), 2); i++)
		gains += getBaTypeStr(row->attr_list[i].type) + "+" + std::to_string(row->attr_list[i].value) + " ";
	form.node<Label>("ttfAttr").setText(gains);
}

void JadeStoneSuiteUI::renderJadeStoneSuiteEffectItem(ListItem &page, const Suite &suite)
{
	const auto &role = the<RoleController>();
	Node &place = page.addNew<Node>();
	place.setScale(1.2f);
	place.setY(-0.3f * page.height());
	const auto hero =
		RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(role.get_career(), role.get_gender()).res_id);
	hero->setGraphScale(1.5f);
	hero->updateJadeStoneSuite(suite.id);
	place.add(hero);
}

void JadeStoneSuiteUI::updateEffectNode()
{
	const int page = effects->get_cur_page(), last = effects->get_total_page();
	const JadeStoneSuitRow *row = the<EquipPartCfg>().getJadeStoneSuit(page);
	node<Label>("ttfTitle")
		.setText(row ? text("common.chinese_character_" + std::to_string(row->level)) +
						   text("equip.jade_stone_suit_effect_titile")
					 : "");
	node("btnPrev").setVisible(page > 1);
	// A single page keeps this button, which then reports that there are no more pages.
	node("btnNext").setVisible(page <= 1 || page < last);
}
