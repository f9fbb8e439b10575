#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class TeamRoom;
struct DATA_FRIEND_INFO;

// Invites friends to the player's room or, once for each room, all players. Each kind of team has a screen derived from
// this one.
class TeamInviteUI : public DialogUI {
public:
	TeamInviteUI(TeamRoom &room, int barrier);

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	struct Row;
	void createList();
	void toggleRow(int position);
	void selectAll(bool isSelected);
	void inviteSelected();

	TeamRoom &room;
	const int barrier;
	List<Row> *list = nullptr;
	bool isAllSelected = false; // changed only by the box for all players
};
