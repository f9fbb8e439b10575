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
constexpr int BOTS_IN_CUP = 7, MAX_PLAYERS_IN_CUP = 32, FIRST_ROUND = 2, SEMI_FINAL = 5, THIRD_PLACE = 6;

constexpr struct {
	int hour, minute, phase;
} SCHEDULE[] = {{0, 0, 0},			 {9, 0, SELECTION},	   {12, 0, FIRST_ROUND}, {12, 30, 3}, {13, 0, 4},
				{15, 0, SEMI_FINAL}, {17, 0, THIRD_PLACE}, {17, 30, FINAL},		 {20, 0, END}};

int scheduledCupPhase()
{
	const std::tm date = the<Days>().date();
	int phase = 0;
	for(auto &it : SCHEDULE)
		if(std::pair(date.tm_hour, date.tm_min) >= std::pair(it.hour, it.minute))
			phase = it.phase;
	const bool withAll = the<Days>().dayNumber() % 2 == 0;
	return phase && withAll ? phase + CS : phase;
}

DATA_MARS_PLAYER makeMarsPlayer(GameServer &server, ObjId id)
{
	const auto player = id ? findPlayerById(server, id) : nullptr;
	if(!player)
		return {};
	const auto &role = player->role.ga;
	return {.id = id, .name = role.name, .career = role.career, .gender = role.gender, .power = player->role.ba.power};
}

bool isCupBot(GameServer &server, ObjId id)
{
	return std::ranges::any_of(bots(server), [id](auto &it) { return it->id == id; });
}

// Stored with every player, so that the champions are known after the server restarts.
struct SavedChampions {
	std::vector<DATA_MARS_CUP_HISTORY_INFO> champions;
	int day = 0; // day of the last tournament
};

const Kept champions("champions", [](Player &player, Archive &archive) {
	auto &saved = player.data<SavedChampions>();
	archive(saved.champions, saved.day);
});

const Kept points("cupPoints", serializeToday<CupPoints, &CupPoints::wonToday>);

template <class Call> void forEachRole(GameServer &server, Call call) // includes players who are offline
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			call(*player);
}

bool isWinner(const DATA_MARS_MATCH &match, ObjId playerId)
{
	return (match.round_a > match.round_b ? match.player_a : match.player_b).id == playerId;
}
}

// The tournament is stored with the first bot.
Cup &Cup::of(GameServer &server)
{
	constexpr int BEFORE = 4; // earlier tournaments, won by bots
	const auto all = bots(server);
	Cup &cup = all.front()->data<Cup>();
	if(cup.champions.empty())
		forEachRole(server, [&](Player &player) {
			if(const auto &saved = player.data<SavedChampions>(); saved.champions.size() > cup.champions.size()) {
				cup.champions = saved.champions;
				cup.startDay = saved.day;
			}
		});
	while(cup.champions.size() < BEFORE) {
		const size_t i = cup.champions.size();
		cup.champions.push_back({all[i]->role.ga.name, all[i + 1]->role.ga.name, all[i + 2]->role.ga.name});
	}
	return cup;
}

bool Cup::hasFights() const
{
	return getPhaseTab(currentPhase) > 0 && currentPhase != END && currentPhase != CS_END;
}

bool Cup::isSelectionOpen() const
{
	return getPhaseTab(currentPhase) == SELECTION && currentPhase == scheduledCupPhase();
}

// Enters the next phase if it is due. No phase is left out, even if the clock has jumped ahead or the day is over.
void Cup::update(GameServer &server)
{
	const int hour = scheduledCupPhase();
	// Whether today's tournament already took place, before the server was restarted.
	const bool wasBefore = !currentPhase && startDay == the<Days>().dayNumber();
	if(currentPhase == hour || runningFights > 0 || wasBefore || isWaitingForPlayers(server))
		return;
	enterPhase(server, hasFights() ? currentPhase + 1 : !hour ? 0 : isCrossServer(hour) ? CS_SELECTION : SELECTION);
}

// Even if the days are short, players get time to enter their match.
bool Cup::isWaitingForPlayers(GameServer &server)
{
	constexpr double PATIENCE = 40; // seconds to enter a match, since players may still be looking at their last result
	return the<WallClock>().now() < phaseStart + PATIENCE &&
		   std::ranges::any_of(server.onlinePlayers(), [this](auto &it) { return findOpenMatch(it->id); });
}

void Cup::enterPhase(GameServer &server, int phase)
{
	phaseStart = the<WallClock>().now();
	for(auto &match : currentMatches)
		if(match.state == 0) { // the match wasn't fought: a bot wins against a player
			const bool first = isCupBot(server, match.player_a.id) || !isCupBot(server, match.player_b.id);
			setResult(match, first ? ROUNDS_TO_WIN : 0, first ? 0 : ROUNDS_TO_WIN);
		}
	currentPhase = phase;
	if(const int tab = isCrossServer(phase) ? phase - CS : phase; tab == SELECTION)
		startTournament(server);
	else if(tab == END)
		mailRewards(server);
	else if(tab >= FIRST_ROUND)
		createMatches(server, phase);
	server.pushAll(TournamentPhase{uint8_t(phase), hasFights()});
	for(auto &player : server.onlinePlayers())
		if(const auto *match = findOpenMatch(player->id))
			player->push(NextKnockoutMatch{match->phase, match->match_id});
}

