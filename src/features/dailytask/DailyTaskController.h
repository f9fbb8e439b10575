#pragma once
#include "features/dailytask/Board.h"
#include <functional>
#include <optional>
#include <utility>

class Node;

// The daily board game: its state, what it asks the server, and the fights to which its cells lead.
class DailyTaskController {
public:
	using Presentation = std::function<void(Node *piece)>; // with the one that walked, if its screen still shows it

	void start();

	void query_info();
	void shake_dice(bool two);
	void use_lucky_dice(int value);
	void buy_dice();
	void buy_lucky_dice();
	void requestCityInfo();
	void payToll();
	void receiveGuildDonate();
	void wagerSmallOrBig(int side);
	void divine();
	void goOn(); // without the challenge of his cell

	void challengeBasin();
	void query_mirror_info();
	void go_vs_mirror(int percent);
	void challengeTaiShou(ObjId governor);

	RichInfo &getRichInfo() { return board; } // its screen changes it as lots tell
	const DATA_RICH_CELL *getRichCellInfo(int cell) const; // null when the cell has no state

	// How his last fights ended.
	struct BasinInfo {
		int hurt = 0;
		std::vector<DATA_REWARD_ITEM> rewardItems;
	};
	const BasinInfo &getChallengeBasinInfo() const { return basin; }
	const SCMD30144 &getMirrorInfo() const { return mirror; }
	const SCMD30138 &getChallengeTaiShouResult() const { return governor; }
	bool takeFinishedMirror() { return std::exchange(mirrorFought, false); } // whether he comes from there; once

	// While a throw plays, from the request until its cell has done what it does.
	bool isRollingDice() const { return rolling; }
	bool mayThrow() const; // nor has his cell yet to say what it wants, or to take him to its fight
	void startRolling() { rolling = true; }
	void completeRolling(Node *piece);
	std::vector<Presentation> rollDiceCompletedCallBacks;

	int numOfDicePerTime = 2;
	bool isAutoShadeDiceAfterBuy = false; // he buys one because he wanted to throw it
	bool isBuyDiceNotPrompt = false, isBuyLuckDiceNotPrompt = false; // gold is spent unasked

private:
	void hearOfThrows();
	void hearOfCells();
	void startFights();
	void hearOfFights();
	void check_return_to_rich();

	RichInfo board;
	bool rolling = false;
	BasinInfo basin;
	SCMD30144 mirror;
	SCMD30138 governor;
	int percent = 100; // of the mirror's strength
	bool mirrorFought = false;
	std::optional<CellType::Value> returnToRichType; // whose fight he has left the board for

	// Challenges whose fights have not begun.
	std::optional<SCMD30141> basinAccepted;
	std::optional<SCMD30146> mirrorAccepted;
	std::optional<SCMD30147> governorAccepted;
};

DailyTaskController &boardGame(); // of this run
