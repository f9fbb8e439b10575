#pragma once
#include "features/dailytask/Board.h"
#include "ui/Screen.h"

class DailyTaskController;
class DailyTaskMap;
class DailyTaskRole;
class Gauge;
class RoleGraph;

// The screen of the board game. It throws the dice, moves the piece from cell to cell, and shows the event of the cell
// where the piece stops.
class DailyTaskUI : public Screen<DailyTaskUI> {
public:
	static constexpr const char *NAME = "DailyTaskUI";
	explicit DailyTaskUI(std::optional<CellType::Value> finishedFight = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // don't interrupt the event of a cell

	// These do nothing while the screen isn't open.
	static Node *getDailyTaskRole();
	static void showCityAlert(const BoardCity &city);
	static void showDivinationAlert(const BoardDivinationDrawn &lot);
	static void showGambleUI();
	static void rollDiceEventCompleted(); // ends the throw

private:
	using Call = std::function<void()>;

	static DailyTaskController &controller();
	static RichInfo &board();
	void initButtons();
	void initLuckyDice();
	void subscribeToBoardEvents();
	void showFightResult();

	void showDiceAndPoints();
	void showRoundProgress();
	void onRoundCompleted();
	void showChestInfo(int chestIndex);
	void showDicePerThrow();

	void throwNormalDice();
	void throwLuckyDie(int face);
	void askToBuyDie();
	void askToBuyLuckyDie();
	void beginThrow();
	void beginThrowWithoutTimeout();
	void endThrow();
	void onCellEventEnded(); // ends the throw and updates the numbers of dice and points
	void onThrowResult(const DiceThrow *thrown);
	void throwDice(const std::vector<int> &faces, Call onStopped);
	void removeDice();
	void walkPiece(const DiceThrow &thrown);
	void walkToCell(int cell, Call onArrived);

	void startCellEvent(const DiceThrow &thrown); // in CellEvents.cpp, like the functions below
	void gainDie(DieKind kind);
	void applyDivination(const BoardDivinationDrawn &lot);
	void showFloatingText(const char *nodeName, const char *change);

	const std::optional<CellType::Value> finishedFight; // type of the cell whose fight has just ended
	DailyTaskMap *map = nullptr;
	std::shared_ptr<DailyTaskRole> role;
	int cell = 0; // the piece's cell; 0 before the first cell
	Gauge *progressBar = nullptr;
};
