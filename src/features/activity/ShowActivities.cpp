/*
 * Merges server events, two prize draws and standing offers into one list, and shows the page of
 * the chosen entry beside it. listActivities() builds the entries from the controllers' current
 * state, and each entry carries a closure that draws its page. refresh() first moves the choice to
 * its new position, then refreshEntryList() fills the list, and last showPage() draws. This order
 * matters because showPage() reads the entries back from the list and uses chosenPosition as an
 * index. A tap takes the shorter path through selectEntry().
 */
#include "features/activity/ShowActivities.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPages.h"
#include "features/activity/SlotLotteryController.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/Redraw.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int VISIBLE_ENTRIES = 4;

// Shows an event's page with the current record, since claims change it. The event may have ended meanwhile.
void showEventPage(Node &content, const Activity &event, const ActivityTemplateRow &eventTexts, ClaimPlace &claims)
{
	// If no current event matches, nothing is added and the page stays empty until the list is
	// refreshed.
	for(const Activity &currentEvent : the<ActivityController>().getActivities())
		if(isSameEventAndTemplate(currentEvent, event))
			return showActivityPage(content.addNew<ActivityPage>(content.size(), currentEvent, eventTexts, claims));
}

// The entry of a server event. Empty if the player can't see the event.
std::optional<ActivityEntry> makeEventEntry(const Activity &event)
{
	constexpr int MIN_VIP_FOR_REBATE = 8;
	// An event whose template is unknown gets no entry, since its icon, title and page texts all
	// come from that row.
	const ActivityTemplateRow *eventTexts = the<ActivityCfg>().getTemplatesByID(event.act_temp_id);
	if(!eventTexts)
		return {};
	if(event.act_temp_id == ActivityKind::rebate && the<RoleController>().get_vip() < MIN_VIP_FOR_REBATE)
		return {};

	// The event is copied because the entry may outlive the controller's current records. The
	// texts are held by pointer, so the template row must outlive the entry.
	const auto showPage = [event, eventTexts](Node &content, ClaimPlace &claims) {
		showEventPage(content, event, *eventTexts, claims);
	};
	return ActivityEntry{.icon = std::to_string(eventTexts->icon),
						 .title = eventTexts->title,
						 .marked = event.exist_untakereward == 1,
						 .event = event.act_ins_id,
						 .show = showPage};
}

std::string formatOpenTime(const std::vector<int> &dates)
{
	// An empty list counts as open forever, and so does an incomplete one of five numbers, which
	// keeps the indexes 0 to 5 below in range.
	if(dates.size() < 6) // year, month and day of the first and the last day
		return text("show_activity.forever");
	return text("show_activity.start_end", dates[0], dates[1], dates[2], dates[3], dates[4], dates[5]);
}

ActivityEntry makeOfferEntry(const ActivityRow &offer)
{
	// Holds a reference to the offer, so callers must pass a row that outlives the entry, not a
	// temporary one.
	const auto showPage = [&offer](Node &content, ClaimPlace &) {
		const std::string openTime = formatOpenTime(offer.open_time);
		showOfferDescription(content.addNew<TitledPage>(content.size(), offer.title, openTime), offer);
	};
	return {.icon = offer.icon, .title = offer.title, .show = showPage};
}

// The entry's event id stays 0, as it does for offers, so only the title tells these entries
// apart.
ActivityEntry makeDrawEntry(const char *icon, const std::string &title, bool isMarked, void (*showDraw)(TitledPage &))
{
	const auto showPage = [title, showDraw](Node &content, ClaimPlace &) {
		showDraw(content.addNew<TitledPage>(content.size(), title));
	};
	return {.icon = icon, .title = title, .marked = isMarked, .show = showPage};
}

// The two prize draws for new players, each available once a day.
std::vector<ActivityEntry> makeDrawEntries()
{
	// A day number of 0, or one past LAST_DRAW_DAY, hides the draw from the list.
	const auto isOpen = [](int day) { return day >= 1 && day <= LAST_DRAW_DAY; };
	std::vector<ActivityEntry> draws;

	const auto &board = the<RewardController>().getPrizeDrawInfo();
	if(isOpen(board.day_num)) {
		// The prize board needs both a ready state and a draw left in the gift counts to get its
		// badge. The slot lottery below goes by its state alone.
		const bool canDraw =
			board.state == DrawState::ready && the<RewardController>().getGiftCounts().login_draw_num > 0;
		draws.push_back(makeDrawEntry("iPhone6", text("show_activity.iphone_title"), canDraw, showPrizeBoard));
	}

	const auto &lottery = the<SlotLotteryController>().getLottery();
	if(isOpen(lottery.day_num)) {
		const bool canDraw = lottery.state == DrawState::ready;
		draws.push_back(makeDrawEntry("slot", text("show_activity.seven_day_lottery"), canDraw, showSlotLottery));
	}
	return draws;
}
}

