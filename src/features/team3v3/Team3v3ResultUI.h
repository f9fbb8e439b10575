#pragma once
#include "net/messages/pt_24.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class FlagFight;

// The result of a battle for two flags, with the statistics of all players. Closing it leads back to town.
class Team3v3ResultUI : public Screen<Team3v3ResultUI> {
public:
	static constexpr const char *NAME = "Team3v3ResultUI";
	explicit Team3v3ResultUI(FlagBattleResult result);

	void initUI() override;
	void destroy(bool keepTextures) override;
	void hideCompletely() override;

private:
	void showTeamStatistics(bool ofOwnTeam);

	const FlagBattleResult result;
	const std::weak_ptr<FlagFight> fight; // expired if the player has already left for another scene
	List<DATA_TEAM_3V3_RESULT_ITEM> *rows = nullptr;
	bool showsOwnTeam = true;
};
