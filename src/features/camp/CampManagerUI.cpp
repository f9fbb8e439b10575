/*
 * Shows either the offer to hire a manager or his work log and the rewards collected so far.
 * Opening the screen asks the server for a report, and refresh then rebuilds everything from the
 * controller's data. The two lists are drawn by free functions, one for log entries and one for
 * reward sums, which share addLine to fit their text into a row. Requests from the buttons go
 * straight to the controller.
 */
#include "features/camp/CampManagerUI.h"
#include "config/tables/CampCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/camp/CampController.h"
#include "features/camp/CampRules.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"

namespace {
constexpr int ROWS = 8;

// Adds a line of text, and shrinks it if it is wider than `maxWidth`.
Label &addLine(ListItem &cell, const std::string &lineText, float fontSize, float maxWidth)
{
	auto &line = cell.addNew<Label>(lineText, fontSize);
	line.setAnchor({0, 0.5f});
	// A text 400 wide in a space of 300 is scaled to 0.75, while a shorter one keeps its size. The
	// inner limit of 1 avoids a division by zero for an empty text.
	line.setScale(std::min(1.f, maxWidth / std::max(1.f, line.size().width)));
	return line;
}

void renderLogEntry(ListItem &cell, const DATA_CAMP_MANAGEMENT_INFO &entry)
{
	constexpr float FONT_SIZE = 16, LEFT_MARGIN = 38, RIGHT_MARGIN = 16;
	constexpr int LAST_COLOR = 4; // the highest quality with a picture of its own
	// A quality above 4 uses the picture of 4.
	const std::string picture = "barracks_tally_" + std::to_string(std::min<int>(entry.color, LAST_COLOR)) + ".png";
	cell.addNew<Panel>(picture, Size{cell.width(), 32});

	const auto *visitor = the<CampCfg>().get_base_visitor_by_type_and_color(entry.type, entry.color);
	const std::string visitorName = visitor ? visitor->name : "";
	const std::string lineText =
		text("camp.management_info_" + std::to_string(entry.type), visitorName, formatRewardList(entry.rewards, "X"));
	Label &line = addLine(cell, lineText, FONT_SIZE, cell.width() - LEFT_MARGIN - RIGHT_MARGIN);
	// Positions count from the middle of the cell, so in a cell 400 wide the text starts at -162,
	// which is 38 from the left edge.
	line.setX(LEFT_MARGIN - cell.width() / 2);
}

void renderRewardSum(ListItem &cell, const DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE &sum)
{
	constexpr float FONT_SIZE = 20;
	constexpr Rgb UMBER{0x6E, 0x4A, 0x31};
	const std::string title = text("camp.management_rewards_" + std::to_string(sum.type), "");
	Label &titleLabel = addLine(cell, title, FONT_SIZE, cell.width());
	titleLabel.setX(-cell.width() / 2);
	titleLabel.setColor(UMBER);

	// The title is placed first, and the rewards have to fit into the width that it leaves.
	const float widthLeft = cell.width() - titleLabel.size().width;
	Label &rewardLabel = addLine(cell, formatRewardList(sum.rewards, "X"), FONT_SIZE, widthLeft);
	// Anchored at its right end, the text stays flush with the right edge even when it is shrunk.
	rewardLabel.setAnchor({1, 0.5f});
	rewardLabel.setX(cell.width() / 2);
	rewardLabel.setColor(INK);
}
}

std::vector<int> CampManagerUI::onPullData()
{
	// The request goes out here, and the returned numbers name the reply that belongs to it.
	camp().query_manager_info();
	return replyCommandNumbers<BarracksManagerReport>();
}

void CampManagerUI::initUI()
{
	onButton("menuItemEmployManager", [] { camp().employ_manager(); });
	onButton("menuItemTakeRewards", [this] {
		camp().take_management_rewards();
		hideDlg();
	});
	onButton("onCloseDlg", [this] { hideDlg(); });
}

void CampManagerUI::refresh()
{
	// Rewards can remain after the manager's time is over. The details stay visible then, because
	// the player still has to collect them.
	const bool showsWork = camp().hasManager() || camp().has_management_rewards();
	node("nodeManagerDetail").setVisible(showsWork);
	node("nodeEmployManager").setVisible(!showsWork);

	const TimeLeft timeLeft = camp().get_manager_left_time();
	node("ttfLeftTimeEnd").setVisible(timeLeft.seconds() <= 0);
	node<Label>("ttfLeftTime").setText(format_time(0));
	// If the time runs out while the screen is open, the callback shows the note that the
	// visibility check above has hidden.
	countDown(node<Label>("ttfLeftTime"), timeLeft, format_time, [this] { node("ttfLeftTimeEnd").setVisible(true); });

	showManagerLog();
	showManagerRewards();
}

void CampManagerUI::showManagerLog()
{
	Node &place = node("nodeDetail");
	// refresh can run more than once on the same screen; without this a new list would lie on top
	// of the old one.
	place.removeChildren();
	auto &list = List<DATA_CAMP_MANAGEMENT_INFO>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = renderLogEntry;
	list.set_data(camp().get_management_info());
}

void CampManagerUI::showManagerRewards()
{
	Node &place = node("nodeSettlement");
	place.removeChildren();
	auto &list = List<DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = renderRewardSum;
	list.set_data(camp().get_management_rewards_by_type());
}

void CampManagerUI::employ_manager_success()
{
	showMsg(text("camp.employ_manager_success"));
	closeDlg();
}
