#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// The ranking of the guilds by damage to the city's guard. Closing this screen leads back to town.
class GuildBattleQualifyResultUI : public Screen<GuildBattleQualifyResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleQualifyResultUI";
	explicit GuildBattleQualifyResultUI(SCMD40204 result) : result(std::move(result)) {}
	void initUI() override;
	void hideCompletely() override;

private:
	const SCMD40204 result;
};

// The result of one match in the final. The player can continue with the next match.
class GuildBattleFinalSingleResultUI : public Screen<GuildBattleFinalSingleResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalSingleResultUI";
	explicit GuildBattleFinalSingleResultUI(const SCMD40212 &matchResult) : matchResult(matchResult) {}
	void initUI() override;
	void hideCompletely() override;

private:
	void showRope();
	void askToLeave();

	const SCMD40212 matchResult;
	bool returnsToTown = false;
};

// The final scores in the battle for the city.
class GuildBattleFinalResultUI : public Screen<GuildBattleFinalResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalResultUI";
	explicit GuildBattleFinalResultUI(const SCMD40211 &finalScores) : finalScores(finalScores) {}
	void initUI() override;

private:
	const SCMD40211 finalScores;
};
