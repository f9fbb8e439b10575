#include "features/expedition/ExpeditionUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ExpeditionCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/expedition/ExpeditionAboutUI.h"
#include "features/expedition/ExpeditionBarrierUI.h"
#include "features/expedition/ExpeditionBoxRewardUI.h"
#include "features/expedition/ExpeditionController.h"
#include "features/general/GeneralController.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int PER_PAGE = 5, SWEEPS_FROM_VIP = 7;
constexpr int HERE = 203, BOX = 1604, FLASH = 1407; // ids of effects
constexpr float ABOVE = 60, BELOW = -50;
constexpr Rgb HELD{150, 150, 150}, CLOSED{200, 200, 200};

int getPageOfBarrier(int barrier)
{
	return (barrier - 1) / PER_PAGE + 1;
}

bool hasUnopenedBox(int fromPage, int toPage)
{
	return std::ranges::any_of(the<ExpeditionCfg>().all(), [=](auto &it) {
		const bool there = it.second.page >= fromPage && it.second.page <= toPage;
		return there &&
			   expedition().get_barrier_info(it.first).reward_state == ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	});
}

Vec2 getMapPosition(const ExpeditionRow &row)
{
	return {float(row.entry_x), float(row.entry_y)};
}

std::string getEntryPicture(const ExpeditionRow &row)
{
	const std::string frame = row.entry_img + ".png";
	if(the<Frames>().find(frame))
		return frame;
	ccerr("can't get spriteframe by name %s", frame);
	return "jinrufuben_zhongcheng.png";
}
}

std::vector<int> ExpeditionUI::onPullData()
{
	the<GeneralController>().query_info();
	expedition().query_info();
	return replyCommandNumbers<SCMD12580, SCMD13500>();
}

