#pragma once
#include "features/team/TeamRoom.h"
#include "ui/RewardText.h"

// Team dungeons: up to three gather in a room, or find one in the list, and go through the maps of a barrier together.
class MultiCopyController : public TeamRoom {
public:
	MultiCopyController() : TeamRoom(TeamSysType::team_dungeon) {}
	void start();

	void leaveOldTeam(); // in which he still is when he looks for another one after a defeat
	bool goBackTo(int team); // if it's that one: it hangs in the list with the others

	void queryAllTeam(); // the open rooms; from then on the server tells of each change
	void disable_room_notification(); // no more
	const std::vector<DATA_TEAM_INFO_BRIEF> &rooms() const { return open; } // of all barriers
	Signal<> roomsChanged;

	void requestRemainTimes();
	int get_remain_times(int barrier) const;
	int getCurBarrier() const { return getTeamInfo() ? getTeamInfo()->barrier_id : 0; }

	void startMatching(const std::vector<int> &barriers);
	void stopMatching();
	MatchingStateType::Value matchingState = MatchingStateType::init;
	Signal<> matchingChanged;

	void startSweep(int barrier, int runs);
	void cancelSweep();
	bool getIsSweeping() const { return sweeping; }
	int getSweepRemainTimes() const { return sweepsLeft; }
	// What all runs brought, by goods, or by the type of what is none.
	const std::map<int, RewardItem> &getSweepRewardInfo() const { return sweepRewards; }
	void clearSweepReward() { sweepRewards.clear(); }
	Signal<> sweepChanged; // it has begun, or ended before its time
	Signal<const RewardItems &> swept; // a run

	bool isPlaying() const { return playing; } // from the leader's start until the player is elsewhere
	bool isFirstPass() const { return firstPass; } // of the barrier that he has just won
	const SCMD24020 &getHurtInfo() const { return hurt; }
	Signal<const SCMD24020 &> hurtTold;

protected:
	int sceneOf(int barrier) const override;
	std::string nameOf(int barrier) const override;
	void showRoom() override;
	void closeRoom() override;
	void fightBegins() override;

private:
	void hearRooms();
	void hearMatching();
	void hearSweep();
	void hearFight();
	void listChanged(const SCMD24002 &room);
	void backInTown();
	void offerFriendship(const SCMD24104 &who) const;

	std::vector<DATA_TEAM_INFO_BRIEF> open;
	std::vector<DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO> remains;
	std::map<int, RewardItem> sweepRewards;
	int sweepsLeft = 0;
	bool sweeping = false;
	SCMD24020 hurt;
	std::optional<SCMD24104> strangers; // who fought beside him
	int maps = 0; // of the run
	Team fighters; // in it: the team may part meanwhile
	bool playing = false, hasWon = false, firstPass = false;
	bool comesBack = false; // to the rooms, when the fight is over
	Subscription entry, cut, seated;
};

MultiCopyController &teamDungeons(); // of this run
