#pragma once
#include "features/team/TeamRoom.h"
#include "ui/RewardText.h"

// Team dungeons: up to three players meet in a room, then play the maps of a barrier together.
class MultiCopyController : public TeamRoom {
public:
	MultiCopyController() : TeamRoom(TeamSysType::team_dungeon) {}
	void start();

	// If `teamId` is the player's own team, shows its room again. Otherwise returns false.
	bool reopenOwnRoom(int teamId);

	void queryAllTeam(); // requests the open rooms; from then on, the server also sends each change
	void disable_room_notification(); // stops the updates that queryAllTeam starts
	const std::vector<DATA_TEAM_INFO_BRIEF> &getOpenRooms() const { return openRooms; } // the rooms of all barriers
	Signal<> roomsChanged;

	void requestRemainTimes();
	int get_remain_times(int barrierId) const;
	int getCurBarrier() const { return getTeamInfo() ? getTeamInfo()->barrier_id : 0; }

	void startMatching(const std::vector<int> &barrierIds);
	void stopMatching();
	MatchingStateType::Value matchingState = MatchingStateType::init;
	Signal<> matchingChanged;

	void startSweep(int barrierId, int runCount);
	void cancelSweep();
	bool getIsSweeping() const { return sweeping; }
	int getSweepRemainTimes() const { return sweepsLeft; }
	// The total rewards of all runs, by goods id; rewards other than goods by their type.
	const std::map<int, RewardItem> &getSweepRewardInfo() const { return sweepRewards; }
	void clearSweepReward() { sweepRewards.clear(); }
	Signal<> sweepChanged; // a sweep has begun, or was cancelled
	Signal<const RewardItems &> runSwept; // triggered after each run, with its rewards

	// True from the moment the leader starts the fight until the player enters another scene.
	bool isInFight() const { return inFight; }
	bool wasFirstVictory() const { return firstVictory; } // the last victory was the first one on this barrier
	const TeamDungeonDamageRanking &getHurtInfo() const { return hurtInfo; }
	Signal<const TeamDungeonDamageRanking &> hurtInfoChanged;

protected:
	int getFirstSceneId(int barrier) const override;
	std::string getBarrierName(int barrier) const override;
	void openRoomScreen() override;
	void closeRoomScreens() override;
	void onFightBegins() override;

private:
	void subscribeToRooms();
	void subscribeToMatching();
	void subscribeToSweeps();
	void subscribeToFight();
	void onRoomChanged(const TeamRoomListChanged &room);
	void onReturnedToTown();
	void askToAddFriends(const TeammatesToBefriend &teammates) const;

	std::vector<DATA_TEAM_INFO_BRIEF> openRooms;
	std::vector<DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO> remainingRuns;
	std::map<int, RewardItem> sweepRewards;
	int sweepsLeft = 0;
	bool sweeping = false;
	TeamDungeonDamageRanking hurtInfo;
	std::optional<TeammatesToBefriend> possibleFriends; // teammates of the last fight who are not friends yet
	int mapsEntered = 0; // maps entered so far in this run
	Team fighters; // the team of this run, kept because the room's team may break up meanwhile
	bool inFight = false, hasWon = false, firstVictory = false;
	bool reopensScreen = false; // reopen the screen of the team dungeons after the fight
	Subscription sceneSubscription, disconnectSubscription, roomSubscription;
};

MultiCopyController &teamDungeons(); // short for the<MultiCopyController>()
