#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Rooms.h"

// A team's fight, map after map, until the last one has left. Whom nobody plays fights by himself. A mode says where,
// and what comes of it.
class TeamRun : public std::enable_shared_from_this<TeamRun> {
public:
	explicit TeamRun(std::shared_ptr<Room> room) : room(std::move(room)) {}
	virtual ~TeamRun() = default;
	static std::shared_ptr<TeamRun> of(Player &player); // also when he is away and it waits for him

	virtual void goOn();

protected:
	void enter(ObjId scene, Battle::Foes foes); // all of them
	virtual bool showsSign() const { return maps == 1; } // before the first blow
	virtual void begun() {} // a map
	virtual void passed() = 0; // it
	virtual void lost() = 0; // nobody stands any more
	virtual void left(Player &who); // he is out of it
	Battle::Entry place(const Player &who) const;
	bool isDecided() const { return over; }
	void decide() { over = true; }
	bool goesOn() const; // one of the team still fights, or is waited for

	const std::shared_ptr<Room> room;
	std::shared_ptr<Battle> battle;

private:
	void joinAlone(Player &who);
	void isOut(ObjId who); // he has fallen or left

	std::set<ObjId> out;
	int maps = 0;
	double entered = 0, begins = 0; // on the wall clock
	bool awake = false, over = false;
};

// Monsters of the higher difficulties, from 1, times what the tables say.
Battle::Foes foesOf(int difficulty);
