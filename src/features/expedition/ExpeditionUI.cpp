/*
 * Draws the expedition's map as a list of pages and keeps it in step with the controller's
 * progress. refresh() gives the list its page numbers, and the list calls renderPage() for the
 * cells, which places a button or a reward box for each barrier. Tapping a closed box only sends a
 * request; the event about the taken reward then leads to onBoxOpened(), which redraws the map,
 * plays an effect and shows the rewards. shownBarrier lets refresh() notice progress, and
 * isOpeningBox blocks the boxes while the effect plays.
 */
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
constexpr int BARRIERS_PER_PAGE = 5;
constexpr int VIP_FOR_SWEEPS = 7;
constexpr bool PASSED = true, NOT_PASSED = false;
constexpr int CURRENT_BARRIER_EFFECT = 203, BOX_EFFECT = 1604, OPENED_BOX_EFFECT = 1407;
constexpr Rgb PRESSED_COLOR{150, 150, 150}, CLOSED_COLOR{200, 200, 200};

// Barriers and pages count from 1, so barriers 1 to 5 give page 1 and barrier 6 gives (6 - 1) / 5
// + 1 = 2. The result must agree with the `page` column of the table, which decides where a
// barrier is drawn.
int getPageOfBarrier(int barrier)
{
	return (barrier - 1) / BARRIERS_PER_PAGE + 1;
}

// Both ends of the range are included. If fromPage is greater than toPage, no row matches and the
// result is false.
bool hasUnopenedBox(int fromPage, int toPage)
{
	return std::ranges::any_of(the<ExpeditionCfg>().all(), [=](auto &entry) {
		const auto &[barrier, row] = entry;
		const bool isOnThesePages = row.page >= fromPage && row.page <= toPage;
		return isOnThesePages &&
			   expedition().get_barrier_info(barrier).reward_state == ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	});
}

Vec2 getMapPosition(const ExpeditionRow &row)
{
	return {float(row.entry_x), float(row.entry_y)};
}

std::string getEntryPicture(const ExpeditionRow &row)
{
	const std::string frame = row.entry_img + ".png";
	// A wrong picture name in the table leaves the barrier visible and usable, with a default
	// picture and a log entry.
	if(the<Frames>().find(frame))
		return frame;
	ccerr("can't get spriteframe by name %s", frame);
	return "jinrufuben_zhongcheng.png";
}
}

std::vector<int> ExpeditionUI::onPullData()
{
	// The map needs both replies: the progress for the barriers, and the generals for the figure
	// and the tutorial.
	the<GeneralController>().query_info();
	expedition().query_info();
	return replyCommandNumbers<ExpeditionProgress, GeneralList>();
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

	// Called once, here and not in refresh(), because each call adds another figure to the node.
	showGeneralFigure();
	refreshOnReplies<ExpeditionReset, ExpeditionSwept>();
	keepSubscription(
		the<Event>().Register(ON_EXPEDITION_BOX_REWARD_TAKEN,
							  [this](int barrier, const RewardItems &rewards) { onBoxOpened(barrier, rewards); }));
}

// Turns to another page only after a victory or a reset: the player may be looking at a different page.
void ExpeditionUI::refresh()
{
	std::vector<int> pageNumbers;
	for(int page = 1; page <= the<ExpeditionCfg>().get_total_page(); page++)
		pageNumbers.push_back(page);
	// The list needs its pages before set_page() can turn to one. New data also makes it render
	// the barriers with their current states.
	pages->set_data(pageNumbers);

	const int newBarrier = expedition().getCurrentBarrier();
	// shownBarrier starts at 0, which is no barrier's number, so the first refresh turns to the
	// current barrier's page.
	const bool hasChanged = newBarrier != shownBarrier;
	shownBarrier = newBarrier;
	if(hasChanged)
		pages->set_page(getPageOfBarrier(newBarrier));

	markPagesWithBoxes();
	node<Label>("ttfResetTimes").setText(std::to_string(expedition().get_reset_times()));
	showSweepButton();
}

// Shows the general who fights beside the hero, otherwise the player's first general.
void ExpeditionUI::showGeneralFigure()
{
	const auto &ownGenerals = the<GeneralController>().get_general_data().general_infos;
	const GeneralInfo *general = the<GeneralController>().get_on_camp_general();
	if(!general && !ownGenerals.empty())
		general = &ownGenerals.begin()->second;

	const GeneralRow *generalRow = general ? the<GeneralCfg>().get(general->base_id) : nullptr;
	const MonsterRow *monsterRow = generalRow ? the<MonsterCfg>().get(generalRow->monster_id) : nullptr;
	if(!monsterRow)
		return;
	const auto figure = RoleGraph::create(monsterRow->res_id);
	figure->turnLeft();
	node("nodeGeneral").add(figure);
}

