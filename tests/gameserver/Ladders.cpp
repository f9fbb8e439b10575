#include "gameserver/Ladders.h"
#include "config/tables/RankRewards.h"
#include "config/tables/VipCfg.h"
#include "gameserver/Finery.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"

namespace {
constexpr int BEHIND = 3; // bots are at most this many levels below the player, so that new players can beat some
constexpr size_t REPORTS = 16; // maximum number of stored reports

struct Places {
	std::map<int, std::vector<ObjId>> ofLadder;
};

struct Purchases {
	std::map<int, int> of; // number of extra fights bought, by function
};

const Kept ladders("ladders", Ladder::keep);

const Kept purchases("fightsBought", keepToday<Purchases, &Purchases::of>);
}

// All players of a server share one ranking per function. It is stored with the first bot.
std::vector<ObjId> &Ladder::places() const
{
	const auto all = company(player.server);
	auto &places = all.front()->its<Places>().ofLadder[function];
	if(places.empty()) {
		for(auto &it : all)
			places.push_back(it->id);
		// Saved ranks. The best are inserted first, because each insertion moves all lower ranks down.
		std::multimap<int, ObjId> before;
		for(auto &[account, roles] : player.server.allRoles())
			for(auto &it : roles)
				if(const auto &its = it->its<Records>(); its.contains(function) && its.at(function).place)
					before.emplace(its.at(function).place, it->id);
		for(auto &[place, who] : before)
			places.insert(places.begin() + std::min<int>(place - 1, std::ssize(places)), who);
	}
	if(std::ranges::find(places, player.id) == places.end())
		places.push_back(player.id);
	return places;
}

int Ladder::rankOf(ObjId who) const
{
	const auto &all = places();
	return std::ranges::find(all, who) - all.begin() + 1;
}

ObjId Ladder::at(int rank) const
{
	const auto &all = places();
	return rank >= 1 && rank <= std::ssize(all) ? all[rank - 1] : ObjId();
}

std::vector<int> Ladder::offered(int number, int batch) const
{
	const int mine = rank();
	std::vector<int> ranks;
	for(int place = std::max(1, mine - number * batch); at(place) && std::ssize(ranks) < number; place++)
		if(place != mine)
			ranks.push_back(place);
	return ranks;
}

DATA_BATTLE_ATTR Ladder::strengthOf(int rank) const
{
	DATA_BATTLE_ATTR attr;
	if(const auto who = playerOf(player.server, at(rank)); who && isPlayed(*who)) {
		attr = who->role.ba;
		attr.hp = attr.hpLim;
		return attr;
	}
	setStrength(attr, heroAtLevel(std::max(1, player.role.ga.lv - std::min(rank, BEHIND))));
	return attr;
}

int Ladder::buysLeft() const
{
	const VipRow *vip = function == FunctionIDS::Arena ? table<VipCfg>().get(player.role.ga.vip) : nullptr;
	return std::max(0, (vip ? vip->arena_buy_fight_times : TIMES) - player.today<Purchases>().of[function]);
}

Ladder::Purchase Ladder::buy()
{
	if(!buysLeft())
		return LIMIT;
	if(!pay(player, RewardType::eGold, PRICE))
		return NO_GOLD;
	player.today<Purchases>().of[function]++;
	player.today<ModeTimes>().left[function]++;
	return bought;
}

bool Ladder::calm()
{
	if(!pay(player, RewardType::eGold, CALM))
		return false;
	his.rested = 0;
	return true;
}

Ladder::Refusal Ladder::refuse(const Player *other) const
{
	if(rest() > 0)
		return TOO_SOON;
	if(!times())
		return NO_TIMES;
	if(!other || other == &player)
		return MOVED;
	return fights(other->id) ? FIGHTS : none;
}

// The client may never report the end of a fight, so fights expire.
bool Ladder::fights(ObjId who) const
{
	constexpr double LONGEST = 300; // seconds
	return std::ranges::any_of(player.server.players(), [&](auto &it) {
		const Record &fight = it->template its<Records>()[function];
		return it.get() != &player && fight.against && (fight.against == who || it->id == who) &&
			   the<WallClock>().now() < fight.began + LONGEST;
	});
}

bool Ladder::settle(int key, bool won)
{
	if(!his.against || key != his.key)
		return false;
	const ObjId other = std::exchange(his.against, {});
	const int before = rank(), place = rankOf(other);
	if(won && place < before)
		std::swap(places()[before - 1], places()[place - 1]);
	player.today<ModeTimes>().left[function]--;
	everydayTaskDone(player, function);
	his.rested = the<WallClock>().now() + REST;
	report(other, true, won, before);
	if(const auto defender = playerOf(player.server, other); isPlayed(*defender))
		Ladder(*defender, function).report(player.id, false, !won, place);
	return true;
}

void Ladder::report(ObjId other, bool mine, bool won, int before)
{
	his.reports.insert(his.reports.begin(), {.time = int(the<WallClock>().now()),
											 .defender_id = other,
											 .defender_name = playerOf(player.server, other)->role.ga.name,
											 .fight_flag = uint8_t(mine ? 1 : 2),
											 .fight_result = uint8_t(won ? 1 : 2),
											 .old_rank = before,
											 .new_rank = rank()});
	if(mine)
		return;
	his.unread++;
	his.challenged = true;
}

bool Ladder::hasNews(int hour)
{
	const bool paid = payDay(hour);
	return std::exchange(his.challenged, false) || paid;
}

bool Ladder::payDay(int hour)
{
	const int day = the<Days>().today() + (the<Days>().date().tm_hour >= hour);
	const int last = std::exchange(his.day, day);
	if(!last || last == day)
		return false;
	his.wageRank = rank();
	if(function == FunctionIDS::Arena && his.wageRank == 1)
		giveTitle(player, BEST_OF_ARENA);
	his.taken = false;
	beChallenged();
	return true;
}

// If a bot ranks next below the player, it attacks. It wins every other day.
void Ladder::beChallenged()
{
	const int mine = rank();
	const auto other = playerOf(player.server, at(mine + 1));
	if(!other || isPlayed(*other))
		return;
	const bool won = his.day % 2;
	if(!won)
		std::swap(places()[mine - 1], places()[mine]);
	report(other->id, false, won, mine);
}

std::vector<DATA_REWARD_ITEM> Ladder::takeWage(const RankRewards &rewards)
{
	const auto *wage = rewards.getRewardByRank(his.wageRank);
	if(wageState() != 1 || !wage)
		return {};
	his.taken = true;
	const auto items = rewardsOf(*wage, player.role.ga.career);
	give(player, items);
	return items;
}

void Ladder::keep(Player &player, Chest &chest)
{
	auto &records = player.its<Records>();
	for(auto &[function, its] : records)
		its.place = Ladder(player, function).rank();
	chest.keys(records);
	for(auto &[function, its] : records) {
		chest(its.place, its.reports, its.unread, its.day, its.wageRank, its.taken);
		// A message can't hold an unlimited number of reports.
		its.reports.resize(std::min(its.reports.size(), REPORTS));
	}
	std::map<int, double> rested;
	for(auto &[function, its] : records)
		rested[function] = its.rested;
	chest(rested);
	for(auto &[function, until] : rested)
		records[function].rested = until;
}
