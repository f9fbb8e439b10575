#pragma once
#include "net/messages/pt_11.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include <array>

// Whom the leader calls: pennants of his friends and of his guild, unfurled for whom he has chosen.
class Team3v3InviteUI : public Screen<Team3v3InviteUI> {
public:
	static constexpr const char *NAME = "Team3v3InviteUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	struct Invitable : DATA_FRIEND_INFO {
		explicit Invitable(const DATA_FRIEND_INFO &who) : DATA_FRIEND_INFO(who) {}
		bool is_invited = false;
	};
	void choose(int tab);
	void invite();

	std::array<std::vector<Invitable>, 2> people; // by tab
	int tab = 1;
	List<Invitable *> *list = nullptr;
};
