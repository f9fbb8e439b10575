#pragma once
#include "features/login/ServerList.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// All game servers, in groups. The player logs in to the server that was tapped last.
class ChooseServerUI : public Screen<ChooseServerUI> {
public:
	static constexpr const char *NAME = "ChooseServerUI";

	explicit ChooseServerUI(std::shared_ptr<ServerList> info) : loginData(std::move(info)) {}

	void initUI() override;
	void refresh() override;

private:
	using Groups = List<ServerGroup>;
	Groups &createGroupList(const std::string &nodeName, ListOptions options);
	void renderGroupCell(ListItem &cell, const ServerGroup &group);
	void clickGroupCell(Groups &list, const ServerGroup &group);
	void renderServerInfoCell(ListItem &cell, int id);
	void clickServerInfoCell(int id);
	void loginUnlessInMaintenance();
	void startLogin();

	std::shared_ptr<ServerList> loginData; // shared with the login screen
	std::optional<int> chosenServer, pendingServer; // the latter is the server of the last login attempt
	double ignoreTapsUntil = 0; // time until which another tap on the login button is ignored
	Groups *allGroups = nullptr, *recommendedGroup = nullptr, *recentGroup = nullptr;
	List<int> *servers = nullptr;
};