std::vector<ActivityEntry> listActivities()
{
	constexpr size_t EVENTS_ABOVE_DRAWS = 2;
	const auto &controller = the<ActivityController>();

	std::vector<ActivityEntry> entries;
	for(const Activity &event : controller.getActivities())
		if(auto entry = makeEventEntry(event))
			entries.push_back(std::move(*entry));

	const auto draws = makeDrawEntries();
	// With five events the draws go in after the second. With one event they follow it, and with
	// none they come first. Without the minimum, the iterator would point past the end of a short
	// list.
	entries.insert(entries.begin() + std::min(EVENTS_ABOVE_DRAWS, entries.size()), draws.begin(), draws.end());

	// Offers are appended after the draws are inserted, so they stay at the bottom. Ids without a
	// configuration row are skipped.
	for(const int id : controller.getStandingOffers().activity_id)
		if(const ActivityRow *offer = the<ActivityCfg>().get(id))
			entries.push_back(makeOfferEntry(*offer));
	return entries;
}

// If the argument has both an event number and a link, the event wins when it is listed, because
// refresh() looks for it after the link's position is set.
ShowActivities::ShowActivities(const ScreenArg &arg) : requestedEvent(arg.number)
{
	if(const auto *link = arg.recordAs<ActivityLink>())
		chosenPosition = link->position;
}

// A link may lead from one page of the open activity centre to another.
void ShowActivities::showDlg(const ScreenArg &arg)
{
	ShowActivities *openScreen = getInstance();
	const auto *link = arg.recordAs<ActivityLink>();
	if(openScreen && link)
		openScreen->chosenPosition = link->position;
	Screen::showDlg(arg);
}

std::vector<int> ShowActivities::onPullData()
{
	auto &socket = the<GameSocket>();
	socket.send(RequestPrizeBoard{});
	socket.send(RequestSlotLottery{});
	socket.send(RequestStandingOffers{});
	socket.send(RequestActivities{});
	// These are the replies to the four requests above, so a request added here needs its reply
	// type in this list too.
	return replyCommandNumbers<PrizeBoard, SlotLottery, StandingOffers, ActivityList>();
}

void ShowActivities::initUI()
{
	entryList = &List<ActivityEntry>::createIn(node("nodeTitle"),
											   {.repeat_y = VISIBLE_ENTRIES, .direction = DIRECTION_VERTICAL});
	entryList->renderItemHandler = [](ListItem &cell, const ActivityEntry &entry) {
		Layout &form = cell.load("ui/showActivities/titleItem");
		for(const char *picture : {"sprIcon", "sprIconOn"})
			form.node<Sprite>(picture).setFrame("images/activity/" + entry.icon + ".png");
		for(const char *title : {"ttfTitle", "ttfTitleOn"})
			form.node<Label>(title).setText(entry.title);
		form.node("sprNote").setVisible(entry.marked);
	};
	entryList->clickItemHandler = [this](const ActivityEntry &, ListTap tap) {
		// A selection made by code makes no sound but still opens the page.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectEntry(tap.cell.get_cell_id());
	};

	// The list goes first, since showPage() takes the entry from the list's data.
	keepSubscription(the<Event>().Register(ON_UPDATE_ACTIVITY_INFO, [this] {
		refreshEntryList();
		showPage();
	}));
	keepSubscription(
		the<GameSocket>().subscribeTo<ClaimableRewardCounts>([](const ClaimableRewardCounts &rewardCounts) {
			// The server offers a draw while the stored board isn't ready, so the stored boards
			// are out of date. If the board is already ready, the same count requests nothing,
			// which avoids a new request after each count message.
			const bool hasNewDayBegun =
				rewardCounts.login_draw_num > 0 && the<RewardController>().getPrizeDrawInfo().state != DrawState::ready;
			if(!hasNewDayBegun)
				return;
			the<GameSocket>().send(RequestPrizeBoard{});
			the<GameSocket>().send(RequestSlotLottery{});
		}));

	// The player has paid money or gold, which may count for any event. So request all events again.
	const auto requestEvents = [](auto &) { the<GameSocket>().send(RequestActivities{}); };
	keepSubscription(the<GameSocket>().subscribeTo<GoldRecharged>(requestEvents));
	keepSubscription(the<GameSocket>().subscribeTo<MonthCardBought>(requestEvents));
	keepSubscription(the<GameSocket>().subscribeTo<FundBought>(requestEvents));
	keepSubscription(the<GameSocket>().subscribeTo<ActivityRestEnded>(requestEvents));
}