void Cup::startTournament(GameServer &server)
{
	startDay = the<Days>().dayNumber();
	points.clear();
	seeds.clear();
	currentMatches.clear();
	const auto people = bots(server);
	for(int i = 0; i < BOTS_IN_CUP; i++)
		points[people[i]->id] = BOTS_IN_CUP - i;
	forEachRole(server, [this](Player &player) {
		if(const int won = player.dailyData<CupPoints>().wonToday)
			addPoints(player.id, won);
	});
}

std::vector<ObjId> Cup::playersByPoints() const
{
	std::vector<ObjId> ids;
	for(auto &[id, count] : points)
		ids.push_back(id);
	std::ranges::stable_sort(ids, std::greater(), [this](ObjId id) { return points.at(id); });
	return ids;
}

int Cup::pointsOf(ObjId playerId) const
{
	const auto it = points.find(playerId);
	return it == points.end() ? 0 : it->second;
}

// ---------------------------------------------------------------- the matches of a phase, and the rewards

std::vector<ObjId> Cup::playersInPhase(int phase) const
{
	const int tab = getPhaseTab(phase), before = std::min(tab - 1, int(SEMI_FINAL));
	std::vector<ObjId> ids;
	if(tab == FIRST_ROUND)
		ids = seeds;
	for(auto &match : currentMatches)
		if(getPhaseTab(match.phase) == before) {
			const bool first = isWinner(match, match.player_a.id) != (tab == THIRD_PLACE);
			ids.push_back((first ? match.player_a : match.player_b).id);
		}
	ids.resize(tab > SEMI_FINAL ? 2 : MAX_PLAYERS_IN_CUP >> (tab - FIRST_ROUND));
	return ids;
}

void Cup::createMatches(GameServer &server, int phase)
{
	if(seeds.empty())
		seeds = playersByPoints();
	const auto ids = playersInPhase(phase);
	for(size_t i = 0; i < ids.size() / 2 && ids[i]; i++) {
		currentMatches.push_back({.match_id = ObjId(phase * 100 + i + 1),
								  .phase = uint8_t(phase),
								  .player_a = makeMarsPlayer(server, ids[i]),
								  .player_b = makeMarsPlayer(server, ids[ids.size() - 1 - i])});
		auto &match = currentMatches.back();
		if(!match.player_b.id)
			setResult(match, ROUNDS_TO_WIN, 0);
		else if(isCupBot(server, ids[i]) && isCupBot(server, match.player_b.id))
			setResult(match, ROUNDS_TO_WIN, int(match.player_b.id.lower32Bits() % ROUNDS_TO_WIN));
	}
}

DATA_MARS_MATCH *Cup::findOpenMatch(ObjId playerId)
{
	for(auto &match : currentMatches)
		if(match.state == 0 && match.phase == currentPhase &&
		   (match.player_a.id == playerId || match.player_b.id == playerId))
			return &match;
	return nullptr;
}

void Cup::setResult(DATA_MARS_MATCH &match, int roundsWonByA, int roundsWonByB)
{
	match.state = 1;
	match.round_a = roundsWonByA;
	match.round_b = roundsWonByB;
}

void Cup::mailRewards(GameServer &server)
{
	ObjId podium[4];
	for(auto &match : currentMatches)
		if(const int tab = getPhaseTab(match.phase); tab == THIRD_PLACE || tab == FINAL) {
			const bool first = isWinner(match, match.player_a.id);
			const int place = tab == FINAL ? 0 : 2;
			podium[place] = (first ? match.player_a : match.player_b).id;
			podium[place + 1] = (first ? match.player_b : match.player_a).id;
		}
	const auto name = [&](ObjId id) { return makeMarsPlayer(server, id).name; };
	champions.push_back({name(podium[0]), name(podium[1]), name(podium[2])});
	forEachRole(server, [this](Player &player) { player.data<SavedChampions>() = {champions, startDay}; });
	const std::string prefix = isCrossServer(currentPhase) ? "cs_mars." : "mars.";
	forEachRole(server, [&](Player &player) {
		if(!pointsOf(player.id) || !isHuman(player))
			return;
		const size_t place = std::ranges::find(podium, player.id) - podium;
		if(place == 0)
			giveTitle(player, BEST_OF_CUP);
		constexpr const char *PLACED[] = {"rank_1st", "rank_2nd", "rank_3rd", "rank_4th"};
		// Players without one of these places get a reward for the last round that they reached.
		constexpr const char *BY_ROUND[] = {"selection", "rank_top32", "rank_top16", "rank_top8"};
		const char *earned =
			place < std::size(PLACED) ? PLACED[place] : BY_ROUND[lastRoundReached(player.id) - SELECTION];
		if(const RegistryItem *reward = table<Registry>().getItem(prefix + earned + "_reward"))
			putIntoMailBox(player, {.sender_name = "战神赛",
									.title = "名次奖励",
									.content = "本届名次：" + reward->desc,
									.attachment = rewardsForCareer(parseRewardsForAllCareers(reward->value.text()),
																   player.role.ga.career)});
	});
}

int Cup::lastRoundReached(ObjId playerId) const
{
	int last = SELECTION;
	for(auto &match : currentMatches)
		if(match.player_a.id == playerId || match.player_b.id == playerId)
			last = std::max(last, getPhaseTab(match.phase));
	return last;
}
