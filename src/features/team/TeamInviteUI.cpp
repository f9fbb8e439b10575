#include "features/team/TeamInviteUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/team/TeamRoom.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"

struct TeamInviteUI::Row : DATA_FRIEND_INFO {
	explicit Row(const DATA_FRIEND_INFO &who) : DATA_FRIEND_INFO(who) {}
	bool isSelected = false;
};

// initUI() is only called when the list of friends has arrived. The player may leave the room before that, so subscribe
// here.
TeamInviteUI::TeamInviteUI(TeamRoom &room, int barrier) : room(room), barrier(barrier)
{
	keepSubscription(room.roomEvents.connect([this](const RoomEvent &news) {
		if(news.what == RoomEvent::left || (news.what == RoomEvent::called && isBuilt()))
			hideDlg();
	}));
}

std::vector<int> TeamInviteUI::onPullData()
{
	room.requestInvitablePlayers(barrier);
	return replyCommandNumbers<SCMD24021>();
}

void TeamInviteUI::initUI()
{
	constexpr int ROWS = 6;
	list = &List<Row>::createIn(node("nodeListBG"),
								{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	list->renderItemHandler = [](ListItem &cell, const Row &row) {
		Layout &form = cell.load("ui/team_invite_item");
		form.node("nodeCalled").setVisible(row.isSelected);
		form.node("sprTick").setVisible(row.isSelected);
		form.node("nodeWaits").setVisible(!row.isSelected);
		form.node<Label>("ttfName").setText(row.name);
		form.node<Label>("ttfLevel").setText(text("multiCopy.level_tip", row.lv));
		form.node<Label>("ttfCareer").setText(getCareerStr(row.career));
	};
	list->clickItemHandler = [this](const Row &, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		const int index = tap.cell.get_cell_id();
		Row &row = list->get_data()[index - 1];
		row.isSelected = !row.isSelected;
		list->refresh_item(index);
	};
	list->set_data({room.getInvitablePlayers().friends.begin(), room.getInvitablePlayers().friends.end()});
	onButton("onSelectAll", [this, all = false]() mutable {
		all = !all;
		node<MenuItem>("menuItemSelectAll").setSelected(all);
		for(Row &row : list->get_data())
			row.isSelected = all;
		list->refresh();
	});
	on("onInviteFriends", [this] { inviteSelected(); });
	on("onInviteAll", [this] { room.inviteAll(barrier); });
	node<MenuItem>("menuItemInviteAll").setEnabled(room.getInviteAllCounter() == 0);
}

void TeamInviteUI::inviteSelected()
{
	std::vector<ObjId> called;
	for(const Row &row : list->get_data())
		if(row.isSelected)
			called.push_back(row.player_id);
	if(called.empty())
		return showFailMsg(text("multiCopy.remind_select_friends"));
	room.inviteFriends(barrier, called);
}
