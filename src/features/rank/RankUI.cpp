/*
 * Shows one of five rankings at a time in a single list that all tabs share. The screen requests
 * all rankings at once, so changing the tab only reads another entry from RankController. Both
 * refresh and a change of tab lead to showRanks, which fills the list, and renderPlayer then draws
 * each cell according to the current tab.
 */
#include "features/rank/RankUI.h"
#include "core/MultiLang.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/friend/PlayerTips.h"
#include "features/rank/RankController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"

std::vector<int> RankUI::onPullData()
{
	the<RankController>().request_rank_list();
	return replyCommandNumbers<AllRankings>();
}

void RankUI::initUI()
{
	players = &List<DATA_RANK_PLAYER>::createIn(node("nodeList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	players->renderItemHandler = [this](ListItem &cell, const DATA_RANK_PLAYER &player) { renderPlayer(cell, player); };
	players->clickItemHandler = [](const DATA_RANK_PLAYER &player, ListTap) {
		// The card is a copy, so that the rank mode can be set without touching the list's data.
		PlayerCard card = player;
		card.isRankMode = true;
		showPlayerActions(card);
	};
	// A tap on the current tab must not scroll its list back to the top.
	const auto onTabSelected = [this](int tab, int previousTab) {
		if(tab != previousTab)
			showRanks(tab);
	};
	tabs = Tab(
		{.items = nodes<MenuItem>({"btn_tab_arena", "btn_tab_power", "btn_tab_level", "btn_tab_ring", "btn_tab_demon"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3", "ttfTab4", "ttfTab5"}),
		 .clickHandler = onTabSelected,
		 .defaultTab = initialTab});
	tabs.set_tab_visible(DEMON, the<RoleController>().is_function_open(FunctionIDS::Demon));
}

void RankUI::showRanks(int tab)
{
	constexpr int LAST_LISTED_RANK = 100;
	const auto &rankings = the<RankController>().getRankInfo();
	// Tabs count from 1, so tab 3 reads entry 2. If the server sent fewer rankings, an empty one
	// is shown instead: no players, and the player's own rank as not on the list.
	const DATA_RANK_DATA ranking = tab <= int(rankings.size()) ? rankings[tab - 1] : DATA_RANK_DATA();
	// A rank of 0 and one above 100 both count as not listed.
	const bool isListed = ranking.player_rank >= 1 && ranking.player_rank <= LAST_LISTED_RANK;
	node<Label>("ttfMyRank").setText(isListed ? std::to_string(ranking.player_rank) : text("arena.not_on_the_list"));
	node("ttfDemonLabel").setVisible(tab == DEMON);
	node("ttfPowerLabel").setVisible(tab != DEMON);
	node("ttfNobody").setVisible(ranking.rank_players.empty());

	players->set_data(ranking.rank_players);
	// The list may still be on a later page of the previous tab.
	players->set_page(1);
	players->refresh();
	players->prepareMoveIn();
	players->runActionMoveIn();
}

void RankUI::renderPlayer(ListItem &cell, const DATA_RANK_PLAYER &player)
{
	Layout &form = cell.load("ui/arena/arenaRankItem");
	showPlayerRank(form, player.rank);
	showPlayer(form, player);
	form.node<Label>("ttfLevel").setText(std::to_string(player.level));
	// Must match the column heading that showRanks chooses: contribution for demons, power for all
	// other tabs.
	const int64_t value = tabs.get_cur_tab() == DEMON ? player.contribution : player.power;
	form.node("nodeValue").add(createCentredDigitImages("common_num_yellow_", value));
}
