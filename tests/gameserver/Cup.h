#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_58.h"

struct CupPoints {
	int won = 0; // today: who comes back after the server was closed still has them
};

// The tournament as the server keeps it: one a day, every other day with players of all servers. Besides those who play
// some of the company take part, so that there are eight. A phase lasts until its hours are over and nobody fights.
class Cup {
public:
	static constexpr int ROUNDS_TO_WIN = 2; // a match

	static Cup &of(GameServer &server);

	void goOn(GameServer &server); // to the present hour
	int phase() const { return now; } // MARS_PHASE
	bool isOn() const; // somebody can fight
	bool selects() const; // whoever wants to; the last fights may go on after that

	void addPoints(ObjId who, int count) { points[who] += count; }
	std::vector<ObjId> standings() const; // by points
	int pointsOf(ObjId who) const;
	const std::vector<DATA_MARS_MATCH> &matches() const { return all; }
	DATA_MARS_MATCH *openMatchOf(ObjId who); // null when he has none to fight now
	static void decide(DATA_MARS_MATCH &match, int roundsOfA, int roundsOfB);
	const std::vector<DATA_MARS_CUP_HISTORY_INFO> &history() const { return champions; }

	int fights = 0; // that are on

private:
	void enter(GameServer &server, int phase);
	void begin(GameServer &server);
	void pair(GameServer &server, int phase);
	std::vector<ObjId> field(int phase) const; // who meets there, the best first; 0 for an empty place
	void award(GameServer &server); // by mail, also who has gone meanwhile
	int lastRoundOf(ObjId who) const; // as its tab; that of the selection for who went no farther
	bool awaits(GameServer &server); // somebody who plays, and may still come to his match

	int now = 0, day = 0; // on which it began
	double since = 0; // on the wall clock
	std::map<ObjId, int> points;
	std::vector<ObjId> seeds; // as the selection ended
	std::vector<DATA_MARS_MATCH> all;
	std::vector<DATA_MARS_CUP_HISTORY_INFO> champions;
};
