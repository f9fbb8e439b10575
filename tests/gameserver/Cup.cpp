#include "gameserver/Cup.h"
#include "config/Registry.h"
#include "core/WallClock.h"
#include "features/mars/MarsPhase.h"
#include "gameserver/Company.h"
#include "gameserver/Finery.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"

namespace {
using namespace MARS_PHASE;
constexpr int TAKE_PART = 7, PLACES = 32, FIRST_ROUND = 2, SEMI_FINAL = 5, THIRD_PLACE = 6;

constexpr struct {
	int hour, minute, phase;
} SCHEDULE[] = {{0, 0, 0},			 {9, 0, SELECTION},	   {12, 0, FIRST_ROUND}, {12, 30, 3}, {13, 0, 4},
				{15, 0, SEMI_FINAL}, {17, 0, THIRD_PLACE}, {17, 30, FINAL},		 {20, 0, END}};

int phaseByTheHour()
{
	const std::tm date = the<Days>().date();
	int phase = 0;
	for(auto &it : SCHEDULE)
		if(std::pair(date.tm_hour, date.tm_min) >= std::pair(it.hour, it.minute))
			phase = it.phase;
	const bool withAll = the<Days>().today() % 2 == 0;
	return phase && withAll ? phase + CS : phase;
}

DATA_MARS_PLAYER sideOf(GameServer &server, ObjId id)
{
	const auto player = id ? playerOf(server, id) : nullptr;
	if(!player)
		return {};
	const auto &role = player->role.ga;
	return {.id = id, .name = role.name, .career = role.career, .gender = role.gender, .power = player->role.ba.power};
}

bool isUnplayed(GameServer &server, ObjId id)
{
	return std::ranges::any_of(company(server), [id](auto &it) { return it->id == id; });
}

// Stored with every player, so that the champions are known after the server restarts.
struct Remembered {
	std::vector<DATA_MARS_CUP_HISTORY_INFO> champions;
	int day = 0; // of the last tournament
};

const Kept champions("champions", [](Player &player, Chest &archive) {
	auto &saved = player.its<Remembered>();
	archive(saved.champions, saved.day);
});

const Kept points("cupPoints", keepToday<CupPoints, &CupPoints::won>);

template <class Call> void eachRole(GameServer &server, Call call) // includes players who are offline
{
	for(auto &[account, roles] : server.allRoles())
		for(auto &player : roles)
			call(*player);
}

bool isWon(const DATA_MARS_MATCH &match, ObjId by)
{
	return (match.round_a > match.round_b ? match.player_a : match.player_b).id == by;
}
}

// The tournament is stored with the first bot.
Cup &Cup::of(GameServer &server)
{
	constexpr int BEFORE = 4; // earlier tournaments, won by bots
	const auto all = company(server);
	Cup &cup = all.front()->its<Cup>();
	if(cup.champions.empty())
		eachRole(server, [&](Player &player) {
			if(const auto &his = player.its<Remembered>(); his.champions.size() > cup.champions.size()) {
				cup.champions = his.champions;
				cup.day = his.day;
			}
		});
	while(cup.champions.size() < BEFORE) {
		const size_t i = cup.champions.size();
		cup.champions.push_back({all[i]->role.ga.name, all[i + 1]->role.ga.name, all[i + 2]->role.ga.name});
	}
	return cup;
}

bool Cup::isOn() const
{
	return getPhaseTab(now) > 0 && now != END && now != CS_END;
}

bool Cup::selects() const
{
	return getPhaseTab(now) == SELECTION && now == phaseByTheHour();
}

// Enters one phase after the other, even if the clock has skipped some or the day is over.
void Cup::goOn(GameServer &server)
{
	const int hour = phaseByTheHour();
	// Today's tournament took place before a restart of the server.
	const bool wasBefore = !now && day == the<Days>().today();
	if(now == hour || fights > 0 || wasBefore || awaits(server))
		return;
	enter(server, isOn() ? now + 1 : !hour ? 0 : isCrossServer(hour) ? CS_SELECTION : SELECTION);
}

// Even if the days are short, players get time to enter their match.
bool Cup::awaits(GameServer &server)
{
	constexpr double PATIENCE = 40; // seconds; players may still look at the result of their last match
	return the<WallClock>().now() < since + PATIENCE &&
		   std::ranges::any_of(server.players(), [this](auto &it) { return openMatchOf(it->id); });
}

void Cup::enter(GameServer &server, int phase)
{
	since = the<WallClock>().now();
	for(auto &match : all)
		if(match.state == 0) { // the match wasn't fought: a bot wins against a player
			const bool first = isUnplayed(server, match.player_a.id) || !isUnplayed(server, match.player_b.id);
			decide(match, first ? ROUNDS_TO_WIN : 0, first ? 0 : ROUNDS_TO_WIN);
		}
	now = phase;
	if(const int tab = isCrossServer(phase) ? phase - CS : phase; tab == SELECTION)
		begin(server);
	else if(tab == END)
		award(server);
	else if(tab >= FIRST_ROUND)
		pair(server, phase);
	server.pushAll(SCMD58000{uint8_t(phase), isOn()});
	for(auto &player : server.players())
		if(const auto *match = openMatchOf(player->id))
			player->push(SCMD58009{match->phase, match->match_id});
}

