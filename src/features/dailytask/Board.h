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

struct RichInfo : SCMD30111 {
	int add_rich_point = 0; // points gained by the last throw or lot
	bool known = false; // whether the server has sent the board
};

// The result of a throw, with a normal or a lucky die.
struct DiceThrow {
	int value = 0, pos = 0; // the thrown number, and the cell it leads to
	bool doubled = false; // the number counts twice
	int gained = 0; // what the player gains on the cell: 1 for a die, 2 for a lucky die, 0 for neither

	template <class Reply>
	explicit DiceThrow(const Reply &told)
		: value(told.value), pos(told.pos), doubled(told.double_dice == 1), gained(told.dice_change_flag)
	{
	}
	int cells() const { return doubled ? 2 * value : value; }
};

// Updates the board after a throw, except for prices, which stay the same. Does nothing before the server has sent the
// board.
template <class Reply> void merge(RichInfo &board, const Reply &told)
{
	if(!board.known)
		return;
	board.round = told.round;
	board.pos = told.pos;
	board.dice_num = told.dice_num;
	board.double_dice = told.double_dice;
	board.lucky_dice_num = told.lucky_dice_num;
	board.cell_info = told.cell_info;
	board.rich_point = told.rich_point;
	board.add_rich_point = told.add_rich_point;
}

// ---------------------------------------------------------------- the cells

inline constexpr int LAST_CELL = 28; // the piece goes on from here to cell 1

// The next step of the piece on its way to a goal. Cell 0 lies before the first one. If the goal has a lower number
// than the piece's cell, it belongs to the next round, which begins after the last cell.
struct Step {
	enum Kind { arrived, walks, roundEnds } kind;
	int cell;
};
Step stepTo(int goal, int from);

// The chests that the player gets after this many rounds, with the points in them.
inline constexpr struct RoundChest {
	int rounds, points;
	const char *color; // part of the names of the chest's pictures
} CHESTS[] = {{2, 30, "lv"}, {4, 50, "lan"}, {6, 70, "zi"}, {10, 120, "jin"}};

// The completed rounds, for the progress bar with its chests. The bar starts again after ten rounds.
struct Rounds {
	static constexpr int CYCLE = 10;

	explicit Rounds(int current) : done(current - 1) {}
	int inCycle() const { return done % CYCLE; }
	int percent() const { return 100 * inCycle() / CYCLE; }
	bool isOpen(int chest) const { return chest <= inCycle(); }
	// The number of rounds for which the player gets a reward.
	int rewarded() const { return inCycle() == 0 && done >= CYCLE ? CYCLE : inCycle(); }

	const int done;
};

// ---------------------------------------------------------------- dice

// The faces that the dice show for a thrown number. Two dice share the number at random. Empty if the dice can't show
// the number.
std::vector<int> facesOf(int number, bool twoDice, RandomSource &random);

// ---------------------------------------------------------------- moving and zooming the map

// The nearest position at which the map covers the screen. The position is that of the map's lower left corner.
Vec2 keepCovering(Vec2 at, Size map, Size screen);
// `spread` is the change of the distance between the fingers.
float scaleByPinch(float scale, float spread, Size map, Size screen);
float coveringScale(Size map, Size screen);
