#pragma once
#include "features/dailytask/Board.h"
#include "net/PendingRequests.h"
#include <functional>
#include <optional>
#include <utility>

class Node;

// The daily board game: its state, its requests to the server, and the fights of its cells.
class DailyTaskController {
public:
	// Tells the player about a changed attribute of the hero. For example, the effect of a new level appears around
	// `piece`, the player's piece on the board. `piece` is null if no throw is under way.
	using Presentation = std::function<void(Node *piece)>;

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
	void skipChallenge();

	void challengeBasin();
	void query_mirror_info();
	void go_vs_mirror(int strengthPercent);
	void challengeTaiShou(ObjId governor);

	// Not const, because a divination changes the board.
	RichInfo &getRichInfo() { return board; }
	const DATA_RICH_CELL *getRichCellInfo(int cell) const; // null if the server has sent no state for this cell

	// Results of the latest fights.
	struct BasinInfo {
		int hurt = 0;
		std::vector<DATA_REWARD_ITEM> rewardItems;
		bool hasResult() const { return !rewardItems.empty(); } // every result has a reward
	};
	const BasinInfo &getChallengeBasinInfo() const { return basin; }
	const MirrorDuelState &getMirrorInfo() const { return mirror; }
	const GovernorDuelResult &getChallengeTaiShouResult() const { return governor; }
	// Whether a duel against the mirror has just ended. Only the first call returns true.
	bool checkAndResetMirrorDuelEnded() { return std::exchange(mirrorDuelEnded, false); }

	// True during a throw: from the request until the event of the reached cell has ended.
	bool isRollingDice() const { return isThrowUnderWay; }
	bool canThrow() const; // false during a throw, and while waiting for the question or fight of a cell
	void beginThrow() { isThrowUnderWay = true; }
	void endThrowAndRunCallbacks(Node *piece);
	std::vector<Presentation> rollDiceCompletedCallBacks;

	int numOfDicePerTime = 2;
	// Whether to throw the next die as soon as it has been bought. Set when the player throws without having a die, and
	// reset by the purchase or by the cancel button. It stays set if the player lacks the gold.
	bool isAutoShadeDiceAfterBuy = false;
	bool isBuyDiceNotPrompt = false, isBuyLuckDiceNotPrompt = false; // whether to spend gold without asking

private:
	void subscribeToDiceMessages();
	void subscribeToCellMessages();
	void registerFightModes();
	void subscribeToFightMessages();
	void check_return_to_rich();

	RichInfo board;
	bool isThrowUnderWay = false;
	PendingRequests<bool> requestedThrows; // of normal dice; true for a throw with two dice
	BasinInfo basin;
	MirrorDuelState mirror;
	GovernorDuelResult governor;
	int mirrorStrengthPercent = 100; // chosen strength of the mirror's opponent
	bool mirrorDuelEnded = false;
	std::optional<CellType::Value> returnToRichType; // type of the cell whose fight the player has entered

	// Accepted challenges whose fights have not begun.
	std::optional<BasinFightStarted> basinAccepted;
	std::optional<MirrorDuelStarted> mirrorAccepted;
	std::optional<GovernorDuelStarted> governorAccepted;
};

DailyTaskController &boardGameController(); // short for the<DailyTaskController>()
