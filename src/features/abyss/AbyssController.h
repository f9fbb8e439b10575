#pragma once
#include "features/team/TeamRoom.h"
#include "ui/RewardText.h"
#include <set>

// The abyss: two go down, and the leader pays with tickets. When one of them loses his line, everything stands still
// until he is back. Each sacred weapon strikes once a run.
class AbyssController : public TeamRoom {
public:
	AbyssController() : TeamRoom(TeamSysType::team_abyss) {}
	void start();

	bool isBarrierCanPlay(int barrier) const; // by his level and his tickets
	bool isSerieCanPlay(int series) const;
	bool isAnySeriesCanPlay() const;

	const DATA_TEAM_MEMBER *get_teammate() const; // null when he is alone
	const DATA_TEAM_MEMBER *get_teammember(ObjId player) const;
	ObjId get_leader_id() const { return getTeamInfo() ? getTeamInfo()->leader_id : ObjId(); }

	void query_pause_left_time();
	int get_pause_left_time() const { return pauseLeft; } // seconds, as the server last said
	const RewardItems &get_pass_rewards() const { return rewards; }
	bool is_skill_used(int skillId) const { return usedSkills.contains(skillId); }

	void showPause() const; // or that it goes on

protected:
	int sceneOf(int barrier) const override;
	std::string nameOf(int barrier) const override;
	void showRoom() override;
	void closeRoom() override;
	bool seesTo(int command, int refusal) override;

private:
	void hearFight();

	bool paused = false;
	bool comesBack = false; // to the raft, when the run is over
	int pauseLeft = 0;
	RewardItems rewards;
	std::set<int> usedSkills;
	Subscription preparation, entry, cut, created;
};
