#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_58.h"
#include <array>

class Archive;

// The daily tournament; every other day it is the cross-server one. Seven bots take part, so even a single player has
// enough opponents. A phase lasts until its hours are over and nobody is fighting.
class Cup {
public:
	static constexpr int ROUNDS_TO_WIN = 2;

	static Cup &of(GameServer &server);
	void serialize(Archive &archive); // all that survives a restart of the server

	void update(GameServer &server); // enters the next phase when it is time
	int phase() const { return currentPhase; } // a MARS_PHASE
	bool hasFights() const;
	bool isSelectionOpen() const; // players may start fights of the selection; running fights may end later

	void addPoints(ObjId playerId, int count) { points[playerId] += count; }
	std::vector<ObjId> playersByPoints() const; // the best first
	int pointsOf(ObjId playerId) const;
	const std::vector<DATA_MARS_MATCH> &matches() const { return currentMatches; }
	DATA_MARS_MATCH *findOpenMatch(ObjId playerId); // null if the player has no match to fight now
	static void setResult(DATA_MARS_MATCH &match, int roundsWonByA, int roundsWonByB);
	const std::vector<DATA_MARS_CUP_HISTORY_INFO> &history() const { return champions; }

	int runningFights = 0;

private:
	void enterPhase(GameServer &server, int phase);
	void decideUnfoughtMatches(GameServer &server);
	void startTournament(GameServer &server);
	void createMatches(GameServer &server, int phase);
	std::vector<ObjId> playersInPhase(int phase) const; // the players of a phase, the best first; 0 for empty places
	std::array<ObjId, 4> playersOnPodium() const; // the first four places; 0 for empty places
	void storeChampions(GameServer &server);
	void mailRewards(GameServer &server) const; // also to players who are offline
	const char *rewardName(ObjId playerId) const; // the part of the settings' names that stands for the player's place
	int lastRoundReached(ObjId playerId) const; // the last phase that the player reached, at least SELECTION
	bool isWaitingForPlayers(GameServer &server); // whether a player who is online can still enter a match

	int currentPhase = 0, startDay = 0; // startDay: the day of the tournament
	double phaseStart = 0; // on the wall clock
	std::map<ObjId, int> points;
	std::vector<ObjId> seeds; // ranking at the end of the selection
	std::vector<DATA_MARS_MATCH> currentMatches;
	std::vector<DATA_MARS_CUP_HISTORY_INFO> champions;
};
