/*
 * Shows the jade stone suites in two views, both filled from one sorted copy of the controller's
 * data: a vertical list with the progress of each suite, and pages that each show the player's
 * hero with one suite. Pulling data sends the request, and refresh() fills both views and then
 * picks a page. The title and the arrows belong to the current page, so updateEffectNode() has to
 * run after a page change from the list, from an arrow or from a refresh. Rows and title look up
 * the fixed numbers of a suite by its id.
 */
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
	return replyCommandNumbers<JadeSuits>();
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

	const auto turnPage = [this](int step) {
		// A refused turn must end here, before the list moves and the title is rewritten.
		if(!beginPageTurn(effects->get_cur_page(), step, effects->get_total_page()))
			return;
		if(step > 0)
			effects->next_page();
		else
			effects->prev_page();
		updateEffectNode();
	};
	on("onPrePage", [turnPage] { turnPage(-1); });
	on("onNextPage", [turnPage] { turnPage(1); });
}

// Turns to the highest active suite. The ids count from 1 without gaps, so an id is also the number of a page.
void JadeStoneSuiteUI::refresh()
{
	std::vector<Suite> suites = the<EquipController>().getJadeStoneSuiteInfo();
	std::sort(suites.begin(), suites.end(), [](auto &a, auto &b) { return a.id < b.id; });

	// The last match wins, which is the highest one only because the suites are sorted. If 1 and 2
	// match and 3 doesn't, this gives 2. Without a match it stays 1, the first page.
	int highestActive = 1;
	for(auto &suite : suites)
		if(suite.match)
			highestActive = suite.id;

	// The list gets a copy, since the pages take over the vector afterwards.
	infos->set_data(suites);
	effects->set_data(std::move(suites));
	effects->listView.set_page(highestActive);
	updateEffectNode();
}

void JadeStoneSuiteUI::renderJadeStoneSuiteInfoItem(ListItem &cell, const Suite &suite)
{
	constexpr size_t MOST_ATTRIBUTES = 2;
	const JadeStoneSuitRow *row = the<EquipPartCfg>().getJadeStoneSuit(suite.id);
	if(!row)
		return;

	Layout &form = cell.load("ui/jade_stone_suite_info_item");
	form.node("sprOn").setVisible(suite.match);
	form.node("sprOff").setVisible(!suite.match);
	form.node<Label>("ttfTitle").setText(text("equip.jade_stone_suit_title", row->level));

	const Rgb color = colorOnDarkBackground(suite.match ? Color::GREEN : Color::RED);
	// Surplus stones aren't counted: 7 stones for a suite that needs 5 show as 5/5.
	const int countedStones = std::min<int>(suite.up_num, row->num);
	form.node<Label>("ttfNum").setText(fillPlaceholders("%d/%d", {countedStones, row->num}));
	form.node<Label>("ttfNum").setColor(color);
	// The bool becomes 0 or 1, so two texts exist, with keys that end in _0 and _1.
	form.node<Label>("ttfState").setText(text("equip.jade_stone_suit_match_" + std::to_string(suite.match)));
	form.node<Label>("ttfState").setColor(color);

	std::string gains;
	for(size_t i = 0; i < std::min(row->attr_list.size(), MOST_ATTRIBUTES); i++)
		gains += getBaTypeStr(row->attr_list[i].type) + "+" + std::to_string(row->attr_list[i].value) + " ";
	form.node<Label>("ttfAttr").setText(gains);
}

void JadeStoneSuiteUI::renderJadeStoneSuiteEffectItem(ListItem &page, const Suite &suite)
{
	Node &place = page.addNew<Node>();
	place.setScale(1.2f);
	place.setY(-0.3f * page.height());

	const auto &role = the<RoleController>();
	const auto &look = the<RoleTpltCfg>().getByCareerGender(role.get_career(), role.get_gender());
	const auto hero = RoleGraph::create(look.res_id);
	hero->setGraphScale(1.5f);
	// Uses the id of the page's suite without looking at `match`, so the hero also shows suites
	// that aren't active yet.
	hero->updateJadeStoneSuite(suite.id);
	place.add(hero);
}

void JadeStoneSuiteUI::updateEffectNode()
{
	const int page = effects->get_cur_page(), lastPage = effects->get_total_page();
	const JadeStoneSuitRow *row = the<EquipPartCfg>().getJadeStoneSuit(page);
	std::string title;
	if(row)
		title = text("common.chinese_character_" + std::to_string(row->level)) +
				text("equip.jade_stone_suit_effect_titile");
	node<Label>("ttfTitle").setText(title);

	// With three pages, page 1 shows only the next button, page 2 shows both, and page 3 only the
	// previous one.
	node("btnPrev").setVisible(page > 1);
	// A single page keeps this button, which then reports that there are no more pages.
	node("btnNext").setVisible(page <= 1 || page < lastPage);
}
