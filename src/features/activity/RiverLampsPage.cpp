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
constexpr int LAMPS = 3;

int lampGoodsId(const Activity &act, int lamp)
{
	return eventCounter(act, 4 + lamp);
}

// The price in gold for ending the waiting time early, in proportion to the time left. The whole time is six hours.
int64_t skipWaitingPrice(const Activity &act)
{
	constexpr int FULL = 200, WHOLE = 6 * 3600;
	const int64_t left = std::ceil(act.waitingTime.seconds());
	return (FULL * left + WHOLE - 1) / WHOLE;
}

void showLamp(Node &place, int goods)
{
	static_cast<Label *>(place.findChild(1))
		->setText("×" + std::to_string(the<PackController>().get_good_num_by_base_good_id(goods)));
	if(!the<GoodsCfg>().get(goods))
		return;
	constexpr Size LAMP{116, 116};
	auto &lamp = place.addNew<MenuItem>();
	const auto picture = createGood(goods, LAMP);
	picture->setPosition(LAMP.width / 2, LAMP.height / 2);
	lamp.setSize(LAMP);
	lamp.add(picture);
	startSwaying(lamp, {0, 6}, 1.3 + 0.2 * place.tag); // each lamp at a different pace
	lamp.onTap = [goods](int, MenuItem &self) {
		the<TipsManager>().showUITips(RewardItem(RewardType::eGoods, 1, goods), self);
	};
}

void showState(Layout &form, const Activity &act)
{
	const bool rests = act.waitingTime.seconds() > 0, waits = !rests && eventCounter(act, 2) > 0;
	form.node("nodeCD").setVisible(rests);
	form.node("nodeGetReward").setVisible(waits);
	form.node("nodeWorship").setVisible(!rests && !waits);
	if(rests)
		countDown(form.node<Label>("labelCDTime"), act.waitingTime, format_time,
				  [] { the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO); });
}

// Plays the animation of the lamp rising from its bag. After that, the page shows the waiting time.
void playLampAnimation(int lamp, int goods)
{
	constexpr int BAG = 2301;
	auto *board = ShowActivities::getBuiltInstance();
	if(!board)
		return;
	const auto hang = [=](Graph &bag) {
		if(auto *bones = bag.getArmature())
			bones->attachNode("item_" + std::to_string(lamp), createGood(goods));
	};
	const auto tell = [] {
		the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
		showMsg(text("show_activity.dragon_boat_festival_worship_ret_0"));
	};
	board->node("nodeEffect").add(SceneEffect::create(BAG, {.onLoaded = hang, .onEnded = tell, .movement = "fudai"}));
}

void initLampButtons(Layout &form, const Activity &act)
{
	onClick(form, "onWorship", [](int lamp) { the<GameSocket>().sendUnlessReplyPending(FloatLamp{uint8_t(lamp)}); });
	onClick(form, "onGetReward",
			[&act] { the<GameSocket>().sendUnlessRepeated(TakeLampGift{uint8_t(eventCounter(act, 2))}); });
	onClick(form, "onClearCD", [&act] {
		askToSkipWaiting(act, text("show_activity.confirm_clear_dragon_boat_festival_cd", skipWaitingPrice(act)));
	});
	onClick(form, "onRank", [&act] { the<Screens>().show("ActivityRankUI", {.record = act}); });
	onClick(form, "onAbout", [] { ActivityAboutUI::showDlg(); });
}
}

void showRiverLamps(ActivityPage &page)
{
	const Activity &act = page.act;
	page.setSubtitle(text("show_activity.dragon_boat_festival_activity_time", act.start_time.month, act.start_time.day,
						  act.end_time.month, act.end_time.day));
	Layout &form = page.addLayout("ui/showActivities/duanwujisi");
	for(int lamp = 1; lamp <= LAMPS; lamp++)
		showLamp(*form.node("nodeRiceDumplings").findChild(lamp), lampGoodsId(act, lamp));
	showState(form, act);
	initLampButtons(form, act);
	page.keepSubscription(the<GameSocket>().subscribeTo<LampFloated>([&form, &act](const LampFloated &floated) {
		if(floated.ret != 0 || !isSameEvent(floated, act))
			return;
		form.node("nodeWorship").setVisible(false);
		playLampAnimation(floated.fete_type, lampGoodsId(act, floated.fete_type));
	}));
}
