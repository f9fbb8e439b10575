#include "features/arena/ArenaWorship.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/arena/ArenaController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

namespace {
constexpr int SLOTS = 3;

std::string nodeName(const char *node, int slot, const char *rest = "")
{
	return node + std::to_string(slot) + rest;
}

const DATA_ARENA_ADMIRE_INFO *playerInShrine(int slot) // null for an empty shrine
{
	const auto &all = the<ArenaController>().getWorshipInfo().admire_infos;
	return slot <= std::ssize(all) && all[slot - 1].player_id ? &all[slot - 1] : nullptr;
}
}

std::vector<int> ArenaWorship::onPullData()
{
	the<ArenaController>().requestArenaWorship();
	return replyCommandNumbers<SCMD23006>();
}

void ArenaWorship::initUI()
{
	for(int slot = 1; slot <= SLOTS; slot++) {
		onButton(nodeName("onMoby", slot), [slot] {
			if(const auto *who = playerInShrine(slot))
				the<ArenaController>().worship(who->player_id);
		});
		onButton(nodeName("onPttq", slot), [] { the<ArenaController>().worshipWithAll(); });
	}
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	node<Label>("ttfCoin").setText(format_currency_num(role.get_coin()));
	node<Label>("ttfLilian").setText(std::to_string(role.get_experience()));
	worshipText = node<Label>("ttfMoby1").text();
	refreshOnReplies<SCMD23007>();
	keepSubscription(the<GameSocket>().subscribeTo<SCMD23009>([](const SCMD23009 &news) {
		if(news.admire_flag == 1 && the<ArenaController>().getWorshipInfo().admire_flag == 1)
			the<ArenaController>().requestArenaWorship(); // a new day has begun
	}));
}

void ArenaWorship::refresh()
{
	for(int slot = 1; slot <= SLOTS; slot++)
		showShrine(slot, playerInShrine(slot));
	showWorshipRewards();
}

void ArenaWorship::showShrine(int slot, const DATA_ARENA_ADMIRE_INFO *player)
{
	const bool done = the<ArenaController>().getWorshipInfo().admire_flag == 1;
	for(const char *lit : {"nodeLit", "nodeIncense"})
		node(nodeName(lit, slot)).setVisible(player);
	node(nodeName("nodeEmpty", slot)).setVisible(!player);
	node(nodeName("btnPttq", slot)).setVisible(!player);
	auto &worship = node<MenuItem>(nodeName("menuItemMoby", slot));
	worship.setVisible(player);
	worship.setEnabled(!done);
	node<Label>(nodeName("ttfMoby", slot)).setText(done ? text("arena.mobai_enabled_false") : worshipText);
	node<Label>(nodeName("ttfPlayer", slot, "Name")).setText(player ? player->name : "");
	const auto *gain = player && !player->reward_items.empty() ? &player->reward_items.front() : nullptr;
	node<Label>(nodeName("ttfGain", slot)).setText(gain ? "+" + std::to_string(gain->num) : "");
	node(nodeName("sprGain", slot)).setVisible(gain);
	if(gain)
		node<Sprite>(nodeName("sprGain", slot)).setFrame(getCurrencySpriteFrameName(gain->type));
	node<Label>(nodeName("ttfMobyTimes", slot))
		.setText(text("arena.admire_times") + std::to_string(player ? player->admire_times : 0));
	Node &place = node(nodeName("nodeRole", slot));
	place.removeChildren();
	if(player)
		place.add(RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(player->career, player->gender).res_id));
}

// If the player is in a shrine, shows the rewards that other players' worship has brought.
void ArenaWorship::showWorshipRewards()
{
	const SCMD23006 &info = the<ArenaController>().getWorshipInfo();
	const bool mine = std::ranges::any_of(info.admire_infos,
										  [](auto &it) { return it.player_id == the<RoleController>().getRoleID(); });
	node("nodeThanks").setVisible(mine && !info.admired_rewards.empty());
	if(info.admired_rewards.empty())
		return;
	const RewardItem gain = info.admired_rewards.front();
	node<Label>("ttf1000times")
		.setText(text("arena.mobai_tips") + translateRewardItemToString(gain) + "X" + std::to_string(gain.num));
}
