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
// Phases between SELECTION and FINAL. The third place is decided after the semi-finals.
constexpr int FIRST_ROUND = 2, SECOND_ROUND = 3, QUARTER_FINAL = 4, SEMI_FINAL = 5, THIRD_PLACE = 6;
constexpr int BOTS_IN_CUP = 7, MAX_PLAYERS_IN_CUP = 32;

// When each phase begins.
constexpr struct {
	int hour, minute, phase;
} SCHEDULE[] = {{0, 0, 0},
				{9, 0, SELECTION},
				{12, 0, FIRST_ROUND},
				{12, 30, SECOND_ROUND},
				{13, 0, QUARTER_FINAL},
				{15, 0, SEMI_FINAL},
				{17, 0, THIRD_PLACE},
				{17, 30, FINAL},
				{20, 0, END}};

int scheduledCupPhase()
{
	const std::tm date = the<Days>().date();
	int phase = 0;
	for(auto &row : SCHEDULE)
		if(std::pair(date.tm_hour, date.tm_min) >= std::pair(row.hour, row.minute))
			phase = row.phase;
	const bool isCrossServerDay = the<Days>().dayNumber() % 2 == 0;
	return phase && isCrossServerDay ? phase + CS : phase;
}

DATA_MARS_PLAYER makeMarsPlayer(GameServer &server, ObjId playerId) // empty for id 0
{
	const auto player = playerId ? findPlayerById(server, playerId) : nullptr;
	if(!player)
		return {};
	const auto &role = player->role.ga;
	return {.id = playerId,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.power = player->role.ba.power};
}

bool isCupBot(GameServer &server, ObjId playerId)
{
	return std::ranges::any_of(bots(server), [=](auto &bot) { return bot->id == playerId; });
}

template <class Call> void forEachRole(GameServer &server, Call call) // includes players who are offline
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			call(*player);
}

ObjId winnerOf(const DATA_MARS_MATCH &match)
{
	return match.round_a > match.round_b ? match.player_a.id : match.player_b.id;
}

ObjId loserOf(const DATA_MARS_MATCH &match)
{
	return match.round_a > match.round_b ? match.player_b.id : match.player_a.id;
}

// Only roles are saved, so each role contains a copy of the tournament.
const Kept keptCup("champions", [](Player &player, Archive &archive) {
	Cup &cup = Cup::of(player.server);
	Cup copy = cup;
	copy.serialize(archive);
	const bool isComplete = copy.history().size() >= cup.history().size(); // in older files some copies aren't
	if(isComplete)
		cup = copy;
});
}

// The tournament is stored with the first bot.
Cup &Cup::of(GameServer &server)
{
	constexpr int EARLIER_TOURNAMENTS = 4; // won by bots
	const auto allBots = bots(server);
	Cup &cup = allBots.front()->data<Cup>();
	while(cup.champions.size() < EARLIER_TOURNAMENTS) {
		const size_t i = cup.champions.size();
		cup.champions.push_back({allBots[i]->role.ga.name, allBots[i + 1]->role.ga.name, allBots[i + 2]->role.ga.name});
	}
	return cup;
}

void Cup::serialize(Archive &archive)
{
	archive(champions, startDay, currentPhase, points, seeds, currentMatches);
}

// ---------------------------------------------------------------- the phases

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
	const int scheduledPhase = scheduledCupPhase();
	const bool isFromEarlierDay = currentPhase && startDay != the<Days>().dayNumber();
	const bool isInTime = currentPhase == scheduledPhase && !isFromEarlierDay;
	// Files from older servers contain the day of a finished tournament, but no phase.
	const bool wasPlayedToday = !currentPhase && startDay == the<Days>().dayNumber();
	if(isInTime || wasPlayedToday || runningFights > 0 || isWaitingForPlayers(server))
		return;

	if(hasFights())
		enterPhase(server, currentPhase + 1);
	else if(scheduledPhase == 0)
		enterPhase(server, 0);
	else
		enterPhase(server, isCrossServer(scheduledPhase) ? CS_SELECTION : SELECTION);
}

