/*
 * Shows a shared drive in which players submit lanterns to build a bridge of magpies. The screen
 * asks the server for the drive's record and names it as the data to wait for. initUI fills in the
 * rewards and requirements, while refresh redraws the amounts that change with submissions.
 */
#include "features/activity/DoubleSevenActUI.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int MAGPIES = 15;

// Looks the record up at each call, so the callers don't hold on to an older one.
const DoubleSeven &drive()
{
	return the<ActivityController>().last<DoubleSeven>();
}

void listRewards(Node &place, const RewardItems &rewards)
{
	constexpr int SEEN = 7;
	constexpr float SIZE = 0.72f;
	// Clears the place first, so that a repeated call replaces the row of rewards.
	place.removeAll();
	auto &row = List<RewardItem>::in(place, {.repeat_x = SEEN, .enable_click = false});
	row.renderItemHandler = [](ListItem &cell, const RewardItem &reward) {
		auto &icon = cell.make<Node>();
		icon.setScale(SIZE);
		showGoodTips({reward}, icon);
	};
	row.set_data(rewards);
}
}

std::vector<int> DoubleSevenActUI::onPullData()
{
	the<GameSocket>().send(AskDoubleSeven{});
	return awaits<DoubleSeven>();
}

void DoubleSevenActUI::initUI()
{
	refreshOn<LanternSubmitted>();
	listRewards(node("nodeAll"), drive().all_rewards);
	listRewards(node("nodePlayer"), drive().player_rewards);
	node<Label>("ttfAllRequire").setText(text("show_activity.double_sevent_require", drive().all_req));
	node<Label>("ttfPlayerRequire").setText(std::to_string(drive().player_req));
	onButton("onCommit", [] { the<GameSocket>().send(SubmitLantern{}); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_double_sevent")); });
}

// The bridge begins anew each time that it is whole.
void DoubleSevenActUI::refresh()
{
	// The remainder drops finished bridges: with 100 needed and 230 submitted, `have` is 30 and
	// the share 0.3. At exactly 200 it is 0 again. A need of 0 gives an empty bridge instead of a
	// division by zero.
	const int need = drive().all_req, have = need > 0 ? drive().all_submit % need : 0;
	const float share = need > 0 ? float(have) / need : 0;
	node<Label>("ttfPer").setText(fill("%d/%d", {have, need}));
	node<Label>("ttfCurCommit").setText(std::to_string(drive().player_submit));
	node<Gauge>("sprProgress").setPercent(share * 100);
	// Rounds up, so the first lantern already brings a bird: a share of 0.3 makes 4.5 and shows 5
	// of the 15.
	for(int bird = 1; bird <= MAGPIES; bird++)
		node("sprMagpie" + std::to_string(bird)).setVisible(bird <= std::ceil(share * MAGPIES));
}
