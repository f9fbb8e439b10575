#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Players recommended by the server. All selected ones are invited as friends.
class RecommendFriendsUI : public Screen<RecommendFriendsUI> {
public:
	static constexpr const char *NAME = "RecommendFriendsUI";
	void initUI() override;

private:
	struct Recommended : DATA_FRIEND_INFO {
		bool is_invited = true;
	};
	void setAllSelected(bool isSelected);
	void onAddFriends();

	List<Recommended> *players = nullptr;
	bool areAllSelected = true;
};
