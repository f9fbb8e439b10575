/*
 * Runs the screen of the board game and leads a throw from the tap to the event of the reached
 * cell. A tap starts a timeout and sends the request; the result returns as an event, the dice
 * roll, the piece walks, and CellEvents takes over on arrival. Dice, points and rounds are drawn
 * from the controller's RichInfo, which has to be up to date before a redraw. Static functions let
 * outside code reach the open screen, and do nothing without one. Closing the screen also ends a
 * throw that is still under way.
 */
#include "features/dailytask/DailyTaskUI.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Theatre.h"
#include "features/dailytask/BoardFights.h"
#include "features/dailytask/BoardThrow.h"
#include "features/dailytask/CellEvents.h"
#include "features/dailytask/CellMarkers.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskDice.h"
#include "features/dailytask/DailyTaskEvents.h"
#include "features/dailytask/DailyTaskMap.h"
#include "features/dailytask/DailyTaskRole.h"
#include "features/dailytask/GambleUI.h"
#include "features/main/PlayingMethodController.h"
#include "features/mall/Offer.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"

namespace {
// Returns the controller's own object and not a copy, so each call sees the latest state.
RichInfo &board()
{
	return boardGameController().getRichInfo();
}

bool isCellOnBoard(int cell)
{
	// The range alone isn't enough: the cell also needs an entry in the table.
	return cell >= 1 && cell <= LAST_CELL && the<DailyTaskCfg>().getRichCellCfg().contains(cell);
}

// `dontAskAgain` is handed over by its address, so it must outlive the dialog; both callers pass a
// field of the controller. Cancelling withdraws the wish to throw, so that a later purchase with
// the buy button doesn't start a throw.
void askToBuy(int price, bool &dontAskAgain, std::function<void()> buy)
{
	showUseGoldAlert({.goldNum = price,
					  .content = text("daily_task.buy_dice_desc", price),
					  .buy = std::move(buy),
					  .cancel = [] { boardGameController().isAutoShadeDiceAfterBuy = false; },
					  .notPrompt = &dontAskAgain});
}
}

DailyTaskUI::DailyTaskUI(std::optional<CellType::Value> finishedFight) : finishedFight(finishedFight) {}

// Defaulted here, where BoardThrow, CellEvents and CellMarkers are complete types, as
// std::unique_ptr needs for deleting them.
DailyTaskUI::~DailyTaskUI() = default;

// Requests the state that the building of the screen reads, such as the cell of the piece, and
// returns the number of the reply that brings it.
std::vector<int> DailyTaskUI::onPullData()
{
	boardGameController().query_info();
	return replyCommandNumbers<BoardGameState>();
}

void DailyTaskUI::initUI()
{
	initBoard();
	// The screen starts without a running throw. initBoard() has to come before, since it creates
	// boardThrow.
	boardThrow->end();
	initButtons();
	initLuckyDice();
	subscribeToBoardEvents();

	progressBar = &node("nodeRoundProcess").addNew<Gauge>("richang_lutiao.png");
	showBalance(node<Label>("labelGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("labelCoin"), node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeRichPoint"), CurrencyType::eRichPoint);

	hideTownWhileOpen();
	if(finishedFight)
		showFightResultOnBoard(*finishedFight);
}

void DailyTaskUI::initBoard()
{
	Node &mapNode = node("nodeMap");
	auto &map = mapNode.addNew<DailyTaskMap>(mapNode.size());
	// The order of creation matters from here on: the markers and the piece need the map, the
	// throw needs the piece, and the cell events need all of these except the map itself.
	markers = std::make_unique<CellMarkers>(map);

	piece = DailyTaskRole::create(map);
	piece->placeOnCell(board().pos);
	piece->onRoundCompleted = [this] { onRoundCompleted(); };
	if(board().double_dice == 1)
		piece->setTextAboveFigure("×2");
	map.add(piece, DailyTaskMap::PIECE_DEPTH);

	boardThrow = std::make_unique<BoardThrow>(node("nodeDice"), *piece);
	cellEvents = std::make_unique<CellEvents>(*this, *boardThrow, *markers, *piece);
	markers->refreshBoxes(CellMarkers::closedBoxes);
	map.scrollIntoView(piece->position());
}

