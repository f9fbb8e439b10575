#pragma once
#include "features/dailytask/Board.h"
#include "ui/Screen.h"

class BoardThrow;
class CellEvents;
class CellMarkers;
class DailyTaskRole;
class Gauge;

// The screen of the board game. A throw begins with the request to the server: the dice roll, the piece walks, and the
// event of the reached cell follows. The next throw is possible when the event has ended.
class DailyTaskUI : public Screen<DailyTaskUI> {
public:
	static constexpr const char *NAME = "DailyTaskUI";
	explicit DailyTaskUI(std::optional<CellType::Value> finishedFight = {});
	~DailyTaskUI() override;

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

	void showDiceAndPoints(); // as the controller knows them

private:
	void initBoard();
	void initButtons();
	void initLuckyDice();
	void subscribeToBoardEvents();

	void showRoundProgress();
	void onRoundCompleted();
	void showChestInfo(int chestIndex);
	void showDicePerThrow();

	void throwNormalDice();
	void openLuckyDice();
	void throwLuckyDie(int face);
	void askToBuyDie();
	void askToBuyLuckyDie();

	void onThrowResult(const DiceThrow *thrown);
	void walkPiece(const DiceThrow &thrown);

	const std::optional<CellType::Value> finishedFight; // type of the cell whose fight has just ended
	std::shared_ptr<DailyTaskRole> piece;
	std::unique_ptr<CellMarkers> markers;
	std::unique_ptr<BoardThrow> boardThrow;
	std::unique_ptr<CellEvents> cellEvents;
	Gauge *progressBar = nullptr;
};
