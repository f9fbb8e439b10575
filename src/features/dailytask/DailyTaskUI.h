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
	explicit DailyTaskUI(std::optional<CellType::Value> cameFrom = {}); // the cell whose fight has just ended

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // don't interrupt the event of a cell

	// These do nothing while the screen isn't open.
	static Node *getDailyTaskRole();
	static void showCityAlert(const SCMD30131 &city);
	static void showDivinationAlert(const SCMD30137 &lot);
	static void showGambleUI();
	static void rollDiceEventCompleted(); // ends the throw

private:
	using Call = std::function<void()>;

	static DailyTaskController &game();
	static RichInfo &board();
	void initButtons();
	void initLuckyDice();
	void hearOfChanges();
	void tellHowItEnded();

	void showDice();
	void showRound();
	void roundOver();
	void describeChest(int rounds);
	void showDicePerTime();

	void shadeDice();
	void useLuckyDice(int face);
	void offerDice();
	void offerLuckyDice();
	void begin();
	void end();
	void finish(); // called when the event of the cell has ended; ends the throw
	void land(const DiceThrow *thrown);
	void throwDice(const std::vector<int> &faces, Call lie);
	void removeDice();
	void walk(const DiceThrow &thrown);
	void walkToCell(int cell, Call arrived);

	void cellEvent(const DiceThrow &thrown); // in CellEvents.cpp, like the functions below
	void gainDie(int kind);
	void divined(const SCMD30137 &lot);
	void floatUp(const char *place, const char *words);

	const std::optional<CellType::Value> cameFrom;
	DailyTaskMap *map = nullptr;
	std::shared_ptr<DailyTaskRole> role;
	int cell = 0; // the piece's cell; 0 before the first cell
	bool lucky = false;
	Gauge *process = nullptr;
};
