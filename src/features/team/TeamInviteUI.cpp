/*
 * Lets the player choose friends from a list and asks the TeamRoom to invite them, or to invite
 * everybody. Opening it requests the list of friends, and initUI() then copies the reply into rows
 * that carry their own selection. The dialog does not close itself on a tap: it waits for the
 * room's event that the invitations were sent, so a refused request leaves the selection in place.
 */
#include "features/team/TeamInviteUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/team/TeamRoom.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"

// Defined here because the header only needs a pointer to a list of rows.
struct TeamInviteUI::Row : DATA_FRIEND_INFO {
	explicit Row(const DATA_FRIEND_INFO &player) : DATA_FRIEND_INFO(player) {}
	bool isSelected = false;
};

// initUI() is only called when the list of friends has arrived. The player may leave the room before that, so subscribe
// here.
TeamInviteUI::TeamInviteUI(TeamRoom &room, int barrier) : room(room), barrier(barrier)
{
	keepSubscription(room.roomEvents.connect([this](const RoomEvent &event) {
		// The buttons get their handlers in initUI(), so an event before that cannot answer a
		// request from this dialog.
		const bool areInvitationsSent = event.what == RoomEvent::invitationsSent && isBuilt();
		if(event.what == RoomEvent::left || areInvitationsSent)
			hideDlg();
	}));
}

std::vector<int> TeamInviteUI::onPullData()
{
	room.requestInvitablePlayers(barrier);
	// The numbers name the reply that the dialog has to wait for.
	return replyCommandNumbers<InvitableTeammates>();
}

void TeamInviteUI::initUI()
{
	createList();
	onButton("onSelectAll", [this] {
		// Tapping single rows does not change this flag. After selecting all and clearing one row,
		// the next tap on the box therefore clears the rest.
		isAllSelected = !isAllSelected;
		selectAll(isAllSelected);
	});
	on("onInviteFriends", [this] { inviteSelected(); });
	on("onInviteAll", [this] { room.inviteAll(barrier); });
	// TeamRoom counts the successful invitations to all players, so the button is disabled once
	// one has been sent for this room.
	node<MenuItem>("menuItemInviteAll").setEnabled(room.getInviteAllCounter() == 0);
}

void TeamInviteUI::createList()
{
	constexpr int ROWS = 6;
	list = &List<Row>::createIn(node("nodeListBG"),
								{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	list->renderItemHandler = [](ListItem &cell, const Row &row) {
		Layout &layout = cell.load("ui/team_invite_item");
		layout.node("nodeCalled").setVisible(row.isSelected);
		layout.node("sprTick").setVisible(row.isSelected);
		layout.node("nodeWaits").setVisible(!row.isSelected);
		layout.node<Label>("ttfName").setText(row.name);
		layout.node<Label>("ttfLevel").setText(text("multiCopy.level_tip", row.lv));
		layout.node<Label>("ttfCareer").setText(getCareerStr(row.career));
	};
	list->clickItemHandler = [this](const Row &, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		toggleRow(tap.cell.get_cell_id());
	};
	const auto &friends = room.getInvitablePlayers().friends;
	// The rows are copies, so selecting them leaves the room's data alone, and a new dialog starts
	// with nobody selected.
	list->set_data({friends.begin(), friends.end()});
}

// Positions count from 1.
void TeamInviteUI::toggleRow(int position)
{
	// The list's data counts from 0, so position 1 is element 0.
	Row &row = list->get_data()[position - 1];
	row.isSelected = !row.isSelected;
	list->refresh_item(position);
}

void TeamInviteUI::selectAll(bool isSelected)
{
	node<MenuItem>("menuItemSelectAll").setSelected(isSelected);
	// Changes the data of rows that are scrolled out of view too, so the whole list is drawn again
	// afterwards.
	for(Row &row : list->get_data())
		row.isSelected = isSelected;
	list->refresh();
}

void TeamInviteUI::inviteSelected()
{
	std::vector<ObjId> selectedPlayers;
	for(const Row &row : list->get_data())
		if(row.isSelected)
			selectedPlayers.push_back(row.player_id);
	if(selectedPlayers.empty())
		return showFailMsg(text("multiCopy.remind_select_friends"));
	room.inviteFriends(barrier, selectedPlayers);
}
