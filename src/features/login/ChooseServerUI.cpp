/*
 * Fills three lists of server groups and a list of the servers in the chosen group, then starts
 * the login. Selections cascade: refresh() clicks the recommended group, clickGroupCell() fills
 * the server list and clicks its first server, and clickServerInfoCell() stores the id and
 * announces the server by an event. The login button and the return key both lead to
 * loginUnlessInMaintenance(), which calls startLogin() unless the server is down. When
 * LOGIN_INFO_CHANGED brings new data, the cascade runs again.
 */
#include "features/login/ChooseServerUI.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/LoginUI.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

namespace {
// By ServerState.
constexpr const char *STATE_ICONS[] = {"common_kongxian.png", "common_fanmang.png", "common_yongji.png",
									   "common_weihu.png"};
}

void ChooseServerUI::initUI()
{
	onButton("menuItemLogin", [this] { loginUnlessInMaintenance(); });

	servers = &List<int>::createIn(node("nodeServers"), {.repeat_x = 2, .repeat_y = 5, .enable_scroll = false});
	servers->renderItemHandler = [this](ListItem &cell, int id) { renderServerInfoCell(cell, id); };
	// click_item() reaches this handler too, with `byCode` set, so the cascade of selections makes
	// no sound.
	servers->clickItemHandler = [this](int id, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		clickServerInfoCell(id);
	};

	allGroups = &createGroupList("nodeAllServerGroup", {.repeat_y = 4, .direction = DIRECTION_VERTICAL});
	recommendedGroup = &createGroupList("nodeRecommendGroup", {.enable_scroll = false});
	recentGroup = &createGroupList("nodeHistoryGroup", {.enable_scroll = false});

	keepSubscription(the<Event>().Register(LOGIN_INFO_CHANGED, [this](const std::shared_ptr<ServerList> &info) {
		loginData = info;
		refresh();
	}));
	// The key doesn't go through the button, so alerts and the screen lock have to be checked
	// here.
	keepSubscription(the<Input>().onKeyPressed.connect([this](const std::string &key) {
		if(key == "return" && !isAlertActive() && !the<ScreenLock>().isLocked())
			loginUnlessInMaintenance();
	}));
}

ChooseServerUI::Groups &ChooseServerUI::createGroupList(const std::string &nodeName, ListOptions options)
{
	auto &list = Groups::createIn(node(nodeName), options);
	list.renderItemHandler = [this](ListItem &cell, const ServerGroup &group) { renderGroupCell(cell, group); };
	// The handler passes its own list along, because clickGroupCell() must know which of the three
	// lists keeps its selection.
	list.clickItemHandler = [this, &list](const ServerGroup &group, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		clickGroupCell(list, group);
	};
	return list;
}

void ChooseServerUI::refresh()
{
	// The old choice may not exist in the new data. If no server is recommended, nothing is chosen
	// and the login button does nothing until the player picks a server.
	chosenServer.reset();
	servers->set_data({});
	allGroups->set_data(groupServersByTens(*loginData));
	recommendedGroup->set_data({{.name = text("login.recommend_servers"), .zone_list = loginData->recommend}});
	recentGroup->set_data({{.name = text("login.my_servers"), .zone_list = loginData->recent}});
	if(!loginData->recommend.empty())
		recommendedGroup->click_item(1);
}

void ChooseServerUI::renderGroupCell(ListItem &cell, const ServerGroup &group)
{
	Layout &form = cell.load("ui/choose_server_group");
	form.node("special").setVisible(!group.is_normal_group);
	form.node<Label>("ttfName").setText(group.name);
}

// Only one group is selected across the three lists.
void ChooseServerUI::clickGroupCell(Groups &list, const ServerGroup &group)
{
	// Items count from 1, so 0 clears a selection. The server list is cleared as well, since its
	// selection belongs to the previous group.
	for(ListView *view : std::initializer_list<ListView *>{allGroups, recommendedGroup, recentGroup, servers})
		if(view != &list)
			view->set_selected_item(0);
	servers->set_data(group.zone_list);
	if(!group.zone_list.empty())
		servers->click_item(1);
}

void ChooseServerUI::renderServerInfoCell(ListItem &cell, int id)
{
	const auto found = loginData->servers.find(id);
	if(found == loginData->servers.end())
		return;
	ServerRecord &server = found->second;
	if(server.is_recommend && server.state != ServerState::eMaintain)
		server.state = ServerState::eRed; // changes the shared list, so all screens see it
	Layout &form = cell.load("ui/choose_server_item");
	form.node<Label>("ttfName").setText(server.name);
	if(server.state == ServerState::eMaintain)
		form.node("ttfName").setColor(the<LayoutStyles>().color("ash"));
	// The state is used directly as an index, so a new ServerState also needs an icon at the
	// matching place.
	form.node<Sprite>("state").setFrame(STATE_ICONS[server.state]);
	form.node("ribbon").setVisible(server.is_recommend);
}

void ChooseServerUI::clickServerInfoCell(int id)
{
	const auto found = loginData->servers.find(id);
	if(found == loginData->servers.end())
		return;
	chosenServer = id;
	// A copy, which stays valid even if a handler of the event replaces `loginData`.
	const ServerRecord server = found->second;
	the<Event>().Trigger(CHOOSE_SERVER_INFO_CHANGED, server);
}

void ChooseServerUI::loginUnlessInMaintenance()
{
	if(!chosenServer)
		return;
	// at() relies on `chosenServer` being in the list: it is set only to an id that was found
	// there, and refresh() clears it when new data arrives.
	if(loginData->servers.at(*chosenServer).state != ServerState::eMaintain)
		return startLogin();
	showAlert(
		AlertOK{.content = text("login.server_under_maintain"), .okCallback = [] { LoginUI::refresh_login_info(); }});
}

// Nothing shows that a login is under way, so on a slow connection the player taps again. Starting over each time would
// keep the login from ever finishing.
void ChooseServerUI::startLogin()
{
	constexpr double MAX_LOGIN_SECONDS = 5; // then the player can start over
	using enum LoginPhase;
	const LoginPhase phase = the<Session>().phase;
	const bool isLoggingIn = phase == Connecting || phase == LoggingIn || phase == ListingRoles;
	const double now = the<Theatre>().engineTime();
	// A tap is dropped only if all three conditions hold. After a tap at 100 s, `ignoreTapsUntil`
	// is 105: a tap on the same server at 103 s is ignored while the login is under way, and one
	// at 105 s starts over. Another server, or an attempt that has already failed, can be tried at
	// once.
	if(isLoggingIn && pendingServer == chosenServer && now < ignoreTapsUntil)
		return;
	pendingServer = chosenServer;
	ignoreTapsUntil = now + MAX_LOGIN_SECONDS;
	the<LoginController>().platformLogin();
}
