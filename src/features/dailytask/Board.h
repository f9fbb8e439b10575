#pragma once
#include "core/Random.h"
#include "engine/Geometry.h"
#include "net/messages/pt_30.h"
#include <optional>

// What the board game is without its pictures: its state as the server tells it, and its rules.

namespace CellType {
enum Value : int { START_POINT, DICE, BOX, CITY, GAMBLE, BASIN, DIVINATION, MIRROR };
}

namespace BoxState {
enum Value : int { NOT_RECEIVE, RECEIVED };
}

struct RichInfo : SCMD30111 {
	int add_rich_point = 0; // by the last throw or lot
	bool known = false; // the server has told it
};

// What a throw has brought, whichever die it was.
struct DiceThrow {
	int value = 0, pos = 0; // its number, and the cell that it leads to
	bool doubled = false; // it counts twice
	int gained = 0; // on that cell: 1 a die, 2 a lucky one

	template <class Reply>
	explicit DiceThrow(const Reply &told)
		: value(told.value), pos(told.pos), doubled(told.double_dice == 1), gained(told.dice_change_flag)
	{
	}
	int cells() const { return doubled ? 2 * value : value; }
};

// Takes over what a throw has changed; prices stay. What was never asked for stays unknown.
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

// ---------------------------------------------------------------- the way round

inline constexpr int LAST_CELL = 28; // behind it comes the first

// One step of somebody who stands on a cell, or on 0, before the first: to the next one, or none where he is at his
// goal. A goal behind him lies in the next round, which begins when he has come to the last cell.
struct Step {
	enum Kind { arrived, walks, roundEnds } kind;
	int cell;
};
Step stepTo(int goal, int from);

// One waits after so many rounds, with its board points.
inline constexpr struct RoundChest {
	int rounds, points;
	const char *color; // in the names of its pictures
} CHESTS[] = {{2, 30, "lv"}, {4, 50, "lan"}, {6, 70, "zi"}, {10, 120, "jin"}};

// How many rounds he has walked, as the bar and its chests show it.
struct Rounds {
	static constexpr int CYCLE = 10;

	explicit Rounds(int current) : done(current - 1) {}
	int inCycle() const { return done % CYCLE; }
	int percent() const { return 100 * inCycle() / CYCLE; }
	bool isOpen(int chest) const { return chest <= inCycle(); }
	int rewarded() const { return inCycle() == 0 && done >= CYCLE ? CYCLE : inCycle(); } // what the reward is for

	const int done;
};

// ---------------------------------------------------------------- dice

// The faces that show a thrown number; two dice share it by chance. None when dice can't show it.
std::vector<int> facesOf(int number, bool twoDice, RandomSource &random);

// ---------------------------------------------------------------- the map under the finger

// Of a map that is held at its lower left corner.
Vec2 keepCovering(Vec2 at, Size map, Size screen);
float scaleByPinch(float scale, float spread, Size map, Size screen); // the fingers have moved so far apart
float coveringScale(Size map, Size screen);
