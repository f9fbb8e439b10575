#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Rooms.h"

// A team's fight through one map after another, until the last player has left. Bots fight by themselves. Each mode
// derives its own class, which chooses the maps and handles the result.
class TeamRun : public std::enable_shared_from_this<TeamRun> {
public:
	explicit TeamRun(std::shared_ptr<Room> room) : room(std::move(room)) {}
	virtual ~TeamRun() = default;
	// Null if the player is in no run. Players who are offline stay in theirs.
	static std::shared_ptr<TeamRun> of(Player &player);

	virtual void update();

protected:
	void enterMap(ObjId scene, Battle::FoeFactors foes); // moves the whole team to a new map
	virtual bool showsStartSign() const { return mapCount == 1; } // whether clients show "开战" before the fight
	virtual void onMapCreated() {} // a new map is ready, and the team is about to enter it
	virtual void onMapCleared() = 0;
	virtual void onTeamDefeated() = 0;
	virtual void onPlayerLeft(Player &player);
	Battle::Entry entryPosition(const Player &player) const;
	bool isDecided() const { return decided; }
	void markDecided() { decided = true; }
	bool hasPlayers() const; // whether any player is still in the run, even if offline

	const std::shared_ptr<Room> room;
	std::shared_ptr<Battle> battle;

private:
	void subscribeToBattle();
	void addPlayer(Player &player, Battle *oldBattle);
	void addBot(Player &bot);
	void onFighterOut(ObjId fighterId); // counts a fighter who was defeated or has left

	std::set<ObjId> fightersOut;
	int mapCount = 0;
	double enteredAt = 0, fightStart = 0; // on the wall clock
	bool fightStarted = false, decided = false;
};

// Factors by which monsters are stronger than in the tables. The lowest difficulty is 1.
Battle::FoeFactors foeFactors(int difficulty);
