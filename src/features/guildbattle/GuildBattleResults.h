#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// The ranking of the guilds by damage to the city's guard. Closing this screen leads back to town.
class GuildBattleQualifyResultUI : public Screen<GuildBattleQualifyResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleQualifyResultUI";
	explicit GuildBattleQualifyResultUI(GuildQualifyingResult result) : result(std::move(result)) {}
	void initUI() override;
	void hideCompletely() override;

private:
	const GuildQualifyingResult result;
};

// The result of one match in the final. The player can continue with the next match.
class GuildBattleFinalSingleResultUI : public Screen<GuildBattleFinalSingleResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalSingleResultUI";
	explicit GuildBattleFinalSingleResultUI(const GuildBattleMatchResult &matchResult) : matchResult(matchResult) {}
	void initUI() override;
	void hideCompletely() override;

private:
	void showRope();
	void askToLeave();

	const GuildBattleMatchResult matchResult;
	bool returnsToTown = false;
};

// The final scores in the battle for the city.
class GuildBattleFinalResultUI : public Screen<GuildBattleFinalResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalResultUI";
	explicit GuildBattleFinalResultUI(const GuildBattleResult &finalScores) : finalScores(finalScores) {}
	void initUI() override;

private:
	const GuildBattleResult finalScores;
};
