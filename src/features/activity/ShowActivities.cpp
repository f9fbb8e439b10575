#include "features/activity/ShowActivities.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPages.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"

namespace {
constexpr int SLIPS = 4; // number of entries visible at once

// The page looks the event's record up when it is shown, since the record may have changed by then.
std::optional<ActivityEntry> makeEntry(const Activity &act, size_t place)
{
	constexpr int REBATE_VIP = 8;
	const ActivityTemplateRow *about = the<ActivityCfg>().getTemplatesByID(act.act_temp_id);
	if(!about || (act.act_temp_id == ActivityKind::rebate && the<RoleController>().get_vip() < REBATE_VIP))
		return {};
	return ActivityEntry{.icon = std::to_string(about->icon),
						 .title = about->title,
						 .marked = act.exist_untakereward == 1,
						 .event = act.act_ins_id,
						 .show = [=](Node &room, ClaimPlace &claims) {
							 const Activity &now = the<ActivityController>().getActivities()[place];
							 showActivityPage(room.addNew<ActivityPage>(room.size(), now, *about, claims));
						 }};
}

ActivityEntry makeEntry(const ActivityRow &offer)
{
	const auto &days = offer.open_time;
	return {.icon = offer.icon, .title = offer.title, .show = [&offer, &days](Node &place, ClaimPlace &) {
				const std::string time = days.size() < 6 ? text("show_activity.forever")
														 : text("show_activity.start_end", days[0], days[1], days[2],
																days[3], days[4], days[5]);
				showOfferDescription(place.addNew<TitledPage>(place.size(), offer.title, time), offer);
			}};
}

// The two prize draws for new players, each available once a day.
std::vector<ActivityEntry> makeDrawEntries()
{
	constexpr int DAYS = 8;
	const auto isOn = [](int day) { return day >= 1 && day <= DAYS; };
	const auto entry = [](const char *icon, std::string title, bool waits, void (*show)(TitledPage &)) {
		return ActivityEntry{.icon = icon, .title = title, .marked = waits, .show = [=](Node &room, ClaimPlace &) {
								 show(room.addNew<TitledPage>(room.size(), title));
							 }};
	};
	const auto &board = the<RewardController>().getPrizeDrawInfo();
	const auto &lottery = the<ActivityController>().latestReply<SlotLottery>();
	const bool waits = board.state == 1 && the<RewardController>().getGiftCounts().login_draw_num > 0;
	std::vector<ActivityEntry> draws;
	if(isOn(board.day_num))
		draws.push_back(entry("iPhone6", text("show_activity.iphone_title"), waits, showPrizeBoard));
	if(isOn(lottery.day_num))
		draws.push_back(entry("slot", text("show_activity.seven_day_lottery"), lottery.state == 1, showSlotLottery));
	return draws;
}
}

std::vector<ActivityEntry> listActivities()
{
	constexpr size_t BEFORE_DRAWS = 2;
	const auto &hub = the<ActivityController>();
	std::vector<ActivityEntry> all;
	for(size_t i = 0; i < hub.getActivities().size(); i++)
		if(auto entry = makeEntry(hub.getActivities()[i], i))
			all.push_back(std::move(*entry));
	const auto draws = makeDrawEntries();
	all.insert(all.begin() + std::min(BEFORE_DRAWS, all.size()), draws.begin(), draws.end());
	for(const int id : hub.latestReply<StandingOffers>().activity_id)
		if(const ActivityRow *offer = the<ActivityCfg>().get(id))
			all.push_back(makeEntry(*offer));
	return all;
}

ShowActivities::ShowActivities(const ScreenArg &arg) : event(arg.number)
{
	if(const auto *slip = arg.recordAs<ActivityLink>())
		chosenPosition = slip->position;
}

// A link may lead from one page of the open activity centre to another.
void ShowActivities::showDlg(const ScreenArg &arg)
{
	if(ShowActivities *open = getInstance(); open && arg.recordAs<ActivityLink>())
		open->chosenPosition = arg.recordAs<ActivityLink>()->position;
	Screen::showDlg(arg);
}

