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
	const char *button, *badge;
	const char *count; // null for a badge without a number
} BADGES[] = {{RewardController::ONLINE, "btnOnline", "nodeOnlineHave", "ttfHaveOnlineNum"},
			  {RewardController::DAILY, "btnDaily", "nodeDailyHave", "ttfHaveDailyNum"},
			  {RewardController::LEVEL, "btnLevel", "nodeLevelHave", "ttfHaveLevelNum"},
			  {RewardController::VIP, "btnVip", "nodeVipHave", "ttfHaveVipNum"},
			  {RewardController::SIGN_IN, "btnSignIn", "sprNoteSignIn", nullptr}};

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
	turnToHighestVipGift();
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
			turnToHighestVipGift();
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
	hideFinishedTabs();
	int firstTab = welfare().openPage; // the requested tab, or the next one that isn't finished
	while(!welfare().shouldShowPage(RewardController::Page(firstTab)))
		firstTab++;
	constexpr bool SILENT = true;
	tabs.set_cur_tab(firstTab, SILENT);
	if(!takesCodes())
		tabs.set_tab_visible(RewardController::CODE, false);
	selectTabWithGift();
}

void WelfareUI::hideFinishedTabs()
{
	for(const auto page : {RewardController::ONLINE, RewardController::DAILY, RewardController::LEVEL})
		if(!welfare().shouldShowPage(page))
			tabs.set_tab_visible(page, false);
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

// Chooses the first tab for which the server counts a gift that can be taken.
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

int WelfareUI::countClaimableGifts(RewardController::Page page) const
{
	switch(page) {
	case RewardController::ONLINE: return online->hasClaimableGift();
	case RewardController::DAILY: return logins->countClaimableGifts();
	case RewardController::LEVEL: return levels->countClaimableGifts();
	case RewardController::VIP: return welfare().getRemainVipRewardNum();
	case RewardController::SIGN_IN: return welfare().canSignIn();
	default: return 0;
	}
}

// Places each badge on its tab. Tabs move up when another one disappears.
void WelfareUI::showBadges()
{
	constexpr Vec2 CORNER{-40, 26}; // from the middle of the tab
	for(auto &row : BADGES) {
		const int giftCount = countClaimableGifts(row.page);
		const Node &button = node(row.button);
		Node &badge = node(row.badge);
		badge.setVisible(giftCount > 0 && button.visible());
		badge.setPosition(button.position() + CORNER);
		if(row.count)
			node<Label>(row.count).setText(std::to_string(giftCount));
	}
	node<MenuItem>("btnGetAll").setEnabled(logins->countClaimableGifts() > 0);
}

// Turns to the highest gift that the player hasn't taken. If he has them all, turns to the next level.
void WelfareUI::turnToHighestVipGift()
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
