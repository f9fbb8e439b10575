#include "features/reward/WelfareUI.h"
#include "config/GameCfg.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/EditBox.h"
#include "features/arena/ArenaController.h"
#include "features/recharge/RechargeController.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr struct {
	RewardController::Page page;
	const char *badge, *count;
} BADGES[] = {{RewardController::ONLINE, "nodeOnlineHave", "ttfHaveOnlineNum"},
			  {RewardController::DAILY, "nodeDailyHave", "ttfHaveDailyNum"},
			  {RewardController::LEVEL, "nodeLevelHave", "ttfHaveLevelNum"},
			  {RewardController::VIP, "nodeVipHave", "ttfHaveVipNum"},
			  {RewardController::SIGN_IN, "sprNoteSignIn", nullptr}};

RewardController &welfare()
{
	return the<RewardController>();
}

// Some platforms don't use codes.
bool takesCodes()
{
	const auto exceptions = split(the<Registry>().get("welfare.platforms_without_codes", std::string()), ";");
	return std::ranges::find(exceptions, the<GameCfg>().platform) == exceptions.end();
}
}

WelfareUI::WelfareUI(const ScreenArg &arg) : opensEvents(arg.recordAs<FirstArrival>())
{
	if(arg.number)
		welfare().openPage = RewardController::Page(*arg.number);
}

void WelfareUI::showDlg(const ScreenArg &arg)
{
	if(WelfareUI *screen = getInstance())
		screen->opensEvents = arg.recordAs<FirstArrival>();
	Screen::showDlg(arg);
}

std::vector<int> WelfareUI::onPullData()
{
	auto &socket = the<GameSocket>();
	welfare().requestVipGiftStates();
	welfare().requestRewardStates();
	socket.send(RequestWeeklySignIns{});
	the<RechargeController>().requestRechargeInfo();
	if(the<RoleController>().is_function_open(FunctionIDS::Arena))
		the<ArenaController>().requestRankReward(); // the page for login days shows the player's rank in the arena
	return replyCommandNumbers<RechargeState, VipState, WelfareGifts, WeeklySignIns>();
}

void WelfareUI::initUI()
{
	refreshOnReplies<VipGiftClaimed, ClaimableRewardCounts, SignedInToday, MissedDaySignedIn, ArenaRankReward>();
	createPages();
	createTabs();
	subscribeToMessages();
	setUpButtons();
}

void WelfareUI::createPages()
{
	online = std::make_unique<OnlinePage>(*this);
	logins = std::make_unique<LoginPage>(*this);
	levels = std::make_unique<LevelPage>(*this);
	vips = std::make_unique<VipPages>(*this);
	vips->refresh();
	showNextVipGift();
	week = std::make_unique<SignInPage>(*this);
}

void WelfareUI::subscribeToMessages()
{
	auto &socket = the<GameSocket>();
	keepSubscription(socket.subscribeTo<WelfareGifts>([this](const WelfareGifts &) {
		if(!keepsTab)
			selectTabWithGift();
		keepsTab = keepsTab && welfare().isTakingGift();
	}));
	keepSubscription(socket.subscribeTo<ClaimableRewardCounts>([this](const ClaimableRewardCounts &) {
		requestRewardStatesIfOutdated();
		if(welfare().canSignIn())
			the<GameSocket>().send(RequestWeeklySignIns{}); // requests the sign-in list, since a new day may have begun
	}));
	keepSubscription(socket.subscribeTo<VipGiftClaimed>([this](const VipGiftClaimed &reply) {
		if(reply.ret == 0)
			showNextVipGift();
	}));

	const auto onRecharged = [](auto &) {
		welfare().requestVipGiftStates();
		the<RechargeController>().requestRechargeInfo();
	};
	keepSubscription(socket.subscribeTo<GoldRecharged>(onRecharged));
	keepSubscription(socket.subscribeTo<MonthCardBought>(onRecharged));

	keepSubscription(socket.subscribeTo<GiftCodeRedeemed>([this](auto &) {
		ignoreImpatientTap(node("btnActiveConfirm")); // a late second tap would send the used code again
	}));
}

void WelfareUI::setUpButtons()
{
	onButton("onGetDailyAll", [] { welfare().takeAllLoginGifts(); });
	on("onDailyPre", [this] { logins->scrollPages(-1); });
	on("onDailyNext", [this] { logins->scrollPages(1); });
	onButton("onRecharge", [] { the<Screens>().show("RechargeUI"); });
	onButton("onPrevVip", [this] { vips->prevPage(); });
	onButton("onNextVip", [this] { vips->nextPage(); });
	onButton("onSignIn", [] { welfare().signIn(); });
	onButton("onActiveConfirm", [this] {
		const std::string &code = node<EditBox>("edtActiveNum").text();
		if(code.empty())
			showFailMsg(text("reward.empty_active_tip"));
		else
			welfare().redeemCode(code);
	});
}