void Cup::begin(GameServer &server)
{
	day = the<Days>().today();
	points.clear();
	seeds.clear();
	all.clear();
	const auto people = company(server);
	for(int i = 0; i < TAKE_PART; i++)
		points[people[i]->id] = TAKE_PART - i;
	eachRole(server, [this](Player &player) {
		if(const int won = player.today<CupPoints>().won)
			addPoints(player.id, won);
	});
}

std::vector<ObjId> Cup::standings() const
{
	std::vector<ObjId> ids;
	for(auto &[id, count] : points)
		ids.push_back(id);
	std::ranges::stable_sort(ids, std::greater(), [this](ObjId id) { return points.at(id); });
	return ids;
}

int Cup::pointsOf(ObjId who) const
{
	const auto it = points.find(who);
	return it == points.end() ? 0 : it->second;
}

// ---------------------------------------------------------------- the rounds

std::vector<ObjId> Cup::field(int phase) const
{
	const int tab = getPhaseTab(phase), before = std::min(tab - 1, int(SEMI_FINAL));
	std::vector<ObjId> ids;
	if(tab == FIRST_ROUND)
		ids = seeds;
	for(auto &match : all)
		if(getPhaseTab(match.phase) == before) {
			const bool first = isWon(match, match.player_a.id) != (tab == THIRD_PLACE);
			ids.push_back((first ? match.player_a : match.player_b).id);
		}
	ids.resize(tab > SEMI_FINAL ? 2 : PLACES >> (tab - FIRST_ROUND));
	return ids;
}

void Cup::pair(GameServer &server, int phase)
{
	if(seeds.empty())
		seeds = standings();
	const auto ids = field(phase);
	for(size_t i = 0; i < ids.size() / 2 && ids[i]; i++) {
		all.push_back({.match_id = ObjId(phase * 100 + i + 1),
					   .phase = uint8_t(phase),
					   .player_a = sideOf(server, ids[i]),
					   .player_b = sideOf(server, ids[ids.size() - 1 - i])});
		auto &match = all.back();
		if(!match.player_b.id)
			decide(match, ROUNDS_TO_WIN, 0);
		else if(isUnplayed(server, ids[i]) && isUnplayed(server, match.player_b.id))
			decide(match, ROUNDS_TO_WIN, int(match.player_b.id.low() % ROUNDS_TO_WIN));
	}
}

DATA_MARS_MATCH *Cup::openMatchOf(ObjId who)
{
	for(auto &match : all)
		if(match.state == 0 && match.phase == now && (match.player_a.id == who || match.player_b.id == who))
			return &match;
	return nullptr;
}

void Cup::decide(DATA_MARS_MATCH &match, int roundsOfA, int roundsOfB)
{
	match.state = 1;
	match.round_a = roundsOfA;
	match.round_b = roundsOfB;
}

void Cup::award(GameServer &server)
{
	ObjId podium[4];
	for(auto &match : all)
		if(const int tab = getPhaseTab(match.phase); tab == THIRD_PLACE || tab == FINAL) {
			const bool first = isWon(match, match.player_a.id);
			const int place = tab == FINAL ? 0 : 2;
			podium[place] = (first ? match.player_a : match.player_b).id;
			podium[place + 1] = (first ? match.player_b : match.player_a).id;
		}
	const auto name = [&](ObjId id) { return sideOf(server, id).name; };
	champions.push_back({name(podium[0]), name(podium[1]), name(podium[2])});
	eachRole(server, [this](Player &player) { player.its<Remembered>() = {champions, day}; });
	const std::string prefix = isCrossServer(now) ? "cs_mars." : "mars.";
	eachRole(server, [&](Player &player) {
		if(!pointsOf(player.id) || !isPlayed(player))
			return;
		const size_t place = std::ranges::find(podium, player.id) - podium;
		if(place == 0)
			giveTitle(player, BEST_OF_CUP);
		constexpr const char *PLACED[] = {"rank_1st", "rank_2nd", "rank_3rd", "rank_4th"};
		// For the other players, by the last round that they reached.
		constexpr const char *BY_ROUND[] = {"selection", "rank_top32", "rank_top16", "rank_top8"};
		const char *earned = place < std::size(PLACED) ? PLACED[place] : BY_ROUND[lastRoundOf(player.id) - SELECTION];
		if(const RegistryItem *reward = table<Registry>().getItem(prefix + earned + "_reward"))
			putIntoMailBox(player, {.sender_name = "战神赛",
									.title = "名次奖励",
									.content = "本届名次：" + reward->desc,
									.attachment = rewardsOf(parseRewardsForAllCareers(reward->value.text()),
															player.role.ga.career)});
	});
}

int Cup::lastRoundOf(ObjId who) const
{
	int last = SELECTION;
	for(auto &match : all)
		if(match.player_a.id == who || match.player_b.id == who)
			last = std::max(last, getPhaseTab(match.phase));
	return last;
}
