#include "features/rank/RankUI.h"
#include "core/MultiLang.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/friend/PlayerTips.h"
#include "features/rank/RankController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"

namespace {
constexpr int ROWS = 5, LAST_LISTED = 100;
}

std::vector<int> RankUI::onPullData()
{
	the<RankController>().request_rank_list();
	return replyCommandNumbers<SCMD13999>();
}

void RankUI::initUI()
{
	players = &List<DATA_RANK_PLAYER>::createIn(node("nodeList"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	players->renderItemHandler = [this](ListItem &cell, const DATA_RANK_PLAYER &player) { renderPlayer(cell, player); };
	players->clickItemHandler = [](const DATA_RANK_PLAYER &player, ListTap) {
		PlayerCard card = player;
		card.isRankMode = true;
		showPlayerActions(card);
	};
	tabs = Tab(
		{.items = nodes<MenuItem>({"btn_tab_arena", "btn_tab_power", "btn_tab_level", "btn_tab_ring", "btn_tab_demon"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3", "ttfTab4", "ttfTab5"}),
		 .clickHandler = [this](int tab, int) { showRanks(tab); },
		 .defaultTab = initialTab});
	tabs.set_tab_visible(DEMON, the<RoleController>().is_function_open(FunctionIDS::Demon));
}

void RankUI::showRanks(int tab)
{
	const auto &all = the<RankController>().getRankInfo();
	const DATA_RANK_DATA ranks = tab <= int(all.size()) ? all[tab - 1] : DATA_RANK_DATA();
	const bool listed = ranks.player_rank >= 1 && ranks.player_rank <= LAST_LISTED;
	node<Label>("ttfMyRank").setText(listed ? std::to_string(ranks.player_rank) : text("arena.not_on_the_list"));
	node("ttfDemonLabel").setVisible(tab == DEMON);
	node("ttfPowerLabel").setVisible(tab != DEMON);
	node("ttfNobody").setVisible(ranks.rank_players.empty());
	players->set_data(ranks.rank_players);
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
	form.node("nodeValue")
		.add(createCentredDigitImages("common_num_yellow_",
									  tabs.get_cur_tab() == DEMON ? player.contribution : player.power));
}
