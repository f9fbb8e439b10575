/*
 * Shows two tabs of players, lets the user mark some of them and passes the marked ids to the
 * derived screen. refresh() copies the players into one vector for each tab, and the list widget
 * gets pointers to these copies. A tap therefore changes the same record that inviteSelected()
 * reads later.
 */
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
	playerList->renderItemHandler = [](ListItem &cell, Invitable *player) {
		Layout &layout = cell.load("ui/team_3v3_invite_item");
		layout.node("nodeCalled").setVisible(player->is_invited);
		layout.node("nodeWaits").setVisible(!player->is_invited);
		layout.node<Label>("ttfName").setText(player->name);
		layout.node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {player->lv}));
		layout.node("nodePower").add(createCentredDigitImages("common_zhandouli", player->power));
	};
	playerList->clickItemHandler = [this](Invitable *player, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		// The mark is kept in playersByTab, so it survives a change of tabs, but not refresh(),
		// which builds new records.
		player->is_invited = !player->is_invited;
		playerList->refresh_item(tap.cell.get_cell_id());
	};

	on("onInvite", [this] { inviteSelected(); });
	Tab({.items = nodes<MenuItem>({"btnFriend", "btnGuildMember"}),
		 .labels = nodes<Label>({"ttfFriend", "ttfGuildMember"}),
		 .clickHandler = [this](int tab, int) { showPlayersOfTab(tab); }});
}

void PennantInviteUI::refresh()
{
	const auto newPlayers = getInvitablePlayers();
	// Assigning the vectors invalidates the pointers that the list still holds, so
	// showPlayersOfTab() has to follow.
	for(size_t i = 0; i < playersByTab.size(); i++)
		playersByTab[i] = {newPlayers[i].begin(), newPlayers[i].end()};
	showPlayersOfTab(currentTab);
}

void PennantInviteUI::showPlayersOfTab(int tab)
{
	currentTab = tab;
	std::vector<Invitable *> rows;
	// Tabs count from 1 and the array from 0: tab 2 shows playersByTab[1].
	for(Invitable &player : playersByTab[currentTab - 1])
		rows.push_back(&player);
	playerList->set_data(rows);
	playerList->refresh();
}

void PennantInviteUI::inviteSelected()
{
	std::vector<ObjId> selectedPlayers;
	// Marks on the other tab are not sent.
	for(const Invitable &player : playersByTab[currentTab - 1])
		if(player.is_invited)
			selectedPlayers.push_back(player.player_id);
	if(selectedPlayers.empty())
		showFailMsg(text(getNobodySelectedTextKey()));
	else
		sendInvitations(selectedPlayers);
}
