/*
 * Runs the camp war's screen around a list of pages that comes from the controller. Clicks send
 * requests, and the answers return as events that refresh the list and sometimes turn to another
 * page. Whatever depends on the visible page is updated by onPageTurned, both after a turn and
 * after a refresh. Searches run through TargetSearch and the curtain, and end in onSearchFinished,
 * while onSearchReply also handles replies that come too late for that.
 */
#include "features/campwar/CampWarUI.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/campwar/CampWarAboutUI.h"
#include "features/campwar/CampWarController.h"
#include "features/campwar/CampWarDLogUI.h"
#include "features/campwar/CampWarEvents.h"
#include "features/campwar/CampWarPages.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/PageList.h"

namespace {
CampWarController &war()
{
	return the<CampWarController>();
}
}

std::vector<int> CampWarUI::onPullData()
{
	war().query_info();
	return replyCommandNumbers<CampWarOverview>();
}

void CampWarUI::initUI()
{
	// The order matters. The search needs the curtain, and the event handlers use the pages, the
	// search and the cards, so subscribing comes last.
	initPages();
	initCurtain();
	cards.emplace(*this);
	initButtons();
	subscribeToEvents();
}

void CampWarUI::initPages()
{
	pages = &List<CampWarPage>::createIn(node("nodePages"), {.align_page = true});
	// The screen has its own buttons for turning pages, which showPageControls shows and hides.
	hidePageArrows(*pages);
	pages->setClickEnabled(false);
	pages->renderItemHandler = [this](ListItem &cell, const CampWarPage &page) {
		renderCampWarPage(cell, page, [this] { askToSearch(); });
	};
	pages->pageChangeHandler = [this](int) { onPageTurned(); };
}

void CampWarUI::initCurtain()
{
	using enum CampWarCurtain::Painting;
	curtain = std::make_unique<CampWarCurtain>(node("nodeCurtain"), node("nodeContent"));
	search = std::make_unique<TargetSearch>(*curtain, [this](int result) { onSearchFinished(result); });

	// The first page chooses the painting, even if the screen is about to turn to the robbery.
	const bool isTargetFirst = war().get_pages().front().kind == CampWarPage::rob;
	curtain->open(isTargetFirst ? night : day);
}

void CampWarUI::initButtons()
{
	onButton("menuItemPrevPage", [this] { pages->prev_page(); });
	onButton("menuItemNextPage", [this] { pages->next_page(); });
	onButton("menuItemShowAbout", [] { CampWarAboutUI::showDlg(); });
	onButton("menuItemShowDefenseLog", [] { CampWarDLogUI::showDlg(); });
	onButton("menuItemClose", [this] { closeWithCurtain(); });
	onButton("menuItemBuyCommandCard", [this] { cards->askToBuyCard(); });
}

