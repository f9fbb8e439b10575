#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class TeamRoom;
struct DATA_FRIEND_INFO;

// Whom the player calls into his room: some of his friends, or once everybody. Each kind of teams has a screen of this.
class TeamInviteUI : public DialogUI {
public:
	TeamInviteUI(TeamRoom &room, int barrier);

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	struct Row;
	void invite();

	TeamRoom &room;
	const int barrier;
	List<Row> *list = nullptr;
};