// Moves the progress of the rounds above the dice if the window is too narrow to show both side by side.
void DailyTaskUI::resizeStage()
{
	DialogUI::resizeStage();
	constexpr float MIN_WIDTH = 1120; // room for the dice and the progress side by side
	constexpr float Y_ABOVE_DICE = 90;

	Node &rounds = node("nodeRounds");
	// MIN_WIDTH is measured in the units of the parent, so its scale converts it to the screen. At
	// a scale of 0.5, the progress moves up on screens narrower than 560.
	if(the<Theatre>().visibleSize().width < MIN_WIDTH * rounds.parent()->scaleX())
		rounds.setY(Y_ABOVE_DICE);
}

void DailyTaskUI::initButtons()
{
	on("menuItemshadeDice", [this] { throwNormalDice(); });
	onButton("onMenuItemSelectedSecDice", [this] {
		// Switches between 1 and 2. The number is kept in the controller, so the choice outlasts
		// this screen.
		boardGameController().numOfDicePerTime = boardGameController().numOfDicePerTime == 1 ? 2 : 1;
		showDicePerThrow();
	});
	onButton("menuItemBuyDice", [this] { askToBuyDie(); });
	onButton("menuItemBuyLuckyDice", [this] { askToBuyLuckyDie(); });

	// The names of the buttons count from 1 and CHESTS from 0, so "menuItemRoundChest1" shows the
	// chest with index 0.
	for(size_t i = 0; i < std::size(CHESTS); i++)
		onButton("menuItemRoundChest" + std::to_string(i + 1), [this, i] { showChestInfo(i); });
	onButton("onBtnMall", [] { the<Screens>().show("MallUI", {.number = MallType::TypeRichMall}); });
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_daily_task")); });
	on("onBtnShowSource", [](int currency) {
		// The layout passes these numbers: 1 for gold, 2 for coins. Any other number leads to the
		// dialog for points.
		enum { GOLD = 1, COIN, RICH_POINT };
		the<SoundManager>().playButtonClickEffect();
		if(currency == GOLD)
			the<Screens>().show("RechargeUI");
		else
			showLackOfResCfgAlert(currency == COIN ? LackOfResType::eCoin : LackOfResType::eRichPoint);
	});

	showDicePerThrow();
}

void DailyTaskUI::initLuckyDice()
{
	constexpr int FACES = 6;
	Node &selection = node("nodeLuckyDiceSelection");
	blockTouchesWhileVisible(selection);
	selection.setVisible(false);

	onButton("onCloseLukcyDice", [&selection] { selection.setVisible(false); });
	onButton("menuItemLuckyDiceClick", [this] { openLuckyDice(); });
	for(int face = 1; face <= FACES; face++)
		onButton("menuItemSelectLuckDice_" + std::to_string(face), [this, face] { throwLuckyDie(face); });
}

void DailyTaskUI::subscribeToBoardEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_DAILY_TASK_INFO_CHANGE, [this] { showDiceAndPoints(); }));
	keepSubscription(events.Register(ON_SHADE_DICE_RESULT, [this](const DiceThrow *thrown) { onThrowResult(thrown); }));
	// A normal die is thrown as soon as it is bought. A lucky die still needs a face, so the
	// player gets the selection instead.
	keepSubscription(events.Register(ON_BUY_DICE_SUCCESS, [this](DieKind kind) {
		if(kind == DieKind::normal)
			throwNormalDice();
		else
			node("nodeLuckyDiceSelection").setVisible(board().lucky_dice_num > 0);
	}));

	// The player may spend points in a shop that is open in front of this screen. The shop requests its data after each
	// purchase, and the reply contains the remaining points.
	keepSubscription(the<GameSocket>().subscribeTo<BoardGameShopGoods>([this](const BoardGameShopGoods &shop) {
		node<Label>("labelRichPoint").setText(format_currency_num(shop.rich_point));
	}));
}

