#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Rooms.h"

// A team's fight through one map after another, until the last player has left. Bots fight by themselves. Each mode
// derives its own class, which chooses the maps and handles the result.
class TeamRun : public std::enable_shared_from_this<TeamRun> {
public:
	explicit TeamRun(std::shared_ptr<Room> room) : room(std::move(room)) {}
	virtual ~TeamRun() = default;
	static std::shared_ptr<TeamRun> of(Player &player); // null without a run; the run waits for players who are offline

	virtual void goOn();

protected:
	void enter(ObjId scene, Battle::Foes foes); // moves the whole team to a new map
	virtual bool showsSign() const { return maps == 1; } // whether clients show "开战" before the fight
	virtual void begun() {} // a new map is ready, and the team is about to enter it
	virtual void passed() = 0; // the map was cleared
	virtual void lost() = 0; // the whole team was defeated
	virtual void left(Player &who); // a player has left the run
	Battle::Entry place(const Player &who) const;
	bool isDecided() const { return over; }
	void decide() { over = true; }
	bool goesOn() const; // whether any player is still in the run, even if offline

	const std::shared_ptr<Room> room;
	std::shared_ptr<Battle> battle;

private:
	void joinAlone(Player &who);
	void isOut(ObjId who); // counts a fighter who was defeated or has left

	std::set<ObjId> out;
	int maps = 0;
	double entered = 0, begins = 0; // on the wall clock
	bool awake = false, over = false;
};

// Factors by which monsters are stronger than in the tables. The lowest difficulty is 1.
Battle::Foes foesOf(int difficulty);