std::vector<int> ShowActivities::onPullData()
{
	auto &socket = the<GameSocket>();
	socket.send(AskPrizeBoard{});
	socket.send(AskSlotLottery{});
	socket.send(AskStandingOffers{});
	socket.send(AskActivities{});
	return replyCommandNumbers<PrizeBoard, SlotLottery, StandingOffers, ActivityList>();
}

void ShowActivities::initUI()
{
	entryList = &List<ActivityEntry>::createIn(node("nodeTitle"), {.repeat_y = SLIPS, .direction = DIRECTION_VERTICAL});
	entryList->renderItemHandler = [](ListItem &cell, const ActivityEntry &entry) {
		Layout &form = cell.load("ui/showActivities/titleItem");
		for(const char *picture : {"sprIcon", "sprIconOn"})
			form.node<Sprite>(picture).setFrame("images/activity/" + entry.icon + ".png");
		for(const char *title : {"ttfTitle", "ttfTitleOn"})
			form.node<Label>(title).setText(entry.title);
		form.node("sprNote").setVisible(entry.marked);
	};
	entryList->clickItemHandler = [this](const ActivityEntry &, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectEntry(tap.cell.get_cell_id());
	};
	keepSubscription(the<Event>().Register(ON_UPDATE_ACTIVITY_INFO, [this] {
		refreshEntryList();
		showPage();
	}));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13028>([](const SCMD13028 &now) {
		if(now.login_draw_num <= 0 || the<RewardController>().getPrizeDrawInfo().state == 1)
			return;
		the<GameSocket>().send(AskPrizeBoard{}); // a new day has begun
		the<GameSocket>().send(AskSlotLottery{});
	}));
	// The player has paid money or gold, which may count for any event. So request all events again.
	const auto askAnew = [](auto &) { the<GameSocket>().send(AskActivities{}); };
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13016>(askAnew));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13017>(askAnew));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13402>(askAnew));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13404>(askAnew));
}

void ShowActivities::refresh()
{
	const auto entries = listActivities();
	const auto before = entryList->get_data();
	const bool listChanged = entries.size() != before.size(); // true at first, and when events start or end
	if(chosenPosition >= 1 && chosenPosition <= std::ssize(before)) { // a link may contain an invalid position
		const auto &was = before[chosenPosition - 1];
		const auto isIt = [&](auto &it) { return it.title == was.title && it.event == was.event; };
		if(const auto it = std::ranges::find_if(entries, isIt); it != entries.end())
			chosenPosition = it - entries.begin() + 1;
	}
	for(size_t i = 0; event && i < entries.size(); i++)
		if(entries[i].event == *event)
			chosenPosition = i + 1;
	event.reset();
	refreshEntryList();
	showPage();
	if(!listChanged)
		return;
	entryList->setOffset(entryList->minOffset() +
						 Vec2{0, std::max(0, chosenPosition - SLIPS) * entryList->size().height / SLIPS});
	entryList->set_selected_item(chosenPosition);
}

void ShowActivities::refreshEntryList()
{
	auto entries = listActivities();
	chosenPosition = std::clamp<int>(chosenPosition, 1, std::max<size_t>(1, entries.size()));
	entryList->set_data(std::move(entries));
	entryList->set_selected_item(chosenPosition);
}

void ShowActivities::setPageLocked(bool locked)
{
	isPageLocked = locked;
	entryList->setDraggable(!locked);
	entryList->setClickEnabled(!locked);
	refreshEntryList(); // removes the badge of a finished draw
}

void ShowActivities::selectEntry(int position)
{
	constexpr double TURN = 0.2;
	chosenPosition = position;
	claims = {};
	showPage();
	Node &content = node("nodeContent");
	for(Node *page : content.children()) {
		page->setX(content.size().width);
		page->run(moveTo(TURN, {}));
	}
}

void ShowActivities::showPage()
{
	if(isPageLocked)
		return; // the page is redrawn after its animation
	Node &content = node("nodeContent");
	claims.isListTouched = the<TouchDispatcher>().findTouchOn(content) && !isRepeatedTap();
	redraw(content, [&] {
		content.removeChildren();
		const auto entries = entryList->get_data();
		if(chosenPosition > std::ssize(entries))
			return;
		auto &page = content.addNew<Node>();
		page.setSize(content.size());
		entries[chosenPosition - 1].show(page, claims);
	});
}