// Even if the days are short, players get time to enter their match.
bool Cup::isWaitingForPlayers(GameServer &server)
{
	constexpr double SECONDS_TO_ENTER = 40; // players may still be looking at their last result
	if(the<WallClock>().now() >= phaseStart + SECONDS_TO_ENTER)
		return false;
	return std::ranges::any_of(server.onlinePlayers(), [this](auto &player) { return findOpenMatch(player->id); });
}

void Cup::enterPhase(GameServer &server, int phase)
{
	phaseStart = the<WallClock>().now();
	decideUnfoughtMatches(server);

	currentPhase = phase;
	const int phaseOfDay = isCrossServer(phase) ? phase - CS : phase;
	if(phaseOfDay == SELECTION) {
		startTournament(server);
	} else if(phaseOfDay == END) {
		storeChampions(server);
		mailRewards(server);
	} else if(phaseOfDay >= FIRST_ROUND) {
		createMatches(server, phase);
	}

	server.pushAll(TournamentPhase{uint8_t(phase), hasFights()});
	for(auto &player : server.onlinePlayers())
		if(const auto *match = findOpenMatch(player->id))
			player->push(NextKnockoutMatch{match->phase, match->match_id});
}

// A bot wins against a player who hasn't come. If both are players, the first one wins.
void Cup::decideUnfoughtMatches(GameServer &server)
{
	for(auto &match : currentMatches) {
		if(match.state != 0)
			continue;
		const bool hasFirstWon = isCupBot(server, match.player_a.id) || !isCupBot(server, match.player_b.id);
		if(hasFirstWon)
			setResult(match, ROUNDS_TO_WIN, 0);
		else
			setResult(match, 0, ROUNDS_TO_WIN);
	}
}

// ---------------------------------------------------------------- the selection

void Cup::startTournament(GameServer &server)
{
	startDay = the<Days>().dayNumber();
	points.clear();
	seeds.clear();
	currentMatches.clear();

	const auto allBots = bots(server);
	for(int i = 0; i < BOTS_IN_CUP; i++)
		points[allBots[i]->id] = BOTS_IN_CUP - i;
}

std::vector<ObjId> Cup::playersByPoints() const
{
	std::vector<ObjId> playerIds;
	for(auto &[playerId, count] : points)
		playerIds.push_back(playerId);
	std::ranges::stable_sort(playerIds, std::greater(), [this](ObjId playerId) { return points.at(playerId); });
	return playerIds;
}

int Cup::pointsOf(ObjId playerId) const
{
	const auto it = points.find(playerId);
	return it == points.end() ? 0 : it->second;
}

// ---------------------------------------------------------------- the matches of a phase

std::vector<ObjId> Cup::playersInPhase(int phase) const
{
	const int tab = getPhaseTab(phase);
	std::vector<ObjId> playerIds;
	if(tab == FIRST_ROUND)
		playerIds = seeds;

	// The winners of the previous round go on. The losers of the semi-finals fight for the third place.
	const int previousRound = std::min(tab - 1, SEMI_FINAL);
	for(auto &match : currentMatches)
		if(getPhaseTab(match.phase) == previousRound)
			playerIds.push_back(tab == THIRD_PLACE ? loserOf(match) : winnerOf(match));

	const int playerCount = tab > SEMI_FINAL ? 2 : MAX_PLAYERS_IN_CUP >> (tab - FIRST_ROUND); // half as many each round
	playerIds.resize(playerCount);
	return playerIds;
}

