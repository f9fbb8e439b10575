#pragma once
#include "features/dailytask/Board.h"
#include <functional>

class BoardThrow;
class CellMarkers;
class DailyTaskRole;
class DailyTaskUI;
struct RichCellRow;

// What happens on the cell where the player's piece stops. A found die, a box and a divination are part of the throw,
// so the throw ends after them. The other events begin when the throw has ended.
class CellEvents {
public:
	CellEvents(DailyTaskUI &screen, BoardThrow &boardThrow, CellMarkers &markers, DailyTaskRole &piece);

	void start(const DiceThrow &thrown);
	void askAboutCity(const BoardCity &city);
	void showDivination(const BoardDivinationDrawn &lot);
	void endThrow(); // also shows the new numbers of dice and points

private:
	// These two return false if there is nothing to show, and otherwise end the throw after their effect.
	bool showGainedDie(DieKind kind);
	bool openBox(const RichCellRow &row);
	void startDivination();
	void applyDivination(const BoardDivinationDrawn &lot);
	void moveToBeginning();

	void showFloatingText(const char *nodeName, const char *change);
	void callWhen(std::function<bool()> condition, std::function<void()> callback);

	DailyTaskUI &screen;
	BoardThrow &boardThrow;
	CellMarkers &markers;
	DailyTaskRole &piece;
};