// Marks the page buttons if unopened boxes are on other pages.
void ExpeditionUI::markPagesWithBoxes()
{
	const int page = pages->get_cur_page();
	// On page 1 the range is 1 to 0, and on the last page the next range starts after the end.
	// Both are empty, so no mark appears there.
	node("sprPrevWaits").setVisible(hasUnopenedBox(1, page - 1));
	node("sprNextWaits").setVisible(hasUnopenedBox(page + 1, pages->get_total_page()));
}

void ExpeditionUI::showSweepButton()
{
	// A result of 0 means that no barrier can be swept. The VIP level decides whether the button
	// is seen at all, and this number whether it can be pressed.
	const int lastBarrier = expedition().get_max_sweep_barrier();
	const bool canSweep = lastBarrier > 0;
	node("nodeSweep").setVisible(the<RoleController>().get_vip() >= VIP_FOR_SWEEPS);
	node<MenuItem>("btnSweep").setEnabled(canSweep);
	node<Label>("ttfSweep")
		.setText(canSweep ? text("expedition.sweep_barrier", lastBarrier) : text("expedition.no_sweep_barrier"));
}

// ---------------------------------------------------------------- a page

void ExpeditionUI::renderPage(ListItem &cell, int pageNumber)
{
	cell.addNew<Sprite>("ui/yuanzhengditu.jpg").stretchTo({cell.width(), cell.height()});
	auto &page = cell.addNew<Node>();
	// The cell's origin is its middle, but the table's positions count from the lower left corner.
	// This node moves the origin there, so that children can use the positions unchanged.
	page.setPosition(-cell.width() / 2, -cell.height() / 2);

	const ExpeditionRow *previousRow = nullptr;
	int position = 0;
	for(const ExpeditionRow *row : the<ExpeditionCfg>().get_barriers_by_page(pageNumber)) {
		// Counts from 1, so the first path on a page, which leads to the second barrier, is
		// requested with position 2.
		position++;
		if(previousRow)
			for(Vec2 dot : getPathDots(getMapPosition(*previousRow), getMapPosition(*row), position)) {
				auto &dotSprite = page.addNew<Sprite>("jinrufuben_baidian.png");
				dotSprite.setPosition(dot);
				// Puts the dots beneath the barriers' signs and boxes, which are also children of
				// the page.
				dotSprite.setDepth(-1);
			}
		placeBarrier(page, *row);
		previousRow = row;
	}
}

void ExpeditionUI::placeBarrier(Node &page, const ExpeditionRow &row)
{
	constexpr float MARK_ABOVE = 60, PLATE_BELOW = 50;
	constexpr float PLATE_MARGINS = 32, PLATE_HEIGHT = 32;
	// The reward state also tells whether the barrier is passed: without a reward it still has its
	// fight button, and afterwards it shows a box, closed until the reward is taken.
	switch(expedition().get_barrier_info(row.id).reward_state) {
	case ExpeditionReward::REWARD_STATE_NO_REWARD: placeBarrierButton(page, row); break;
	case ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE: placeRewardBox(page, row, BoxState::closed); break;
	case ExpeditionReward::REWARD_STATE_REWARD_TOKEN: placeRewardBox(page, row, BoxState::open); break;
	}

	if(row.id == expedition().getCurrentBarrier()) {
		const auto mark = SceneEffect::create(CURRENT_BARRIER_EFFECT, {.removes = false});
		mark->setPosition(getMapPosition(row) + Vec2{0, MARK_ABOVE});
		page.add(mark);
	}

	// The label comes first because the plate's width depends on it: a name 80 wide gets a plate
	// of 112. It is added to the page after the plate, so that it is drawn over it.
	const auto name = std::make_shared<Label>(row.name, TextStyle{.size = 18});
	const Size plateSize{name->size().width + PLATE_MARGINS, PLATE_HEIGHT};
	auto &plate = page.addNew<Panel>("common_plate_full.png", plateSize);
	const Vec2 platePosition = getMapPosition(row) - Vec2{0, PLATE_BELOW};
	plate.setPosition(platePosition);
	name->setPosition(platePosition);
	page.add(name);
}

