#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "engine/Controls.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/activity/ShowActivities.h"
#include "features/pack/PackController.h"
#include "features/revels/Revels.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/widgets/CountDown.h"

// The player puts one of three kinds of lamps on the river, waits, and then claims the reward.
namespace {
// The lamps are numbered from 1.
int lampGoodsId(const Activity &act, int lamp)
{
	return eventCounter(act, FIRST_LAMP_GOODS + lamp - 1);
}

// Returns the lamp with an unclaimed reward, or 0.
int getFloatedLamp(const Activity &act)
{
	return eventCounter(act, FLOATED_LAMP);
}

// The price in gold for ending the waiting time early, in proportion to the time left, rounded up.
int64_t skipWaitingPrice(const Activity &act)
{
	constexpr int FULL_PRICE = 200, FULL_SECONDS = 6 * 3600;
	const int64_t secondsLeft = std::ceil(act.waitingTime.seconds());
	return (FULL_PRICE * secondsLeft + FULL_SECONDS - 1) / FULL_SECONDS;
}

// Shows the picture of a lamp, and how many of them the player has.
void showLamp(Node &parent, int lampNumber, int goods)
{
	constexpr int COUNT_LABEL_TAG = 1;
	const int count = the<PackController>().get_good_num_by_base_good_id(goods);
	static_cast<Label *>(parent.findChild(COUNT_LABEL_TAG))->setText("×" + std::to_string(count));
	if(!the<GoodsCfg>().get(goods))
		return;

	constexpr Size LAMP_SIZE{116, 116};
	auto &lamp = parent.addNew<MenuItem>();
	const auto picture = createGood(goods, LAMP_SIZE);
	picture->setPosition(LAMP_SIZE.width / 2, LAMP_SIZE.height / 2);
	lamp.setSize(LAMP_SIZE);
	lamp.add(picture);
	startSwaying(lamp, {0, 6}, 1.3 + 0.2 * lampNumber); // each lamp at a different pace
	lamp.onTap = [goods](int, MenuItem &self) {
		the<TipsManager>().showUITips(RewardItem(RewardType::eGoods, 1, goods), self);
	};
}

// Shows one of three states: the player waits, can claim the reward of a lamp, or can put a new one on the river.
void showLampState(Layout &form, const Activity &act)
{
	const bool isWaiting = act.waitingTime.seconds() > 0;
	const bool canClaimReward = !isWaiting && getFloatedLamp(act) > 0;
	form.node("nodeCD").setVisible(isWaiting);
	form.node("nodeGetReward").setVisible(canClaimReward);
	form.node("nodeWorship").setVisible(!isWaiting && !canClaimReward);
	if(isWaiting)
		countDown(form.node<Label>("labelCDTime"), act.waitingTime, format_time,
				  [] { the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO); });
}

// Plays the animation of the lamp rising from its bag. After that, the page shows the waiting time.
void playLampAnimation(int lamp, int goods)
{
	constexpr int BAG_EFFECT = 2301;
	auto *screen = ShowActivities::getBuiltInstance();
	if(!screen)
		return;

	const auto putLampIntoBag = [=](Graph &bag) {
		if(auto *armature = bag.getArmature())
			armature->attachNode("item_" + std::to_string(lamp), createGood(goods));
	};
	const auto onEnded = [] {
		the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
		showMsg(text("show_activity.dragon_boat_festival_worship_ret_0"));
	};
	screen->node("nodeEffect")
		.add(SceneEffect::create(BAG_EFFECT, {.onLoaded = putLampIntoBag, .onEnded = onEnded, .movement = "fudai"}));
}

void initLampButtons(Layout &form, const Activity &act)
{
	onClick(form, "onWorship", [](int lamp) { the<GameSocket>().sendUnlessReplyPending(FloatLamp{uint8_t(lamp)}); });
	onClick(form, "onGetReward",
			[&act] { the<GameSocket>().sendUnlessRepeated(ClaimLampGift{uint8_t(getFloatedLamp(act))}); });
	onClick(form, "onClearCD", [&act] {
		askToSkipWaiting(act, text("show_activity.confirm_clear_dragon_boat_festival_cd", skipWaitingPrice(act)));
	});
	onClick(form, "onRank", [&act] { the<Screens>().show("ActivityRankUI", {.record = act}); });
	onClick(form, "onAbout", [] { ActivityAboutUI::showDlg(); });
}
}

void showRiverLamps(ActivityPage &page)
{
	constexpr int LAMPS = 3;
	const Activity &act = page.act;
	page.setSubtitle(text("show_activity.dragon_boat_festival_activity_time", act.start_time.month, act.start_time.day,
						  act.end_time.month, act.end_time.day));

	Layout &form = page.addLayout("ui/showActivities/duanwujisi");
	for(int lamp = 1; lamp <= LAMPS; lamp++) // also the tag of its place
		showLamp(*form.node("nodeRiceDumplings").findChild(lamp), lamp, lampGoodsId(act, lamp));
	showLampState(form, act);
	initLampButtons(form, act);

	page.keepSubscription(the<GameSocket>().subscribeTo<LampFloated>([&form, &act](const LampFloated &floated) {
		if(floated.ret != 0 || !isSameEvent(floated, act))
			return;
		form.node("nodeWorship").setVisible(false);
		playLampAnimation(floated.fete_type, lampGoodsId(act, floated.fete_type));
	}));
}