void ExpeditionUI::initUI()
{
	pages = &List<int>::createIn(node("nodeList"), {.enable_click = false, .align_page = true});
	autoDisablePageButtons(*pages, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	pages->renderItemHandler = [this](ListItem &cell, int page) { renderPage(cell, page); };
	pages->pageChangeHandler = [this](int) { markPagesWithBoxes(); };
	onButton("menuItemPrevPage", [this] { pages->prev_page(); });
	onButton("menuItemNextPage", [this] { pages->next_page(); });
	onButton("menuItemOpenMyGeneral", [] { the<Screens>().show("GeneralUI"); });
	onButton("menuItemReset", [] {
		showAlert(
			AlertOKCancel{.content = text("expedition.reset_confirm"), .okCallback = [] { expedition().reset(); }});
	});
	onButton("menuItemSweep", [] { expedition().sweep(); });
	onButton("menuItemShowInfo", [] { ExpeditionAboutUI::showDlg(); });
	showGeneralFigure();
	refreshOnReplies<SCMD12581, SCMD12585>();
	keepSubscription(
		the<Event>().Register(ON_EXPEDITION_BOX_REWARD_TAKEN,
							  [this](int barrier, const RewardItems &rewards) { onBoxOpened(barrier, rewards); }));
}

// Turns to another page only after a victory or a reset: the player may be looking at a different page.
void ExpeditionUI::refresh()
{
	std::vector<int> all;
	for(int page = 1; page <= the<ExpeditionCfg>().get_total_page(); page++)
		all.push_back(page);
	pages->set_data(all);
	if(const int next = expedition().getCurrentBarrier(); std::exchange(current, next) != next)
		pages->set_page(getPageOfBarrier(next));
	markPagesWithBoxes();
	node<Label>("ttfResetTimes").setText(std::to_string(expedition().get_reset_times()));
	showSweepButton();
}

// Shows the general who fights beside the hero, otherwise the player's first general.
void ExpeditionUI::showGeneralFigure()
{
	const auto &generals = the<GeneralController>();
	const auto &won = generals.get_general_data().general_infos;
	const GeneralInfo *first = won.empty() ? nullptr : &won.begin()->second;
	const GeneralInfo *his = generals.get_on_camp_general() ? generals.get_on_camp_general() : first;
	const GeneralRow *row = his ? the<GeneralCfg>().get(his->base_id) : nullptr;
	const MonsterRow *body = row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
	if(!body)
		return;
	const auto figure = RoleGraph::create(body->res_id);
	figure->turnLeft();
	node("nodeGeneral").add(figure);
}

// Marks the page buttons if unopened boxes are on other pages.
void ExpeditionUI::markPagesWithBoxes()
{
	const int page = pages->get_cur_page();
	node("sprPrevWaits").setVisible(hasUnopenedBox(1, page - 1));
	node("sprNextWaits").setVisible(hasUnopenedBox(page + 1, pages->get_total_page()));
}

void ExpeditionUI::showSweepButton()
{
	const int last = expedition().get_max_sweep_barrier();
	node("nodeSweep").setVisible(the<RoleController>().get_vip() >= SWEEPS_FROM_VIP);
	node<MenuItem>("btnSweep").setEnabled(last > 0);
	node<Label>("ttfSweep")
		.setText(last > 0 ? text("expedition.sweep_barrier", last) : text("expedition.no_sweep_barrier"));
}

// ---------------------------------------------------------------- a page

void ExpeditionUI::renderPage(ListItem &cell, int number)
{
	cell.addNew<Sprite>("ui/yuanzhengditu.jpg").stretchTo({cell.width(), cell.height()});
	auto &page = cell.addNew<Node>();
	page.setPosition(-cell.width() / 2, -cell.height() / 2);
	const ExpeditionRow *before = nullptr;
	int place = 0;
	for(const ExpeditionRow *row : the<ExpeditionCfg>().get_barriers_by_page(number)) {
		place++;
		if(before)
			for(Vec2 dot : getPathDots(getMapPosition(*before), getMapPosition(*row), place)) {
				auto &mark = page.addNew<Sprite>("jinrufuben_baidian.png");
				mark.setPosition(dot);
				mark.setDepth(-1);
			}
		placeBarrier(page, *row);
		before = row;
	}
}

void ExpeditionUI::placeBarrier(Node &page, const ExpeditionRow &row)
{
	const int now = expedition().getCurrentBarrier();
	switch(expedition().get_barrier_info(row.id).reward_state) {
	case ExpeditionReward::REWARD_STATE_NO_REWARD: placeBarrierButton(page, row, row.id == now, row.id > now); break;
	case ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE: placeRewardBox(page, row, false); break;
	case ExpeditionReward::REWARD_STATE_REWARD_TOKEN: placeRewardBox(page, row, true); break;
	}
	if(row.id == now) {
		const auto here = SceneEffect::create(HERE, {.removes = false});
		here->setPosition(getMapPosition(row) + Vec2{0, ABOVE});
		page.add(here);
	}
	const auto name = std::make_shared<Label>(row.name, TextStyle{.size = 18});
	auto &plate = page.addNew<Panel>("common_plate_full.png", Size{name->size().width + 32, 32});
	for(Node *it : {static_cast<Node *>(&plate), static_cast<Node *>(name.get())})
		it->setPosition(getMapPosition(row) + Vec2{0, BELOW});
	page.add(name);
}

void ExpeditionUI::placeBarrierButton(Node &page, const ExpeditionRow &row, bool isNext, bool closed)
{
	auto &sign = page.addNew<Sprite>(getEntryPicture(row));
	sign.setPosition(getMapPosition(row));
	auto &button = sign.addNew<MenuItem>();
	button.name = "barrier" + std::to_string(row.id);
	button.setSize(sign.size());
	button.setPosition(sign.bounds().middle());
	button.setEnabled(!closed);
	button.onTap = [id = row.id](int, MenuItem &) { ExpeditionBarrierUI::showDlg(id, false); };
	button.everyFrame([&sign, &button](double) {
		sign.setColor(!button.isEnabled() ? CLOSED : button.isPressed() ? HELD : Color::WHITE);
	});
	if(isNext)
		entry = button.weak_from_this();
}

void ExpeditionUI::placeRewardBox(Node &page, const ExpeditionRow &row, bool open)
{
	constexpr Size REACH{100, 90};
	const auto chest = SceneEffect::create(BOX, {.removes = false, .movement = open ? "open" : "idle"});
	chest->setPosition(getMapPosition(row));
	page.add(chest);
	auto &tap = page.addNew<MenuItem>();
	tap.name = "box" + std::to_string(row.id);
	tap.setSize(REACH);
	tap.setPosition(getMapPosition(row));
	tap.onTap = [this, id = row.id, open](int, MenuItem &) {
		if(opening)
			return;
		if(open)
			ExpeditionBarrierUI::showDlg(id, true);
		else
			expedition().take_barrier_reward(id);
	};
	if(!open)
		box = tap.weak_from_this();
}

// Without generals the player can't form a team, so the tutorial doesn't lead to a barrier.
Node *ExpeditionUI::findTutorialTarget(const std::string &what)
{
	const auto &won = the<GeneralController>().get_general_data().general_infos;
	if(what == "nobodyFights") // no general fights beside the hero
		return std::ranges::any_of(won, [](auto &it) { return it.second.fight == 1; }) ? nullptr : &node("btnGenerals");
	return what == "box" ? box.lock().get() : won.empty() ? nullptr : entry.lock().get();
}

// ---------------------------------------------------------------- a box

// Shows the rewards. Then turns to the current barrier's page, unless the shown page has another unopened box.
void ExpeditionUI::onBoxOpened(int barrier, const RewardItems &rewards)
{
	refresh();
	opening = true;
	Node &place = node("nodeFlash");
	place.removeChildren();
	const auto then = whileAlive(place, [=, this] {
		opening = false;
		ExpeditionBoxRewardUI::showDlg(barrier, rewards);
		if(!hasUnopenedBox(pages->get_cur_page(), pages->get_cur_page()))
			pages->set_page(getPageOfBarrier(current), true);
	});
	const auto flash = SceneEffect::create(FLASH, {.removes = false, .onEnded = then});
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier))
		flash->setPosition(getMapPosition(*row));
	place.add(flash);
}