// The best player meets the last one, the second best the last but one, and so on.
void Cup::createMatches(GameServer &server, int phase)
{
	if(seeds.empty())
		seeds = playersByPoints();
	const auto playerIds = playersInPhase(phase);
	for(size_t i = 0; i < playerIds.size() / 2 && playerIds[i]; i++) {
		const ObjId firstId = playerIds[i], secondId = playerIds[playerIds.size() - 1 - i];
		DATA_MARS_MATCH match{.match_id = ObjId(phase * 100 + i + 1),
							  .phase = uint8_t(phase),
							  .player_a = makeMarsPlayer(server, firstId),
							  .player_b = makeMarsPlayer(server, secondId)};
		if(!secondId) // the first player has no opponent
			setResult(match, ROUNDS_TO_WIN, 0);
		else if(isCupBot(server, firstId) && isCupBot(server, secondId))
			setResult(match, ROUNDS_TO_WIN, int(secondId.lower32Bits() % ROUNDS_TO_WIN));
		currentMatches.push_back(match);
	}
}

DATA_MARS_MATCH *Cup::findOpenMatch(ObjId playerId)
{
	for(auto &match : currentMatches) {
		const bool isOpen = match.state == 0 && match.phase == currentPhase;
		if(isOpen && (match.player_a.id == playerId || match.player_b.id == playerId))
			return &match;
	}
	return nullptr;
}

void Cup::setResult(DATA_MARS_MATCH &match, int roundsWonByA, int roundsWonByB)
{
	match.state = 1;
	match.round_a = roundsWonByA;
	match.round_b = roundsWonByB;
}

// ---------------------------------------------------------------- the rewards

std::array<ObjId, 4> Cup::playersOnPodium() const
{
	std::array<ObjId, 4> podium;
	for(auto &match : currentMatches) {
		const int tab = getPhaseTab(match.phase);
		if(tab != FINAL && tab != THIRD_PLACE)
			continue;
		const int winnerIndex = tab == FINAL ? 0 : 2;
		podium[winnerIndex] = winnerOf(match);
		podium[winnerIndex + 1] = loserOf(match);
	}
	return podium;
}

void Cup::storeChampions(GameServer &server)
{
	const auto podium = playersOnPodium();
	const auto nameOf = [&](ObjId playerId) { return makeMarsPlayer(server, playerId).name; };
	champions.push_back({nameOf(podium[0]), nameOf(podium[1]), nameOf(podium[2])});
}

void Cup::mailRewards(GameServer &server) const
{
	const ObjId champion = playersOnPodium()[0];
	const std::string prefix = isCrossServer(currentPhase) ? "cs_mars." : "mars.";
	forEachRole(server, [&](Player &player) {
		if(!pointsOf(player.id) || !isHuman(player))
			return;
		if(player.id == champion)
			giveTitle(player, BEST_OF_CUP);
		const RegistryItem *reward = table<Registry>().getItem(prefix + rewardName(player.id) + "_reward");
		if(!reward)
			return;
		const auto rewards = parseRewardsForAllCareers(reward->value.text());
		putIntoMailBox(player, {.sender_name = "战神赛",
								.title = "名次奖励",
								.content = "本届名次：" + reward->desc,
								.attachment = rewardsForCareer(rewards, player.role.ga.career)});
	});
}

const char *Cup::rewardName(ObjId playerId) const
{
	constexpr const char *BY_PLACE[] = {"rank_1st", "rank_2nd", "rank_3rd", "rank_4th"};
	const auto podium = playersOnPodium();
	const size_t place = std::ranges::find(podium, playerId) - podium.begin();
	if(place < std::size(BY_PLACE))
		return BY_PLACE[place];

	// Players without one of these places get a reward for the last round that they reached.
	switch(lastRoundReached(playerId)) {
	case SELECTION: return "selection";
	case FIRST_ROUND: return "rank_top32";
	case SECOND_ROUND: return "rank_top16";
	default: return "rank_top8";
	}
}

int Cup::lastRoundReached(ObjId playerId) const
{
	int lastRound = SELECTION;
	for(auto &match : currentMatches)
		if(match.player_a.id == playerId || match.player_b.id == playerId)
			lastRound = std::max(lastRound, getPhaseTab(match.phase));
	return lastRound;
}
