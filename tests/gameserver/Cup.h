#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_58.h"

struct CupPoints {
	int won = 0; // points won today; they survive a restart of the server
};

// The daily tournament; every other day it is the cross-server one. Seven bots take part, so even a single player has
// enough opponents. A phase lasts until its hours are over and nobody is fighting.
class Cup {
public:
	static constexpr int ROUNDS_TO_WIN = 2;

	static Cup &of(GameServer &server);

	void goOn(GameServer &server); // enters the next phase when it is time
	int phase() const { return now; } // a MARS_PHASE
	bool isOn() const; // the current phase has fights
	bool selects() const; // players may start fights of the selection; running fights may end later

	void addPoints(ObjId who, int count) { points[who] += count; }
	std::vector<ObjId> standings() const; // sorted by points
	int pointsOf(ObjId who) const;
	const std::vector<DATA_MARS_MATCH> &matches() const { return all; }
	DATA_MARS_MATCH *openMatchOf(ObjId who); // null if the player has no match to fight now
	static void decide(DATA_MARS_MATCH &match, int roundsOfA, int roundsOfB);
	const std::vector<DATA_MARS_CUP_HISTORY_INFO> &history() const { return champions; }

	int fights = 0; // running fights

private:
	void enter(GameServer &server, int phase);
	void begin(GameServer &server);
	void pair(GameServer &server, int phase);
	std::vector<ObjId> field(int phase) const; // the players of a phase, the best first; 0 for empty places
	void award(GameServer &server); // by mail, so players who are offline get it, too
	int lastRoundOf(ObjId who) const; // the last phase that the player reached, at least SELECTION
	bool awaits(GameServer &server); // a player who is online can still enter an open match

	int now = 0, day = 0; // the phase, and the day on which the tournament began
	double since = 0; // start of the phase, on the wall clock
	std::map<ObjId, int> points;
	std::vector<ObjId> seeds; // ranking at the end of the selection
	std::vector<DATA_MARS_MATCH> all;
	std::vector<DATA_MARS_CUP_HISTORY_INFO> champions;
};