void ShowActivities::refresh()
{
	const auto newEntries = listActivities();
	// Must be compared before refreshEntryList() replaces the old data. keepEntryChosen() needs
	// the old entries too.
	const bool hasListChanged = newEntries.size() != entryList->get_data().size(); // also true at first
	keepEntryChosen(newEntries);
	// Runs after keepEntryChosen() so that a requested event overrides the previous choice. The
	// request is then cleared, or each later refresh would pull the player back to it.
	if(requestedEvent)
		chooseEvent(newEntries, *requestedEvent);
	requestedEvent.reset();

	refreshEntryList();
	showPage();
	// While the number of entries stays the same, the player's own scroll position is left alone.
	if(hasListChanged)
		scrollToChosenEntry();
}

// Events may have started or ended, so the chosen entry may have another position now.
void ShowActivities::keepEntryChosen(const std::vector<ActivityEntry> &newEntries)
{
	// Looks up the chosen entry by title and event id. If the entry at position 3 moves up because
	// an earlier event ended, it is found at index 1 and the position becomes 2. If the entry is
	// gone, the position stays and refreshEntryList() limits it.
	const auto oldEntries = entryList->get_data();
	if(chosenPosition < 1 || chosenPosition > std::ssize(oldEntries)) // a link may contain an invalid position
		return;
	const ActivityEntry &chosenEntry = oldEntries[chosenPosition - 1];
	for(size_t i = 0; i < newEntries.size(); i++)
		if(newEntries[i].title == chosenEntry.title && newEntries[i].event == chosenEntry.event) {
			chosenPosition = i + 1;
			return;
		}
}

// Leaves the position unchanged if the event isn't listed, for example because it has ended.
void ShowActivities::chooseEvent(const std::vector<ActivityEntry> &entries, int event)
{
	for(size_t i = 0; i < entries.size(); i++)
		if(entries[i].event == event)
			chosenPosition = i + 1;
}

void ShowActivities::scrollToChosenEntry()
{
	// Puts the chosen entry at the bottom of the visible ones. Position 6 scrolls past 6 - 4 = 2
	// entries, while positions 1 to 4 scroll past none and show the top of the list.
	const float entryHeight = entryList->size().height / VISIBLE_ENTRIES;
	const int entriesScrolledPast = std::max(0, chosenPosition - VISIBLE_ENTRIES);
	entryList->setOffset(entryList->minOffset() + Vec2{0, entriesScrolledPast * entryHeight});
	entryList->set_selected_item(chosenPosition);
}

void ShowActivities::refreshEntryList()
{
	auto entries = listActivities();
	// Position 7 in a list of five becomes 5. The upper limit is at least 1 even for an empty
	// list, since std::clamp needs a range whose end isn't below its start.
	chosenPosition = std::clamp<int>(chosenPosition, 1, std::max<size_t>(1, entries.size()));
	entryList->set_data(std::move(entries));
	entryList->set_selected_item(chosenPosition);
}

void ShowActivities::setPageLocked(bool locked)
{
	// The list is blocked together with the redraws, so that no tap can choose another entry
	// during the animation.
	isPageLocked = locked;
	entryList->setDraggable(!locked);
	entryList->setClickEnabled(!locked);
	refreshEntryList(); // removes the badge of a finished draw
}

void ShowActivities::selectEntry(int position)
{
	constexpr double SLIDE_SECONDS = 0.2;
	chosenPosition = position;
	// The claim state belongs to the page being left, so it is reset before showPage() hands it to
	// the new one.
	claims = {};
	showPage();

	// The new page slides in from the right.
	Node &content = node("nodeContent");
	for(Node *page : content.children()) {
		page->setX(content.size().width);
		page->run(moveTo(SLIDE_SECONDS, {}));
	}
}

void ShowActivities::showPage()
{
	if(isPageLocked)
		return; // the page is redrawn after its animation

	Node &content = node("nodeContent");
	// Must be set before the page is built, since the entry's show function receives `claims`.
	claims.isListTouched = the<TouchDispatcher>().findTouchOn(content) && !isLastTapImpatient();
	redraw(content, [&] {
		content.removeChildren();
		// An empty list leaves the content empty, as position 1 exceeds its size of 0. The lower
		// bound needs no check here because refreshEntryList() keeps the position at 1 or more.
		const auto entries = entryList->get_data();
		if(chosenPosition > std::ssize(entries))
			return;
		// The page gets a node of its own, which selectEntry() can slide in as a whole.
		auto &page = content.addNew<Node>();
		page.setSize(content.size());
		entries[chosenPosition - 1].show(page, claims);
	});
}
