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
	const FlagBattleState &entry_ui_info() const { return entryInfo; }
	bool isOpen() const { return open; } // The battle is only open at certain hours.
	void requestRankInfo();
	const std::vector<DATA_TEAM_3V3_RANK_ITEM> &getRankInfo() const { return rankItems; }

	static constexpr int NO_BARRIER = 0; // for functions of TeamRoom that ask for a barrier: this battle has none
	void createTeam(bool forGold);
	bool need_gold() const { return isGoldenMatch; } // whether the team, or the last invitation, is for golden matches
	void send_guild_invitation();
	// Called when the player taps an invitation in the chat. Players can forge such lines, so the values are checked.
	void onClickChatInvitation(const std::string &inviter_name, int team_id, int gold);

	void startRandomMatching();
	void startTeamMatching();
	void stopMatching(); // stops the kind of matching that was started last
	Team3v3MatchingType::Value matching_type() const { return matchingType; }
	MatchingStateType::Value matching_state() const { return matchingState; }
	// Doesn't trigger ON_3V3_MATCHING_STATE_CHANGED.
	void resetMatchingStateSilently() { matchingState = MatchingStateType::init; }
	bool isInOrEnteringFight() const { return inFight; } // true from the moment the opponents are found
	const FlagBattleFighterScore &getOwnStatistics() const { return ownStatistics; } // for the current battle

	void onFightLeft(); // called by the fight's exit button

protected:
	int getFirstSceneId(int barrier) const override;
	std::string getBarrierName(int /*barrier*/) const override { return {}; }
	std::string getInvitationText(const TeamInvitation &invitation) const override;
	void askToAcceptInvitation(const TeamInvitation &invitation) override;
	void openRoomScreen() override;
	void closeRoomScreens() override {} // The room's screen is already closed when the player leaves the room.
	bool handleRefusal(int command, int refusal) override;

private:
	void subscribeToMatching();
	void subscribeToFight();
	void setMatchingState(MatchingStateType::Value newState); // triggers ON_3V3_MATCHING_STATE_CHANGED

	FlagBattleState entryInfo;
	std::vector<DATA_TEAM_3V3_RANK_ITEM> rankItems;
	std::optional<FlagBattleMatched> match; // kept for a reconnect
	FlagBattleFighterScore ownStatistics;
	Team3v3MatchingType::Value matchingType = Team3v3MatchingType::random;
	MatchingStateType::Value matchingState = MatchingStateType::init;
	bool open = false, isGoldenMatch = false, inFight = false;
	Subscription sceneSubscription, disconnectSubscription, roomSubscription;
};

Team3v3Controller &team3v3Controller(); // short for the<Team3v3Controller>()
