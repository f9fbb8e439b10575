#pragma once
#include "core/Random.h"
#include "engine/Geometry.h"
#include "net/messages/pt_30.h"
#include <optional>

// The board game without its graphics: its state as reported by the server, and its rules.

namespace CellType {
enum Value : int { START_POINT, DICE, BOX, CITY, GAMBLE, BASIN, DIVINATION, MIRROR };
}

namespace BoxState {
enum Value : int { NOT_RECEIVE, RECEIVED };
}

enum class DieKind { none, normal, lucky }; // as numbered by the server

struct RichInfo : BoardGameState {
	int add_rich_point = 0; // points gained by the last throw or divination
	bool known = false; // whether the server has sent the board
};

// The result of a throw, with a normal or a lucky die.
struct DiceThrow {
	int value = 0, pos = 0; // the thrown number, and the cell it leads to
	bool hasTwoDice = false;
	bool doubled = false; // the number counts twice
	DieKind gainedDie = DieKind::none; // the die that the player gains on the cell

	template <class Reply>
	explicit DiceThrow(const Reply &reply, bool hasTwoDice = false)
		: value(reply.value), pos(reply.pos), hasTwoDice(hasTwoDice), doubled(reply.double_dice == 1),
		  gainedDie(DieKind(reply.dice_change_flag))
	{
	}
	int countCellsToWalk() const { return doubled ? 2 * value : value; }
};

// Updates the board after a throw, except for prices, which stay the same. Does nothing before the server has sent the
// board.
template <class Reply> void updateAfterThrow(RichInfo &board, const Reply &reply)
{
	if(!board.known)
		return;
	board.round = reply.round;
	board.pos = reply.pos;
	board.dice_num = reply.dice_num;
	board.double_dice = reply.double_dice;
	board.lucky_dice_num = reply.lucky_dice_num;
	board.cell_info = reply.cell_info;
	board.rich_point = reply.rich_point;
	board.add_rich_point = reply.add_rich_point;
}

// ---------------------------------------------------------------- the cells

inline constexpr int LAST_CELL = 28; // the piece goes on from here to cell 1

// The next step of the piece on its way to a goal. Cell 0 lies before the first one. If the goal has a lower number
// than the piece's cell, it belongs to the next round, which begins after the last cell.
struct Step {
	enum Kind { arrived, walks, roundEnds } kind;
	int cell;
};
Step nextBoardStep(int goalCell, int currentCell);

// The chests that the player gets, each after a number of completed rounds and with some points in it.
inline constexpr struct RoundChest {
	int rounds, points;
	const char *closedPicture, *openPicture;
} CHESTS[] = {{2, 30, "richang_lvbaoxiang.png", "richang_lvbaoxiangkai.png"},
			  {4, 50, "richang_lanbaoxiang.png", "richang_lanbaoxiangkai.png"},
			  {6, 70, "richang_zibaoxiang.png", "richang_zibaoxiangkai.png"},
			  {10, 120, "richang_jinbaoxiang.png", "richang_jinbaoxiangkai.png"}};

// The completed rounds, for the progress bar with its chests. The bar starts again after ten rounds.
struct Rounds {
	static constexpr int CYCLE = 10;

	explicit Rounds(int current) : completed(current - 1) {}
	int completedRoundsInCycle() const { return completed % CYCLE; }
	int progressPercent() const { return 100 * completedRoundsInCycle() / CYCLE; }
	bool isChestOpen(int requiredRounds) const { return requiredRounds <= completedRoundsInCycle(); }
	// Like completedRoundsInCycle, but 10 instead of 0 after the tenth round.
	int lastCompletedRoundInCycle() const
	{
		return completedRoundsInCycle() == 0 && completed >= CYCLE ? CYCLE : completedRoundsInCycle();
	}

	const int completed;
};

// ---------------------------------------------------------------- dice

// The faces that the dice show for a thrown number. Two dice share the number at random. Empty if the dice can't show
// the number.
std::vector<int> chooseDiceFaces(int number, bool twoDice, RandomSource &random);

// ---------------------------------------------------------------- moving and zooming the map

// The nearest position at which the map covers the screen. The position is that of the map's lower left corner.
Vec2 clampMapPosition(Vec2 position, Size mapSize, Size screenSize);
float scaleByPinch(float scale, float fingerDistanceChange, Size mapSize, Size screenSize);
float minimumMapScale(Size mapSize, Size screenSize);
