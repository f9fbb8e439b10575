/*
 * Shows how far the shared bridge has grown and lets the player add a lantern. The numbers come
 * from the state that RevelsController holds; nothing is counted up here. initUI() fills in the
 * rewards and requirements once, while refresh() derives the visible magpies, the gauge and the
 * counters from the current state. A LanternSubmitted reply with ret 0 also starts the flight of
 * an extra magpie, which removes itself at the end.
 */
#include "features/revels/DoubleSevenActUI.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/revels/Revels.h"
#include "features/revels/RevelsController.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int MAGPIES = 15;

const DoubleSevenState &bridgeInfo()
{
	return the<RevelsController>().getDoubleSeven();
}

// When a bridge is complete, the count starts again for a new bridge.
int countBridgeLanterns()
{
	const auto &info = bridgeInfo();
	// With all_req 100 and all_submit 250, the third bridge has 50 lanterns; at exactly 200 it has
	// 0. A requirement of 0 is caught first, because a remainder by 0 is undefined.
	return info.all_req > 0 ? info.all_submit % info.all_req : 0;
}

// From 0 to 1.
float getBridgeProgress()
{
	const auto &info = bridgeInfo();
	// Without the cast this would be an integer division, which gives 0 for an unfinished bridge.
	return info.all_req > 0 ? float(countBridgeLanterns()) / info.all_req : 0;
}

void listRewards(Node &place, const RewardItems &rewards)
{
	constexpr int VISIBLE_REWARDS = 7;
	constexpr float ICON_SCALE = 0.72f;
	place.removeChildren();
	auto &row = List<RewardItem>::createIn(place, {.repeat_x = VISIBLE_REWARDS, .enable_click = false});
	row.renderItemHandler = [](ListItem &cell, const RewardItem &reward) {
		auto &icon = cell.addNew<Node>();
		icon.setScale(ICON_SCALE);
		showGoodTips({reward}, icon);
	};
	row.set_data(rewards);
}
}

std::vector<int> DoubleSevenActUI::onPullData()
{
	the<GameSocket>().send(RequestDoubleSevenState{});
	return replyCommandNumbers<DoubleSevenState>();
}

void DoubleSevenActUI::initUI()
{
	refreshOnReplies<LanternSubmitted>();
	keepSubscription(the<GameSocket>().subscribeTo<LanternSubmitted>([this](const LanternSubmitted &reply) {
		if(reply.ret == 0)
			playMagpieFlight();
	}));
	for(int i = 1; i <= MAGPIES; i++) {
		const double swaySeconds = 0.5 + 0.06 * (i % 4); // so that the magpies don't sway together
		startSwaying(getMagpie(i), {0, 4}, swaySeconds);
	}

	listRewards(node("nodeAll"), bridgeInfo().all_rewards);
	listRewards(node("nodePlayer"), bridgeInfo().player_rewards);
	node<Label>("ttfAllRequire").setText(text("show_activity.double_sevent_require", bridgeInfo().all_req));
	node<Label>("ttfPlayerRequire").setText(std::to_string(bridgeInfo().player_req));
	onButton("onCommit", [] { the<GameSocket>().send(SubmitLantern{}); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_double_sevent")); });
}

void DoubleSevenActUI::refresh()
{
	const float progress = getBridgeProgress();
	node<Label>("ttfPer").setText(fillPlaceholders("%d/%d", {countBridgeLanterns(), bridgeInfo().all_req}));
	node<Label>("ttfCurCommit").setText(std::to_string(bridgeInfo().player_submit));
	node<Gauge>("sprProgress").setPercent(progress * 100);
	// Rounding up shows a magpie from the first lantern on: a progress of 0.01 gives 0.15 and so 1
	// magpie, 0.5 gives 7.5 and so 8.
	for(int i = 1; i <= MAGPIES; i++)
		getMagpie(i).setVisible(i <= std::ceil(progress * MAGPIES));
}

Node &DoubleSevenActUI::getMagpie(int number) const
{
	return node("sprMagpie" + std::to_string(number));
}

// A magpie flies from the button to the end of the bridge.
void DoubleSevenActUI::playMagpieFlight()
{
	constexpr double FLIGHT_SECONDS = 1.1;
	constexpr Vec2 CURVE_HEIGHT{0, 160};
	// The lower limit matters right after a bridge is completed: the progress is 0 again, and the
	// magpies are numbered from 1.
	const int lastMagpie = std::clamp<int>(std::ceil(getBridgeProgress() * MAGPIES), 1, MAGPIES);
	const Vec2 start = node("btnCommit").position(), end = getMagpie(lastMagpie).position();

	// `end` is a position within this parent, so the flying magpie must be a child of the same
	// node to land there.
	auto &magpie = getMagpie(lastMagpie).parent()->addNew<Sprite>("festival_magpie.png");
	magpie.setMirrored(end.x < start.x);
	magpie.setPosition(start);
	auto flight = curveTo(FLIGHT_SECONDS, start + CURVE_HEIGHT, end + CURVE_HEIGHT, end);
	magpie.run(sequence(ease(Ease::sineInOut, std::move(flight)), removeSelf()));
}
