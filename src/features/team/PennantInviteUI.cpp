#include "features/team/PennantInviteUI.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Tab.h"

void PennantInviteUI::initUI()
{
	constexpr int ROWS = 4;
	playerList = &List<Invitable *>::createIn(node("nodeListBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	playerList->renderItemHandler = [](ListItem &cell, Invitable *who) {
		Layout &form = cell.load("ui/team_3v3_invite_item");
		form.node("nodeCalled").setVisible(who->is_invited);
		form.node("nodeWaits").setVisible(!who->is_invited);
		form.node<Label>("ttfName").setText(who->name);
		form.node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {who->lv}));
		form.node("nodePower").add(createCentredDigitImages("common_zhandouli", who->power));
	};
	playerList->clickItemHandler = [this](Invitable *who, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		who->is_invited = !who->is_invited;
		playerList->refresh_item(tap.cell.get_cell_id());
	};
	on("onInvite", [this] { inviteSelected(); });
	Tab({.items = nodes<MenuItem>({"btnFriend", "btnGuildMember"}),
		 .labels = nodes<Label>({"ttfFriend", "ttfGuildMember"}),
		 .clickHandler = [this](int chosen, int) { showPlayersOfTab(chosen); }});
}

void PennantInviteUI::refresh()
{
	const auto told = getInvitablePlayers();
	for(size_t i = 0; i < playersByTab.size(); i++)
		playersByTab[i] = {told[i].begin(), told[i].end()};
	showPlayersOfTab(currentTab);
}

void PennantInviteUI::showPlayersOfTab(int chosen)
{
	currentTab = chosen;
	std::vector<Invitable *> rows;
	for(Invitable &who : playersByTab[currentTab - 1])
		rows.push_back(&who);
	playerList->set_data(rows);
	playerList->refresh();
}

void PennantInviteUI::inviteSelected()
{
	std::vector<ObjId> called;
	for(const Invitable &who : playersByTab[currentTab - 1])
		if(who.is_invited)
			called.push_back(who.player_id);
	if(called.empty())
		showFailMsg(text(getNobodySelectedTextKey()));
	else
		sendInvitations(called);
}
