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

// Writes a line of text, and shrinks it if it is wider than `room`.
Label &write(ListItem &cell, const std::string &words, float size, float room)
{
	auto &line = cell.addNew<Label>(words, size);
	line.setAnchor({0, 0.5f});
	line.setScale(std::min(1.f, room / std::max(1.f, line.size().width)));
	return line;
}
}

std::vector<int> CampManagerUI::onPullData()
{
	camp().query_manager_info();
	return replyCommandNumbers<SCMD45015>();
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
	const bool works = camp().hasManager() || camp().has_management_rewards();
	node("nodeManagerDetail").setVisible(works);
	node("nodeEmployManager").setVisible(!works);
	const TimeLeft left = camp().get_manager_left_time();
	node("ttfLeftTimeEnd").setVisible(left.seconds() <= 0);
	node<Label>("ttfLeftTime").setText(format_time(0));
	countDown(node<Label>("ttfLeftTime"), left, format_time, [this] { node("ttfLeftTimeEnd").setVisible(true); });
	showManagerLog();
	showManagerRewards();
}

void CampManagerUI::showManagerLog()
{
	constexpr float MARGIN = 38, SIZE = 16;
	Node &place = node("nodeDetail");
	place.removeChildren();
	auto &list = List<DATA_CAMP_MANAGEMENT_INFO>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const DATA_CAMP_MANAGEMENT_INFO &deed) {
		const auto *who = the<CampCfg>().get_base_visitor_by_type_and_color(deed.type, deed.color);
		cell.addNew<Panel>("barracks_tally_" + std::to_string(std::min<int>(deed.color, 4)) + ".png",
						   Size{cell.width(), 32});
		const std::string words = text("camp.management_info_" + std::to_string(deed.type), who ? who->name : "",
									   formatRewardList(deed.rewards, "X"));
		write(cell, words, SIZE, cell.width() - MARGIN - SIZE).setX(MARGIN - cell.width() / 2);
	};
	list.set_data(camp().get_management_info());
}

void CampManagerUI::showManagerRewards()
{
	constexpr float SIZE = 20;
	constexpr Rgb UMBER{0x6E, 0x4A, 0x31};
	Node &place = node("nodeSettlement");
	place.removeChildren();
	auto &list = List<DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE &sum) {
		Label &who = write(cell, text("camp.management_rewards_" + std::to_string(sum.type), ""), SIZE, cell.width());
		who.setX(-cell.width() / 2);
		who.setColor(UMBER);
		Label &what = write(cell, formatRewardList(sum.rewards, "X"), SIZE, cell.width() - who.size().width);
		what.setAnchor({1, 0.5f});
		what.setX(cell.width() / 2);
		what.setColor(INK);
	};
	list.set_data(camp().get_management_rewards_by_type());
}

void CampManagerUI::employ_manager_success()
{
	showMsg(text("camp.employ_manager_success"));
	closeDlg();
}
