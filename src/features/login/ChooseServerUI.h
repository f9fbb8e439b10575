#pragma once
#include "features/login/ServerList.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// All game servers, in groups; the one that is tapped is where the player will log in.
class ChooseServerUI : public Screen<ChooseServerUI> {
public:
	static constexpr const char *NAME = "ChooseServerUI";

	explicit ChooseServerUI(std::shared_ptr<ServerList> info) : loginData(std::move(info)) {}

	void initUI() override;
	void refresh() override;

private:
	using Groups = List<ServerGroup>;
	Groups &groups(const std::string &place, ListOptions options);
	void renderGroupCell(ListItem &cell, const ServerGroup &group);
	void clickGroupCell(Groups &list, const ServerGroup &group);
	void renderServerInfoCell(ListItem &cell, int id);
	void clickServerInfoCell(int id);
	void login();
	void enter();

	std::shared_ptr<ServerList> loginData; // the login screen's own
	std::optional<int> chosen, entering;
	double patience = 0; // with the login to that server
	Groups *all = nullptr, *recommended = nullptr, *mine = nullptr;
	List<int> *servers = nullptr;
};
