#include "features/team3v3/Team3v3InviteUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/team3v3/Team3v3Controller.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Tab.h"

std::vector<int> Team3v3InviteUI::onPullData()
{
	the<Team3v3Controller>().queryInvitable(0);
	return awaits<SCMD24021>();
}

void Team3v3InviteUI::initUI()
{
	constexpr int ROWS = 4;
	list = &List<Invitable *>::in(node("nodeListBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	list->renderItemHandler = [](ListItem &cell, Invitable *who) {
		Layout &form = cell.load("ui/team_3v3_invite_item");
		form.node("nodeCalled").setVisible(who->is_invited);
		form.node("nodeWaits").setVisible(!who->is_invited);
		form.node<Label>("ttfName").setText(who->name);
		form.node<Label>("ttfLevel").setText(fill("Lv.%d", {who->lv}));
		form.node("nodePower").add(getCentredArtNum("common_zhandouli", who->power));
	};
	list->clickItemHandler = [this](Invitable *who, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		who->is_invited = !who->is_invited;
		list->refresh_item(tap.cell.get_cell_id());
	};
	on("onInvite", [this] { invite(); });
	keep(the<Team3v3Controller>().news.connect([this](const RoomNews &news) {
		if(news.what == RoomNews::called || news.what == RoomNews::left)
			hideDlg();
	}));
	Tab({.items = nodes<MenuItem>({"btnFriend", "btnGuildMember"}),
		 .labels = nodes<Label>({"ttfFriend", "ttfGuildMember"}),
		 .clickHandler = [this](int chosen, int) { choose(chosen); }});
}

void Team3v3InviteUI::refresh()
{
	const SCMD24021 &told = the<Team3v3Controller>().invitable();
	people = {std::vector<Invitable>(told.friends.begin(), told.friends.end()),
			  std::vector<Invitable>(told.guild_members.begin(), told.guild_members.end())};
	choose(tab);
}

void Team3v3InviteUI::choose(int chosen)
{
	tab = chosen;
	std::vector<Invitable *> rows;
	for(Invitable &who : people[tab - 1])
		rows.push_back(&who);
	list->set_data(rows);
	list->refresh();
}

void Team3v3InviteUI::invite()
{
	std::vector<ObjId> called;
	for(const Invitable &who : people[tab - 1])
		if(who.is_invited)
			called.push_back(who.player_id);
	if(called.empty())
		return showFailMsg(text("3v3.remind_select_friends"));
	the<Team3v3Controller>().inviteFriends(0, called);
}
