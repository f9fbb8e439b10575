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
#include "ui/NodeTools.h"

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
	const auto without = split(the<Registry>().get("welfare.platforms_without_codes", std::string()), ";");
	return std::ranges::find(without, the<GameCfg>().platform) == without.end();
}
}

WelfareUI::WelfareUI(const ScreenArg &arg) : opensEvents(arg.recordAs<FirstArrival>())
{
	if(arg.number)
		welfare().openPage = RewardController::Page(*arg.number);
}

void WelfareUI::showDlg(const ScreenArg &arg)
{
	if(WelfareUI *open = getInstance())
		open->opensEvents = arg.recordAs<FirstArrival>();
	Screen::showDlg(arg);
}

std::vector<int> WelfareUI::onPullData()
{
	auto &socket = the<GameSocket>();
	welfare().requestVipGiftStates();
	welfare().requestRewardStates();
	socket.send(CCMD13260{});
	the<RechargeController>().requestRechargeInfo();
	if(the<RoleController>().is_function_open(FunctionIDS::Arena))
		the<ArenaController>().requestRankReward(); // the page for login days shows the player's rank in the arena
	return replyCommandNumbers<SCMD13015, SCMD13020, SCMD13029, SCMD13260>();
}

void WelfareUI::initUI()
{
	refreshOnReplies<SCMD13021, SCMD13028, SCMD13261, SCMD13262, SCMD23003>();
	online = std::make_unique<OnlinePage>(*this);
	logins = std::make_unique<LoginPage>(*this);
	levels = std::make_unique<LevelPage>(*this);
	vips = std::make_unique<VipPages>(*this);
	vips->refresh();
	showNextVipGift();
	week = std::make_unique<SignInPage>(*this);
	createTabs();
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13029>([this](const SCMD13029 &) {
		if(!keepsTab)
			selectTabWithGift();
		keepsTab = keepsTab && welfare().isTakingGift();
	}));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13028>([this](const SCMD13028 &) {
		requestRewardStatesIfOutdated();
		if(welfare().canSignIn())
			the<GameSocket>().send(CCMD13260{}); // requests the sign-in list, since a new day may have begun
	}));
	onButton("onGetDailyAll", [] { welfare().takeAllLoginGifts(); });
	on("onDailyPre", [this] { logins->scrollPages(-1); });
	on("onDailyNext", [this] { logins->scrollPages(1); });
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13021>([this](const SCMD13021 &taken) {
		if(taken.ret == 0)
			showNextVipGift();
	}));
	onButton("onRecharge", [] { the<Screens>().show("RechargeUI"); });
	const auto countAnew = [](auto &) {
		welfare().requestVipGiftStates();
		the<RechargeController>().requestRechargeInfo();
	};
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13016>(countAnew));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13017>(countAnew));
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
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13033>([this](auto &) {
		ignoreTapAfterReply(node("btnActiveConfirm")); // a late second tap would send the used code again
	}));
}

void WelfareUI::createTabs()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnOnline", "btnDaily", "btnLevel", "btnVip", "btnSignIn", "btnNumber"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3", "ttfTab4", "ttfSignIn", "ttfTab6"}),
				.views = nodes({"onlineView", "dailyView", "levelView", "vipView", "signInView", "numberView"}),
				.clickHandler = [this](int tab, int before) {
					if(tab == before)
						return;
					// If the player selects a tab while updated lists are pending, stay on that tab when they arrive.
					keepsTab |= !isSelectingTab && welfare().isTakingGift();
					requestRewardStatesIfOutdated();
				}});
	int first = welfare().openPage;
	for(const int page : {RewardController::ONLINE, RewardController::DAILY, RewardController::LEVEL})
		if(!welfare().shouldShowPage(RewardController::Page(page))) {
			tabs.set_tab_visible(page, false);
			first += first == page;
		}
	tabs.set_cur_tab(first, true);
	if(!takesCodes())
		tabs.set_tab_visible(RewardController::CODE, false);
	selectTabWithGift();
}

// Requests the lists again when a new gift is due on the current tab, so that the player can take it at once. The
// screen then stays on this tab, even if other tabs have gifts.
void WelfareUI::requestRewardStatesIfOutdated()
{
	const int tab = tabs.get_cur_tab();
	if((tab == RewardController::ONLINE && online->isListOutdated()) ||
	   (tab == RewardController::DAILY && welfare().hasNewLoginGift())) {
		keepsTab = true;
		welfare().requestRewardStates();
	}
}

// Chooses the first tab with a gift that can be taken.
void WelfareUI::selectTabWithGift()
{
	const auto &waiting = welfare().getGiftCounts();
	const int counts[] = {waiting.online_reward_num, waiting.login_reward_num, waiting.level_reward_num,
						  waiting.vip_reward_num, waiting.sign_in_num};
	const auto first = std::ranges::find_if(counts, [](int count) { return count > 0; });
	isSelectingTab = true;
	if(first != std::end(counts))
		tabs.set_cur_tab(first - counts + 1);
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
	const int counts[] = {online->hasClaimableGift(), logins->countClaimableGifts(), levels->countClaimableGifts(),
						  welfare().getRemainVipRewardNum(), welfare().canSignIn()};
	const auto buttons = nodes({"btnOnline", "btnDaily", "btnLevel", "btnVip", "btnSignIn"});
	constexpr Vec2 CORNER{-40, 26};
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
	const auto &taken = welfare().getVip().take_reward_list;
	const int own = the<RoleController>().get_vip();
	int level = own;
	while(level > 0 && std::ranges::find(taken, level) != taken.end())
		level--;
	const bool all = own == std::ssize(taken);
	vips->turnToLevel(all ? std::min(own + 1, vips->getHighestVipLevel()) : std::max(1, level ? level : own));
}

// The events only open if the player closed this screen. If another screen or scene replaced it, keepTextures is true.
void WelfareUI::destroy(bool keepTextures)
{
	if(opensEvents && !keepTextures)
		the<Screens>().showIfRegistered("ShowActivities");
}

Node *WelfareUI::findTutorialTarget(const std::string &what)
{
	constexpr int LEVEL = 10;
	return what == "level10" && levels ? levels->findTakeButton(LEVEL) : nullptr;
}
