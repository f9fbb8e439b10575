#pragma once
#include "core/Event.h"
#include "features/team/TeamRoom.h"

inline constexpr EventName<> ON_3V3_MATCHING_STATE_CHANGED{"ON_3V3_MATCHING_STATE_CHANGED"};
inline constexpr EventName<> ON_3V3_STATISTICS_CHANGED{"ON_3V3_STATISTICS_CHANGED"};

// The battle of three against three for two flags. A player enters alone or with a team; in a golden match both teams
// pay a deposit. The server finds the opponents and runs the fight: see FlagFight.
class Team3v3Controller : public TeamRoom {
public:
	Team3v3Controller() : TeamRoom(TeamSysType::team_3v3) {}
	void start();

	void query_entry_ui();
	const SCMD24150 &entry_ui_info() const { return standing; }
	bool isOpen() const { return open; } // The battle is only open at certain hours.
	void requestRankInfo();
	const std::vector<DATA_TEAM_3V3_RANK_ITEM> &getRankInfo() const { return ranks; }

	void createTeam(bool forGold);
	bool need_gold() const { return golden; } // The team plays golden matches.
	void send_guild_invitation();
	// Called when the player taps an invitation in the chat. Players can forge such lines, so the values are checked.
	void onClickChatInvitation(const std::string &inviter_name, int team_id, int gold);

	void startRandomMatching();
	void startTeamMatching();
	void stopMatching(); // stops the kind of matching that was started last
	Team3v3MatchingType::Value matching_type() const { return matchingType; }
	MatchingStateType::Value matching_state() const { return state; }
	void resetMatching() { state = MatchingStateType::init; }
	bool isPlaying() const { return playing; } // true from the moment the opponents are found
	const SCMD24159 &getTotals() const { return totals; } // for the current battle

	void leaveFight(); // called by the fight's exit button

protected:
	int sceneOf(int barrier) const override;
	std::string nameOf(int /*barrier*/) const override { return {}; }
	std::string question(const SCMD24023 &invitation) const override;
	void ask(const SCMD24023 &invitation) override;
	void showRoom() override;
	void closeRoom() override {} // Its screen has closed before the player leaves the room.
	bool seesTo(int command, int refusal) override;

private:
	void hearMatching();
	void hearFight();
	void change(MatchingStateType::Value to);

	SCMD24150 standing;
	std::vector<DATA_TEAM_3V3_RANK_ITEM> ranks;
	std::optional<SCMD24155> match; // kept for a reconnect
	SCMD24159 totals;
	Team3v3MatchingType::Value matchingType = Team3v3MatchingType::random;
	MatchingStateType::Value state = MatchingStateType::init;
	bool open = false, golden = false, playing = false;
	Subscription entry, cut, changes;
};

Team3v3Controller &flagTeams(); // short for the<Team3v3Controller>()