void ExpeditionUI::placeBarrierButton(Node &page, const ExpeditionRow &row)
{
	auto &sign = page.addNew<Sprite>(getEntryPicture(row));
	sign.setPosition(getMapPosition(row));

	const int currentBarrier = expedition().getCurrentBarrier();
	auto &button = sign.addNew<MenuItem>();
	button.name = "barrier" + std::to_string(row.id);
	button.setSize(sign.size());
	button.setPosition(sign.bounds().middle());
	// Compares ids, so the ids must rise in the order in which the barriers are played. Barriers
	// after the current one stay closed.
	button.setEnabled(row.id <= currentBarrier);
	button.onTap = [id = row.id](int, MenuItem &) { ExpeditionBarrierUI::showDlg(id, NOT_PASSED); };

	// The button has no picture of its own, so its state is shown by the colour of the sign
	// beneath it. The sign is the button's parent.
	button.everyFrame([&sign, &button](double) {
		if(!button.isEnabled())
			sign.setColor(CLOSED_COLOR);
		else
			sign.setColor(button.isPressed() ? PRESSED_COLOR : Color::WHITE);
	});

	// A weak pointer, because the list owns the page and can discard it when it renders again.
	if(row.id == currentBarrier)
		currentBarrierButton = button.weak_from_this();
}

void ExpeditionUI::placeRewardBox(Node &page, const ExpeditionRow &row, BoxState state)
{
	constexpr Size BUTTON_SIZE{100, 90};
	const bool isOpen = state == BoxState::open;
	const auto box = SceneEffect::create(BOX_EFFECT, {.removes = false, .movement = isOpen ? "open" : "idle"});
	box->setPosition(getMapPosition(row));
	page.add(box);

	auto &button = page.addNew<MenuItem>();
	button.name = "box" + std::to_string(row.id);
	button.setSize(BUTTON_SIZE);
	button.setPosition(getMapPosition(row));
	// isOpen is fixed when the box is rendered. After the reward is taken, the page must be
	// rendered again before a tap leads to the barrier's screen instead of another request.
	button.onTap = [this, id = row.id, isOpen](int, MenuItem &) {
		if(isOpeningBox)
			return;
		if(isOpen)
			ExpeditionBarrierUI::showDlg(id, PASSED);
		else
			expedition().take_barrier_reward(id);
	};

	if(!isOpen)
		closedBoxButton = button.weak_from_this();
}

// Without generals the player can't form a team, so the tutorial doesn't lead to a barrier.
Node *ExpeditionUI::findTutorialTarget(const std::string &what)
{
	const auto &ownGenerals = the<GeneralController>().get_general_data().general_infos;
	if(what == "nobodyFights") {
		const bool fightsBesideHero = std::ranges::any_of(ownGenerals, [](auto &it) { return it.second.fight == 1; });
		return fightsBesideHero ? nullptr : &node("btnGenerals");
	}
	// The pointer is null until a page with a closed box was rendered, and again after that page
	// is discarded. The caller then gets no target.
	if(what == "box")
		return closedBoxButton.lock().get();
	return ownGenerals.empty() ? nullptr : currentBarrierButton.lock().get();
}

// ---------------------------------------------------------------- a box

// Shows the rewards. Then turns to the current barrier's page, unless the shown page has another unopened box.
void ExpeditionUI::onBoxOpened(int barrier, const RewardItems &rewards)
{
	// Must come first: it renders the box as open and updates shownBarrier, which the callback
	// below uses to choose the page.
	refresh();
	isOpeningBox = true;
	Node &place = node("nodeFlash");
	place.removeChildren();
	// Runs when the effect has ended, and only if the screen's node still exists by then.
	const auto showRewards = whileAlive(place, [=, this] {
		isOpeningBox = false;
		ExpeditionBoxRewardUI::showDlg(barrier, rewards);
		const int page = pages->get_cur_page();
		// After the box of barrier 5 is opened and barrier 6 is current, page 1 has no other
		// closed box, so the map turns to page 2. With another one there, it stays.
		if(!hasUnopenedBox(page, page))
			pages->set_page(getPageOfBarrier(shownBarrier), true);
	});

	const auto effect = SceneEffect::create(OPENED_BOX_EFFECT, {.removes = false, .onEnded = showRewards});
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier))
		effect->setPosition(getMapPosition(*row));
	place.add(effect);
}
