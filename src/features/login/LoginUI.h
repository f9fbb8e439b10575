#pragma once
#include "app/phone/PhoneEvents.h"
#include "engine/EditBox.h"
#include "engine/Layout.h"
#include "features/login/ServerList.h"

struct HttpAnswer;

// The login screen: the account, the choice of a server, and the login button.
class LoginUI : public Node {
public:
	static constexpr const char *WEB_NOTICE_TIME = "last_show_web_notice_time";

	LoginUI();
	static LoginUI *current(); // null if the login screen is not open
	static void refresh_login_info();

	bool validateAccount(); // if there is no account, opens the store's login and returns false
	void resizeStage();
	void check_login_info(std::function<void()> callback = {}); // fetches the list of servers
	void showWebNotice(); // at most once a day
	void destroy() { subscriptions.clear(); } // call when the player leaves this screen

protected:
	void onEnterStage() override;

private:
	void onStoreLogin(const StoreAccount &user);
	void onStoreLoginFailed();
	void onServerChosen(const ServerRecord &server);
	void onServerList(const HttpAnswer &answer, const std::function<void()> &callback);
	void readAccountField();
	void menuItemLogin();
	void menuItemSelectServer();

	std::shared_ptr<Layout> layout;
	EditBox *editboxAccount = nullptr;
	std::string account_id, token;
	std::optional<std::string> prev_account_id; // the account for which the server list was last shown
	std::shared_ptr<ServerList> login_info;
	int listRequests = 0; // number of requests for the server list; only the reply to the latest request counts
	std::optional<ServerRecord> serverData; // the chosen server
	std::vector<Subscription> subscriptions;
};