void DailyTaskUI::destroy(bool)
{
	// Without this, canThrow() would stay false after the screen has closed in the middle of a
	// throw, and the waiting callbacks would stay in the controller. They get the piece while it
	// still exists.
	boardGameController().endThrowAndRunCallbacks(piece.get());
	// The dice lie on the stage and not in this screen, so they don't vanish with it.
	removeDice();
	the<PlayingMethodController>().requestTimes(); // updates the number of dice that the town shows
}

// ---------------------------------------------------------------- calls from outside

Node *DailyTaskUI::getDailyTaskRole()
{
	// Null while no screen is built, which the callers have to expect.
	const DailyTaskUI *screen = getBuiltInstance();
	return screen ? screen->piece.get() : nullptr;
}

// A reply may arrive after the player has left the screen; it then has no effect.
void DailyTaskUI::showCityAlert(const BoardCity &city)
{
	if(DailyTaskUI *screen = getBuiltInstance())
		screen->cellEvents->askAboutCity(city);
}

void DailyTaskUI::showDivinationAlert(const BoardDivinationDrawn &lot)
{
	if(DailyTaskUI *screen = getBuiltInstance())
		screen->cellEvents->showDivination(lot);
}

void DailyTaskUI::showGambleUI()
{
	// The second check keeps a repeated offer from opening another dialog on top of the first.
	if(getBuiltInstance() && !GambleUI::getInstance())
		GambleUI::showDlg();
}

void DailyTaskUI::rollDiceEventCompleted()
{
	if(DailyTaskUI *screen = getBuiltInstance())
		screen->cellEvents->endThrow();
}

// ---------------------------------------------------------------- dice and rounds

void DailyTaskUI::refresh()
{
	showDiceAndPoints();
	showRoundProgress();
}

void DailyTaskUI::showDiceAndPoints()
{
	node<Label>("ttfDiceNum").setText(std::to_string(board().dice_num));
	node<Label>("ttfLuckyDiceNum").setText(std::to_string(board().lucky_dice_num));
	node<Label>("labelRichPoint").setText(format_currency_num(board().rich_point));
}

void DailyTaskUI::showDicePerThrow()
{
	const bool throwsTwo = boardGameController().numOfDicePerTime == 2;
	node<MenuItem>("sprSecDice").setFrames(throwsTwo ? "richang_2saizi_Selected.png" : "richang_2saizi_Normal.png");
	node<Label>("ttfNumOfDicePerTime").setText(text(throwsTwo ? "daily_task.two_dice" : "daily_task.one_die"));
}

void DailyTaskUI::showRoundProgress()
{
	const Rounds rounds(board().round);
	node<Label>("ttfRound").setText(std::to_string(rounds.completed));
	progressBar->setPercent(rounds.progressPercent());

	for(auto &chest : CHESTS) {
		auto &button = node("nodeRoundRewards").requireChild<MenuItem>(chest.rounds); // the rounds are its tag
		button.setFrames(rounds.isChestOpen(chest.rounds) ? chest.openPicture : chest.closedPicture);
	}
}

// The piece calls this on the last cell, before the cells light up and it walks on. The controller
// has updated the board when the reply arrived, so the screen only catches up here, at the moment
// when the player sees the round end.
void DailyTaskUI::onRoundCompleted()
{
	const Rounds rounds(board().round);
	showRoundProgress();
	showDiceAndPoints();
	markers->refreshBoxes(CellMarkers::allBoxes);
	showMsg(text("daily_task.finish_round", rounds.completed));

	if(board().add_rich_point <= 0)
		return;
	constexpr double DELAY = 1; // seconds between the two messages
	const RewardItem points(RewardType::eRichPoint, board().add_rich_point);
	// Captures copies, because the board may have changed by the time the message appears.
	const auto showPoints = [=] {
		showRewardMsg({points}, {.header = markup("daily_task.get_round_reward", rounds.lastCompletedRoundInCycle())});
	};
	node("nodeMap").run(sequence(wait(DELAY), call(showPoints)));
}

void DailyTaskUI::showChestInfo(int chestIndex)
{
	const RoundChest &chest = CHESTS[chestIndex];
	showAlert(AlertOK{.title = text("daily_task.round_reward_title", chest.rounds),
					  .content = text("daily_task.round_reward_content", chest.rounds, chest.points)});
}

