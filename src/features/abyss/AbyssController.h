#pragma once
#include "features/team/TeamRoom.h"
#include "ui/RewardText.h"
#include <set>

// The abyss: a dungeon for two players, for which the leader pays with tickets. If one of them loses the connection,
// the fight pauses until that player is back, the time to reconnect is over, or the leader removes the player. Each
// sacred weapon can be used once per run.
class AbyssController : public TeamRoom {
public:
	AbyssController() : TeamRoom(TeamSysType::team_abyss) {}
	void start();

	bool isBarrierCanPlay(int barrier) const; // whether the player has the level and the tickets
	bool isSerieCanPlay(int series) const;
	bool isAnySeriesCanPlay() const;

	const DATA_TEAM_MEMBER *get_teammate() const; // null if the player is alone
	const DATA_TEAM_MEMBER *get_teammember(ObjId player) const;
	ObjId get_leader_id() const { return getTeamInfo() ? getTeamInfo()->leader_id : ObjId(); }

	void query_pause_left_time();
	int get_pause_left_time() const { return pauseSecondsLeft; } // in seconds, as last reported by the server
	const RewardItems &get_pass_rewards() const { return rewards; }
	bool is_skill_used(int skillId) const { return usedSkills.contains(skillId); }

	void applyPauseState() const; // stops all fighters and opens the pause dialog, or closes it when the fight goes on

protected:
	int getFirstSceneId(int barrier) const override;
	std::string getBarrierName(int barrier) const override;
	void openRoomScreen() override;
	void closeRoomScreens() override;
	bool handleRefusal(int command, int refusal) override;

private:
	void returnToRoom();
	void subscribeToFightMessages();
	void endRun();

	bool paused = false;
	bool returnsToRoom = false; // whether to show the team's room again after the run
	int pauseSecondsLeft = 0;
	RewardItems rewards;
	std::set<int> usedSkills;
	Subscription scenePreparations, sceneEntries, disconnects, roomCreations;
};