void CampWarUI::subscribeToEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_CAMPWAR_START_EXPLOIT, [this](int vein) {
		// The page of the new vein enters the list with the refresh, so turning to it must come
		// second.
		refresh();
		turnToVein(vein);
	}));
	keepSubscription(events.Register(ON_CAMPWAR_EXPLOIT_INFO_UPDATE, [this] { refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_SEARCH_TARGET_CHANGE, [this] { refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE, [this] { cards->refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_DEFENSE_LOG_UPDATE, [this] { showLogButton(); }));
	keepSubscription(events.Register(ON_CAMPWAR_SEARCH_TARGET_RESULT, [this](int result) { onSearchReply(result); }));
	keepSubscription(
		events.Register(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, [this](const RewardItems &rewards, const CampWarPage &page) {
			onRewardsTaken(rewards, page);
		}));
}

// If the window is too narrow to show the command cards beside a page, they move above the page.
void CampWarUI::resizeStage()
{
	DialogUI::resizeStage();
	constexpr float WIDTH_WITH_CARDS = 1108, DISTANCE_FROM_TOP = 132;
	Node &cards = node("nodeCards");
	const Size window = the<Theatre>().visibleSize();
	const float scale = cards.parent()->scaleX();
	// The window is measured in its own units and the cards in those of their parent, so the scale
	// converts between them. At scale 0.5 the limit is 554, and a window 600 high puts the cards
	// at 600 / 0.5 - 132 = 1068.
	if(window.width < WIDTH_WITH_CARDS * scale)
		cards.setY(window.height / scale - DISTANCE_FROM_TOP);
}

void CampWarUI::refresh()
{
	pages->set_data(war().get_pages());
	pages->refresh();
	if(startsAtRobbery) {
		// This happens once only. Later refreshes must not pull the player away from the page he
		// has chosen.
		startsAtRobbery = false;
		turnToRobbery();
	}
	// New data can change the page under the same number, for example from mining to rewards, so
	// the controls and the background are updated even if no page was turned.
	onPageTurned();
	cards->refresh();
}

// ---------------------------------------------------------------- turning pages

const CampWarPage *CampWarUI::currentPage() const
{
	const auto allPages = pages->get_data();
	const int number = pages->get_cur_page();
	// Page numbers count from 1, so page 3 is allPages[2]. A number outside the list gives null,
	// which the callers have to check.
	return number >= 1 && number <= std::ssize(allPages) ? &allPages[number - 1] : nullptr;
}

bool CampWarUI::isNight() const
{
	const CampWarPage *page = currentPage();
	return page && page->kind == CampWarPage::rob;
}

void CampWarUI::turnToVein(int resource)
{
	// Both kind and resource must match, so a vein whose rewards are waiting isn't found here.
	turnToPage([=](const CampWarPage &page) { return page == CampWarPage{CampWarPage::exploit, resource}; });
}

void CampWarUI::turnToRobbery()
{
	turnToPage(
		[](const CampWarPage &page) { return page.kind == CampWarPage::rob || page.kind == CampWarPage::robReward; });
}

void CampWarUI::turnToPage(const std::function<bool(const CampWarPage &)> &isWanted)
{
	const auto allPages = pages->get_data();
	const auto wantedPage = std::ranges::find_if(allPages, isWanted);
	// If no page matches, the current one stays. Otherwise the index from 0 becomes a page number
	// from 1.
	if(wantedPage != allPages.end())
		pages->set_page(wantedPage - allPages.begin() + 1);
}

void CampWarUI::onPageTurned()
{
	showPageControls();
	showBackground();
	showLogButton();
}

// Shows the buttons that turn pages, and a dot for each of the first three pages.
void CampWarUI::showPageControls()
{
	constexpr int MAX_DOTS = 3;
	constexpr float DOT_DISTANCE = 28;
	const int currentNumber = pages->get_cur_page(), pageCount = pages->get_total_page();
	node("nodeTurn").setVisible(pageCount > 1);
	node("btnPrev").setVisible(currentNumber > 1);
	node("btnNext").setVisible(currentNumber < pageCount);

	const int dotCount = std::min(pageCount, MAX_DOTS);
	Node &dots = node("nodeDots");
	// This runs at each turn and refresh, so the old dots have to go first.
	dots.removeChildren();
	for(int number = 1; number <= dotCount; number++) {
		auto &dot = dots.addNew<Sprite>(number == currentNumber ? "campwar_dot_on.png" : "campwar_dot_off.png");
		// The dots are centred on their node: three stand at -28, 0 and 28, two at -14 and 14.
		// Dividing by an integer 2 would push an even row off the centre.
		dot.setX((number - (dotCount + 1) / 2.f) * DOT_DISTANCE);
	}
}

void CampWarUI::showBackground()
{
	for(const char *dayNode : {"sprDay", "nodeRed"})
		node(dayNode).setVisible(!isNight());
	for(const char *nightNode : {"sprNight", "nodeBlue"})
		node(nightNode).setVisible(isNight());
}

// Shows the button of the defence log, with the number of unread reports.
void CampWarUI::showLogButton()
{
	const CampWarPage *page = currentPage();
	// Without a current page the button is hidden too.
	const bool hasLogButton = page && (page->kind == CampWarPage::main || page->kind == CampWarPage::exploit);
	node("nodeLog").setVisible(hasLogButton);

	Node &unreadBadge = node("nodeUnread");
	// The badge is rebuilt each time, or old numbers would stay beneath the new one. Without
	// unread reports it stays empty.
	unreadBadge.removeChildren();
	if(war().has_unread_report()) {
		unreadBadge.addNew<Sprite>("common_badge.png");
		unreadBadge.addNew<Label>(std::to_string(war().get_unread_report_num()), TextStyle{.size = 13});
	}
}

// ---------------------------------------------------------------- searching, collecting and closing

void CampWarUI::askToSearch()
{
	const CampWarData &data = war().get_campwar_data();
	// Loot must be collected before the next search. The message is the same one that result 3 of
	// a search shows.
	if(!data.rob_rewards.empty())
		return showFailMsg(text("campwar.search_target_ret_3"));

	// The alert keeps a callback that uses this screen, so whileAlive ties it to the screen's
	// lifetime.
	showAlert(AlertOKCancel{.content = text("campwar.search_target_confirm", data.search_cost),
							.okCallback = whileAlive(*this, [this] { search->start(); })});
}

void CampWarUI::onSearchReply(int result)
{
	// A running search takes the result itself and reports back through onSearchFinished. Without
	// one, a failure is dropped silently and only a found target matters.
	if(search->isRunning())
		return search->setResult(result);

	// The reply came after the timeout. The player has paid for the target, so show it.
	if(result == 0) {
		refresh();
		turnToRobbery();
	}
}

void CampWarUI::onSearchFinished(int result)
{
	using enum CampWarCurtain::Painting;
	// The pages are brought up to date before the curtain opens on them. A found target opens the
	// night painting on its page. Any other result opens the day painting, and its message waits
	// until the curtain is open.
	refresh();
	if(result == 0) {
		turnToRobbery();
		return curtain->open(night);
	}
	curtain->open(day, [=] { showFailMsg(text("campwar.search_target_ret_" + std::to_string(result))); });
}

void CampWarUI::onRewardsTaken(const RewardItems &rewards, const CampWarPage &rewardPage)
{
	constexpr double EFFECT_SECONDS = 1.6;
	const CampWarPage *shownPage = currentPage();
	// The player may have turned to another page since he asked for the rewards. Then there is
	// nothing to animate, and the list is refreshed at once.
	const bool isShown = shownPage && *shownPage == rewardPage;
	const ListItem *cell = isShown ? pages->get_item(pages->get_cur_page()) : nullptr;
	if(!cell)
		return refresh();

	// The effect ends with its page, so another update in the meantime only shortens it.
	playCollectedRewards(cell->layout(), rewards);
	// The refresh waits for the effect because it replaces the reward page that the effect plays
	// on.
	node("nodeContent").run(sequence(wait(EFFECT_SECONDS), call([this] { refresh(); })));
}

void CampWarUI::closeWithCurtain()
{
	using enum CampWarCurtain::Painting;
	// A second click would start the closing movement again and replace the one whose callback
	// hides the screen.
	if(isClosing)
		return;
	isClosing = true;
	curtain->close(isNight() ? night : day, [this] { hideDlg(); });
}