// ---------------------------------------------------------------- buying and throwing dice

void DailyTaskUI::throwNormalDice()
{
	the<SoundManager>().playButtonClickEffect();
	if(!boardGameController().canThrow())
		return showFailMsg(text("daily_task.is_rolling_dice"));

	if(board().dice_num <= 0) {
		// Remembers the tap while the player buys. After a successful purchase, the controller
		// clears the flag and triggers the event that leads back to this method, now with a die to
		// throw.
		boardGameController().isAutoShadeDiceAfterBuy = true;
		return askToBuyDie();
	}

	// The timeout starts before the request leaves, and onThrowResult() stops it when the reply
	// comes.
	boardThrow->beginWithTimeout();
	boardGameController().shake_dice(boardGameController().numOfDicePerTime == 2);
}

void DailyTaskUI::openLuckyDice()
{
	if(!boardGameController().canThrow())
		return showFailMsg(text("daily_task.is_rolling_dice"));

	if(board().lucky_dice_num <= 0) {
		// Here the purchase leads back to the selection of a face and not directly to a throw.
		boardGameController().isAutoShadeDiceAfterBuy = true;
		return askToBuyLuckyDie();
	}

	node("nodeLuckyDiceSelection").setVisible(true);
}

void DailyTaskUI::throwLuckyDie(int face)
{
	node("nodeLuckyDiceSelection").setVisible(false);
	// Checked again, because a throw may have begun or a reply may have become pending since the
	// selection was opened.
	if(!boardGameController().canThrow())
		return;

	boardThrow->beginWithTimeout();
	boardGameController().use_lucky_dice(face);
}

// Does nothing until the last purchase has finished, since it changes the price.
void DailyTaskUI::askToBuyDie()
{
	if(!the<GameSocket>().isReplyPending(BoardDieBought::command))
		askToBuy(board().buy_dice_cost, boardGameController().isBuyDiceNotPrompt,
				 [] { boardGameController().buy_dice(); });
}

// Waits for the last purchase as askToBuyDie() does, but its reply brings only the new number of
// dice and no new price.
void DailyTaskUI::askToBuyLuckyDie()
{
	if(!the<GameSocket>().isReplyPending(LuckyDieBought::command))
		askToBuy(board().buy_lucky_dice_cost, boardGameController().isBuyLuckDiceNotPrompt,
				 [] { boardGameController().buy_lucky_dice(); });
}

// ---------------------------------------------------------------- the result of a throw

// If the throw can't be shown, the piece jumps to its new cell, since the server has counted the throw.
void DailyTaskUI::onThrowResult(const DiceThrow *thrown)
{
	boardThrow->begin(); // stops the timeout, or begins again if the timeout has ended the throw before the reply
	if(!thrown)
		return boardThrow->end();

	// Two dice with a value of 7 may show 3 and 4, for example. An empty list means that no faces
	// can show the value.
	const auto faces = chooseDiceFaces(thrown->value, thrown->hasTwoDice, the<ShowRandom>());
	const bool isOnBoard = isCellOnBoard(thrown->pos);
	if(faces.empty() || !isOnBoard) {
		ccerr("invalid throw of %d to cell %d", thrown->value, thrown->pos);
		if(isOnBoard)
			piece->placeOnCell(thrown->pos);
		// No walk follows, so onRoundCompleted() won't redraw the progress of the rounds for this
		// throw.
		refresh();
		return boardThrow->end();
	}

	// The pointer is valid only during the event, while the dice stop later, so the callback keeps
	// a copy of the throw.
	throwDice(faces, whileAlive(*this, [this, thrown = *thrown] { walkPiece(thrown); }));
}

void DailyTaskUI::walkPiece(const DiceThrow &thrown)
{
	// The screen may have closed while the dice rolled. The check is repeated on arrival, since
	// the walk takes time as well.
	if(!isBuilt())
		return;
	// The number has to be set before the walk, because each step lowers it by one. It also
	// replaces a text such as "×2" above the figure.
	piece->startCountdown(thrown.countCellsToWalk());
	piece->walkToCell(thrown.pos, [this, thrown] {
		if(isBuilt())
			cellEvents->start(thrown);
	});
}
