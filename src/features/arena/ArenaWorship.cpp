/*
 * Shows up to three champions in numbered shrines and lets the player worship one of them. The
 * data is the ArenaChampions message held by ArenaController: opening the screen requests it, and
 * refresh redraws each shrine from it and then the rewards that the player has received. Shrines
 * count from 1, as in the layout's names, while the message's list counts from 0. A single flag
 * for the player's own worship disables the buttons of all shrines together.
 */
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
constexpr int SHRINES = 3;

// The layout contains each part of a shrine three times, with the shrine's number in its name.
std::string getPartName(const char *part, int slot, const char *ending = "")
{
	// For example, "ttfPlayer", 2 and "Name" give "ttfPlayer2Name", while "nodeRole" and 3 give
	// "nodeRole3".
	return part + std::to_string(slot) + ending;
}

// Returns null for an empty shrine.
const DATA_ARENA_ADMIRE_INFO *getPlayerInShrine(int slot)
{
	const auto &players = the<ArenaController>().getWorshipInfo().admire_infos;
	// With two players in the list, shrine 3 ends here, before it would read past the end. An
	// entry whose player id is 0 counts as empty too.
	if(slot > std::ssize(players))
		return nullptr;
	const auto &player = players[slot - 1];
	return player.player_id ? &player : nullptr;
}
}

std::vector<int> ArenaWorship::onPullData()
{
	the<ArenaController>().requestArenaWorship();
	return replyCommandNumbers<ArenaChampions>();
}

void ArenaWorship::initUI()
{
	for(int slot = 1; slot <= SHRINES; slot++) {
		// The handler keeps only the shrine's number and looks the player up on each click. A
		// stored pointer could dangle once a new reply has replaced the list.
		onButton(getPartName("onMoby", slot), [slot] {
			if(const auto *player = getPlayerInShrine(slot))
				the<ArenaController>().worship(player->player_id);
		});
		onButton(getPartName("onPttq", slot), [] { the<ArenaController>().worshipWithAll(); });
	}

	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	node<Label>("ttfCoin").setText(format_currency_num(role.get_coin()));
	node<Label>("ttfLilian").setText(std::to_string(role.get_experience()));

	// Has to be read before the first refresh, since showShrine overwrites the label. The text of
	// shrine 1 serves for all three.
	worshipText = node<Label>("ttfMoby1").text();

	refreshOnReplies<ArenaChampionWorshipped>();
	keepSubscription(the<GameSocket>().subscribeTo<ArenaNews>([](const ArenaNews &news) {
		// The controller's flag is 1 if the player has worshipped. Only then can the news make the
		// stored data outdated, so otherwise nothing is requested.
		if(news.admire_flag == 1 && the<ArenaController>().getWorshipInfo().admire_flag == 1)
			the<ArenaController>().requestArenaWorship(); // a new day has begun
	}));
}

void ArenaWorship::refresh()
{
	for(int slot = 1; slot <= SHRINES; slot++)
		showShrine(slot, getPlayerInShrine(slot));
	showWorshipRewards();
}

void ArenaWorship::showShrine(int slot, const DATA_ARENA_ADMIRE_INFO *player)
{
	const bool isEmpty = player == nullptr;
	node(getPartName("nodeLit", slot)).setVisible(!isEmpty);
	node(getPartName("nodeIncense", slot)).setVisible(!isEmpty);
	node(getPartName("nodeEmpty", slot)).setVisible(isEmpty);
	node(getPartName("btnPttq", slot)).setVisible(isEmpty);

	const bool hasWorshipped = the<ArenaController>().getWorshipInfo().admire_flag == 1;
	auto &worshipButton = node<MenuItem>(getPartName("menuItemMoby", slot));
	worshipButton.setVisible(!isEmpty);
	worshipButton.setEnabled(!hasWorshipped);
	node<Label>(getPartName("ttfMoby", slot)).setText(hasWorshipped ? text("arena.mobai_enabled_false") : worshipText);

	// Only the first reward is shown. The check for an empty shrine comes first, because player is
	// null then; a player without rewards also leads to null.
	const auto *reward = !isEmpty && !player->reward_items.empty() ? &player->reward_items.front() : nullptr;
	node<Label>(getPartName("ttfGain", slot)).setText(reward ? "+" + std::to_string(reward->num) : "");
	node(getPartName("sprGain", slot)).setVisible(reward);
	if(reward)
		node<Sprite>(getPartName("sprGain", slot)).setFrame(getCurrencySpriteFrameName(reward->type));

	const int worshipCount = isEmpty ? 0 : player->admire_times;
	node<Label>(getPartName("ttfMobyTimes", slot)).setText(text("arena.admire_times") + std::to_string(worshipCount));
	node<Label>(getPartName("ttfPlayer", slot, "Name")).setText(isEmpty ? "" : player->name);
	Node &figureParent = node(getPartName("nodeRole", slot));
	// Removes the figure of the previous refresh, also when the shrine has become empty.
	figureParent.removeChildren();
	if(!isEmpty) {
		const auto &look = the<RoleTpltCfg>().getByCareerGender(player->career, player->gender);
		figureParent.add(RoleGraph::create(look.res_id));
	}
}

// If the player is in a shrine, shows the rewards that other players' worship has brought.
void ArenaWorship::showWorshipRewards()
{
	const ArenaChampions &info = the<ArenaController>().getWorshipInfo();
	const ObjId ownId = the<RoleController>().getRoleID();
	const bool isInShrine =
		std::ranges::any_of(info.admire_infos, [&](auto &player) { return player.player_id == ownId; });
	node("nodeThanks").setVisible(isInShrine && !info.admired_rewards.empty());
	// front() needs at least one entry, so an empty list ends the method once nodeThanks is
	// hidden.
	if(info.admired_rewards.empty())
		return;
	const RewardItem reward = info.admired_rewards.front();
	node<Label>("ttf1000times")
		.setText(text("arena.mobai_tips") + translateRewardItemToString(reward) + "X" + std::to_string(reward.num));
}
