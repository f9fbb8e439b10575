/*
 * Draws the sign-in week as a list of lamps, a progress bar and three chests. The constructor
 * wires up the cell renderer and the chest taps; refresh() then reads the sign-in flags from
 * RewardController and hands them to the list, the bar and showChest(). The list calls back into
 * showDay() for its cells, and the cell of today also updates the sign-in button, which lies
 * outside the list.
 */
#include "features/reward/SignInPage.h"
#include "battle/show/RoleGraph.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/activity/Prizes.h"
#include "features/reward/RewardController.h"
#include "ui/AlertManager.h"
#include "ui/Screen.h"

namespace {
constexpr int DAYS_PER_WEEK = 7;
constexpr int CHEST_DAYS[] = {3, 5, 7}; // the numbers of days that earn a chest
constexpr float ICON_SIZE = 80;

// The two kinds of key look alike: sign_in.days_3 holds the chest for three signed days,
// sign_in.day3 the gift of day 3.
RewardItems getSignInRewards(const std::string &registryKey)
{
	return rewardsStrToRewardItems(the<Registry>().get("sign_in." + registryKey, std::string()));
}

void showChestContent(int days)
{
	const auto content = std::make_shared<Node>();
	showPrizes(*content, getSignInRewards("days_" + std::to_string(days)),
			   {.pitch = {ICON_SIZE + 10, 0}, .size = ICON_SIZE, .centred = true, .name = PrizeLook::none});
	showAlert(AlertOK{.title = text("welfare.sign_in_Extra_reward", days), .nodeContent = content});
}

// With today at 3, day 2 gets welfare_lamp.png, day 3 the "on" frame and day 4 the "off" frame.
// Missed days get the same lamp as signed ones; showDay() tells them apart by other nodes.
const char *getLampFrame(int day, int today)
{
	if(day == today)
		return "welfare_lamp_on.png";
	return day < today ? "welfare_lamp.png" : "welfare_lamp_off.png";
}
}

SignInPage::SignInPage(const DialogUI &screen)
	: screen(screen),
	  week(List<uint8_t>::createIn(screen.node("nodeSignInRewardBg"),
								   {.repeat_x = DAYS_PER_WEEK, .enable_scroll = false, .enable_click = false}))
{
	week.renderItemHandler = [this](ListItem &cell, uint8_t isSignedIn) { showDay(cell, isSignedIn); };
	for(const int days : CHEST_DAYS)
		screen.node<MenuItem>("btnSignInChest" + std::to_string(days)).onTap = [days](int, MenuItem &) {
			the<SoundManager>().playButtonClickEffect();
			showChestContent(days);
		};
}

void SignInPage::refresh()
{
	const auto &days = the<RewardController>().getSignInInfo().sign_in_info;
	week.set_data(days);
	week.refresh();

	constexpr Size FULL_BAR{720, 18};
	const int signedDays = std::ranges::count(days, 1);
	// Three signed days give 720 * 3 / 7, about 308. The cap keeps the bar within its full width
	// if more than seven entries are set.
	const float barWidth = FULL_BAR.width * std::min(signedDays, DAYS_PER_WEEK) / DAYS_PER_WEEK;
	auto &bar = screen.node<Panel>("sprSignInProgress");
	bar.setVisible(signedDays > 0);
	bar.setSize({barWidth, FULL_BAR.height});
	for(const int chestDays : CHEST_DAYS)
		showChest(chestDays, chestDays <= signedDays);
}

void SignInPage::showChest(int days, bool isOpen)
{
	constexpr int CHEST_FIGURE = 1604;
	Node &place = screen.node("nodeSignInChest" + std::to_string(days));
	const auto children = place.children();
	// The chest is created once and found again as the first child on later refreshes, so no other
	// node may be put in front of it.
	auto *chest = children.empty() ? nullptr : dynamic_cast<RoleGraph *>(children.front());
	if(!chest) {
		const auto newChest = RoleGraph::create(CHEST_FIGURE);
		place.add(newChest);
		chest = newChest.get();
	}
	chest->runAnimation(isOpen ? "open" : "idle");
}

void SignInPage::showDay(ListItem &cell, uint8_t isSignedIn)
{
	constexpr float TODAYS_SCALE = 1.12f;
	const int day = cell.get_cell_id(), today = the<RewardController>().getSignInInfo().day_of_week;
	const bool isToday = day == today, isPast = day < today;

	Layout &layout = cell.load("ui/welfare/signInItem");
	layout.node<Sprite>("sprDay").setFrame("fuli_xingqi_" + std::to_string(day) + ".png");
	auto &lamp = layout.node<Sprite>("sprLamp");
	lamp.setFrame(getLampFrame(day, today));
	lamp.setScale(isToday ? TODAYS_SCALE : 1);
	const auto rewards = getSignInRewards("day" + std::to_string(day));
	// Only the first reward is shown. The check is needed because front() is undefined on an empty
	// list.
	if(!rewards.empty())
		showPrizes(layout.node("nodeReward"), {rewards.front()}, {.size = ICON_SIZE, .name = PrizeLook::none});

	layout.node("layerColor").setVisible(!isToday);
	// A past day shows either this mark or the make-up button, today shows the mark once signed,
	// and a day to come shows neither.
	layout.node("sprHaveGot").setVisible((isPast || isToday) && isSignedIn);
	layout.node("btnMakeUpSignIn").setVisible(isPast && !isSignedIn);
	layout.setHandler("onMakeUpSignIn", [day](int, Node &) { the<RewardController>().makeUpSignIn(day); });
	if(isToday)
		showSignInButton(isSignedIn);
}

void SignInPage::showSignInButton(bool isSignedIn)
{
	screen.node("btnSignInAndGetReward").setVisible(!isSignedIn);
	screen.node<Label>("labelSignInAndGetReward")
		.setText(text(isSignedIn ? "welfare.have_got" : "welfare.sign_in_and_get"));
}