void WelfareUI::createTabs()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnOnline", "btnDaily", "btnLevel", "btnVip", "btnSignIn", "btnNumber"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3", "ttfTab4", "ttfSignIn", "ttfTab6"}),
				.views = nodes({"onlineView", "dailyView", "levelView", "vipView", "signInView", "numberView"}),
				.clickHandler = [this](int newTab, int oldTab) {
					if(newTab != oldTab)
						onTabSelected();
				}});
	const int firstTab = hideFinishedTabs();
	tabs.set_cur_tab(firstTab, true);
	if(!takesCodes())
		tabs.set_tab_visible(RewardController::CODE, false);
	selectTabWithGift();
}

// Returns the tab to show first: the requested one, or the next one that isn't finished.
int WelfareUI::hideFinishedTabs()
{
	int firstTab = welfare().openPage;
	for(const int page : {RewardController::ONLINE, RewardController::DAILY, RewardController::LEVEL}) {
		if(welfare().shouldShowPage(RewardController::Page(page)))
			continue;
		tabs.set_tab_visible(page, false);
		if(firstTab == page)
			firstTab++;
	}
	return firstTab;
}

void WelfareUI::onTabSelected()
{
	// If the player selects a tab while updated lists are pending, stay on that tab when they arrive.
	const bool isSelectedByPlayer = !isSelectingTab;
	if(isSelectedByPlayer && welfare().isTakingGift())
		keepsTab = true;
	requestRewardStatesIfOutdated();
}

// Requests the lists again when a new gift is due on the current tab, so that the player can take it at once. The
// screen then stays on this tab, even if other tabs have gifts.
void WelfareUI::requestRewardStatesIfOutdated()
{
	const int tab = tabs.get_cur_tab();
	const bool hasNewOnlineGift = tab == RewardController::ONLINE && online->isListOutdated();
	const bool hasNewLoginGift = tab == RewardController::DAILY && welfare().hasNewLoginGift();
	if(hasNewOnlineGift || hasNewLoginGift) {
		keepsTab = true;
		welfare().requestRewardStates();
	}
}

// Chooses the first tab with a gift that can be taken.
void WelfareUI::selectTabWithGift()
{
	const auto &giftCounts = welfare().getGiftCounts();
	const int countsByTab[] = {giftCounts.online_reward_num, giftCounts.login_reward_num, giftCounts.level_reward_num,
							   giftCounts.vip_reward_num, giftCounts.sign_in_num};
	const auto firstCount = std::ranges::find_if(countsByTab, [](int count) { return count > 0; });
	if(firstCount == std::end(countsByTab))
		return;
	isSelectingTab = true;
	tabs.set_cur_tab(firstCount - countsByTab + 1); // tabs are numbered from 1
	isSelectingTab = false;
}

void WelfareUI::refresh()
{
	online->refresh();
	logins->refresh();
	levels->refresh();
	vips->refresh();
	week->refresh();
	showBadges();
}

// Places each badge on its tab. Tabs move up when another one disappears.
void WelfareUI::showBadges()
{
	constexpr Vec2 CORNER{-40, 26}; // from the middle of the tab
	const int counts[] = {online->hasClaimableGift(), logins->countClaimableGifts(), levels->countClaimableGifts(),
						  welfare().getRemainVipRewardNum(), welfare().canSignIn()};
	const auto buttons = nodes({"btnOnline", "btnDaily", "btnLevel", "btnVip", "btnSignIn"});
	for(size_t i = 0; i < std::size(BADGES); i++) {
		Node &badge = node(BADGES[i].badge);
		badge.setVisible(counts[i] > 0 && buttons[i]->visible());
		badge.setPosition(buttons[i]->position() + CORNER);
		if(BADGES[i].count)
			node<Label>(BADGES[i].count).setText(std::to_string(counts[i]));
	}
	node<MenuItem>("btnGetAll").setEnabled(logins->countClaimableGifts() > 0);
}

// Turns to the highest gift that the player hasn't taken. If he has them all, turns to the next level.
void WelfareUI::showNextVipGift()
{
	const auto &takenLevels = welfare().getVip().take_reward_list;
	const int ownLevel = the<RoleController>().get_vip();
	const bool hasTakenAll = ownLevel == std::ssize(takenLevels);
	if(hasTakenAll)
		return vips->turnToLevel(std::min(ownLevel + 1, vips->getHighestVipLevel()));

	int level = ownLevel;
	while(level > 0 && std::ranges::find(takenLevels, level) != takenLevels.end())
		level--;
	if(level == 0)
		level = std::max(1, ownLevel);
	vips->turnToLevel(level);
}

// The events only open if the player closed this screen. If another screen or scene replaced it, keepTextures is true.
void WelfareUI::destroy(bool keepTextures)
{
	if(opensEvents && !keepTextures)
		the<Screens>().showIfRegistered("ShowActivities");
}

Node *WelfareUI::findTutorialTarget(const std::string &target)
{
	constexpr int LEVEL = 10;
	return target == "level10" && levels ? levels->findTakeButton(LEVEL) : nullptr;
}
