#include "features/revels/DoubleSevenActUI.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "features/revels/Revels.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int MAGPIES = 15;

const DoubleSeven &bridgeInfo()
{
	return the<ActivityController>().latestReply<DoubleSeven>();
}

// When a bridge is complete, the count starts again for a new bridge.
int countBridgeLanterns()
{
	return bridgeInfo().all_req > 0 ? bridgeInfo().all_submit % bridgeInfo().all_req : 0;
}

float getBridgeProgress()
{
	return bridgeInfo().all_req > 0 ? float(countBridgeLanterns()) / bridgeInfo().all_req : 0;
}

void listRewards(Node &place, const RewardItems &rewards)
{
	constexpr int SEEN = 7;
	constexpr float SIZE = 0.72f;
	place.removeChildren();
	auto &row = List<RewardItem>::createIn(place, {.repeat_x = SEEN, .enable_click = false});
	row.renderItemHandler = [](ListItem &cell, const RewardItem &reward) {
		auto &icon = cell.addNew<Node>();
		icon.setScale(SIZE);
		showGoodTips({reward}, icon);
	};
	row.set_data(rewards);
}
}

std::vector<int> DoubleSevenActUI::onPullData()
{
	the<GameSocket>().send(AskDoubleSeven{});
	return replyCommandNumbers<DoubleSeven>();
}

void DoubleSevenActUI::initUI()
{
	refreshOnReplies<LanternSubmitted>();
	keepSubscription(the<GameSocket>().subscribeTo<LanternSubmitted>([this](const LanternSubmitted &now) {
		if(now.ret == 0)
			playMagpieFlight();
	}));
	for(int bird = 1; bird <= MAGPIES; bird++)
		startSwaying(getMagpie(bird), {0, 4}, 0.5 + 0.06 * (bird % 4));
	listRewards(node("nodeAll"), bridgeInfo().all_rewards);
	listRewards(node("nodePlayer"), bridgeInfo().player_rewards);
	node<Label>("ttfAllRequire").setText(text("show_activity.double_sevent_require", bridgeInfo().all_req));
	node<Label>("ttfPlayerRequire").setText(std::to_string(bridgeInfo().player_req));
	onButton("onCommit", [] { the<GameSocket>().send(SubmitLantern{}); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_double_sevent")); });
}

void DoubleSevenActUI::refresh()
{
	const float share = getBridgeProgress();
	node<Label>("ttfPer").setText(fillPlaceholders("%d/%d", {countBridgeLanterns(), bridgeInfo().all_req}));
	node<Label>("ttfCurCommit").setText(std::to_string(bridgeInfo().player_submit));
	node<Gauge>("sprProgress").setPercent(share * 100);
	for(int bird = 1; bird <= MAGPIES; bird++)
		getMagpie(bird).setVisible(bird <= std::ceil(share * MAGPIES));
}

Node &DoubleSevenActUI::getMagpie(int number) const
{
	return node("sprMagpie" + std::to_string(number));
}

// A magpie flies from the button to the end of the bridge.
void DoubleSevenActUI::playMagpieFlight()
{
	constexpr double FLIGHT = 1.1;
	const int last = std::clamp<int>(std::ceil(getBridgeProgress() * MAGPIES), 1, MAGPIES);
	const Vec2 from = node("btnCommit").position(), to = getMagpie(last).position(), high{0, 160};
	auto &bird = getMagpie(last).parent()->addNew<Sprite>("festival_magpie.png");
	bird.setMirrored(to.x < from.x);
	bird.setPosition(from);
	bird.run(sequence(ease(Ease::sineInOut, curveTo(FLIGHT, from + high, to + high, to)), removeSelf()));
}
