#include "features/dailytask/DailyTaskUI.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Theatre.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskEvents.h"
#include "features/dailytask/DailyTaskMap.h"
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
#include <utility>

namespace {
constexpr int FIRST_DIE = 56; // tag of the first die; the second one has the next number

void askToBuy(int price, bool &dontAskAgain, std::function<void()> buy)
{
	showUseGoldAlert({.goldNum = price,
					  .content = text("daily_task.buy_dice_desc", price),
					  .buy = std::move(buy),
					  .cancel = [] { the<DailyTaskController>().isAutoShadeDiceAfterBuy = false; },
					  .notPrompt = &dontAskAgain});
}
}

DailyTaskUI::DailyTaskUI(std::optional<CellType::Value> finishedFight) : finishedFight(finishedFight) {}

DailyTaskController &DailyTaskUI::controller()
{
	return the<DailyTaskController>();
}

RichInfo &DailyTaskUI::board()
{
	return controller().getRichInfo();
}

std::vector<int> DailyTaskUI::onPullData()
{
	controller().query_info();
	return replyCommandNumbers<BoardGameState>();
}

void DailyTaskUI::initUI()
{
	Node &mapNode = node("nodeMap");
	map = &mapNode.addNew<DailyTaskMap>(mapNode.size());
	progressBar = &node("nodeRoundProcess").addNew<Gauge>("richang_lutiao.png");

	cell = board().pos;
	role = DailyTaskRole::create();
	role->setScale(0.8f);
	role->setPosition(map->getCellPos(cell));
	if(board().double_dice == 1)
		role->setTextAboveFigure("×2");
	map->add(role, DailyTaskMap::PIECE_DEPTH);

	map->refreshBoxes(DailyTaskMap::closedBoxes);
	map->scrollIntoView(role->position());
	endThrow();

	initButtons();
	initLuckyDice();
	subscribeToBoardEvents();

	showBalance(node<Label>("labelGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("labelCoin"), node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeRichPoint"), CurrencyType::eRichPoint);

	hideTownWhileOpen();
	showFightResult();
}

// Moves the progress of the rounds above the dice if the window is too narrow to show both side by side.
void DailyTaskUI::resizeStage()
{
	DialogUI::resizeStage();
	constexpr float MIN_WIDTH = 1120; // room for the dice and the progress side by side
	constexpr float Y_ABOVE_DICE = 90;

	Node &rounds = node("nodeRounds");
	if(the<Theatre>().visibleSize().width < MIN_WIDTH * rounds.parent()->scaleX())
		rounds.setY(Y_ABOVE_DICE);
}

void DailyTaskUI::initButtons()
{
	on("menuItemshadeDice", [this] { throwNormalDice(); });
	onButton("onMenuItemSelectedSecDice", [this] {
		controller().numOfDicePerTime = controller().numOfDicePerTime == 1 ? 2 : 1;
		showDicePerThrow();
	});
	onButton("menuItemBuyDice", [this] { askToBuyDie(); });
	onButton("menuItemBuyLuckyDice", [this] { askToBuyLuckyDie(); });

	for(size_t i = 0; i < std::size(CHESTS); i++)
		onButton("menuItemRoundChest" + std::to_string(i + 1), [this, i] { showChestInfo(i); });
	onButton("onBtnMall", [] { the<Screens>().show("MallUI", {.number = MallType::TypeRichMall}); });
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_daily_task")); });
	on("onBtnShowSource", [](int currency) {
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
	onButton("menuItemLuckyDiceClick", [this, &selection] {
		if(!controller().canThrow())
			return showFailMsg(text("daily_task.is_rolling_dice"));
		if(board().lucky_dice_num > 0)
			return selection.setVisible(true);

		controller().isAutoShadeDiceAfterBuy = true;
		askToBuyLuckyDie();
	});
	for(int face = 1; face <= FACES; face++)
		onButton("menuItemSelectLuckDice_" + std::to_string(face), [this, face] { throwLuckyDie(face); });
}

void DailyTaskUI::subscribeToBoardEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_DAILY_TASK_INFO_CHANGE, [this] { showDiceAndPoints(); }));
	keepSubscription(events.Register(ON_SHADE_DICE_RESULT, [this](const DiceThrow *thrown) { onThrowResult(thrown); }));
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
	controller().endRollingAndRunCallbacks(role.get());
	removeDice();
	the<PlayingMethodController>().requestTimes(); // updates the number of dice that the town shows
}

void DailyTaskUI::showFightResult()
{
	if(finishedFight == CellType::MIRROR)
		return controller().query_mirror_info();

	if(finishedFight == CellType::BASIN) {
		const auto &basin = controller().getChallengeBasinInfo();
		if(basin.hasResult())
			showRewardMsg(basin.rewardItems, {.header = markup("daily_task.tips_basin_hurt", basin.hurt)});
		return;
	}

	enum { WON = 1, LOST, CANNOT_PAY };
	const auto &governor = controller().getChallengeTaiShouResult();
	const bool hasResult = governor.result >= WON && governor.result <= CANNOT_PAY;
	if(finishedFight != CellType::CITY || !hasResult)
		return;

	const std::string message =
		text("daily_task.challenge_tai_shou_result_" + std::to_string(governor.result), governor.pass_money);
	if(governor.result == WON)
		showMsg(message);
	else
		showFailMsg(message);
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
	const bool throwsTwo = controller().numOfDicePerTime == 2;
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

void DailyTaskUI::onRoundCompleted()
{
	const Rounds rounds(board().round);
	showRoundProgress();
	showDiceAndPoints();
	showMsg(text("daily_task.finish_round", rounds.completed));

	if(board().add_rich_point <= 0)
		return;
	constexpr double DELAY = 1; // seconds between the two messages
	const RewardItem points(RewardType::eRichPoint, board().add_rich_point);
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

// ---------------------------------------------------------------- a throw

// Begins a throw. It ends after a timeout if the server doesn't reply.
void DailyTaskUI::beginThrow()
{
	constexpr double TIMEOUT = 10;
	controller().startRolling();
	node("nodeDice").setVisible(false);
	node("nodeDice").run(sequence(wait(TIMEOUT), call([this] { endThrow(); })));
}

void DailyTaskUI::beginThrowWithoutTimeout()
{
	beginThrow();
	node("nodeDice").stopActions();
}

void DailyTaskUI::endThrow()
{
	controller().endRollingAndRunCallbacks(role.get());
	node("nodeDice").setVisible(true);
}

void DailyTaskUI::onCellEventEnded()
{
	endThrow();
	showDiceAndPoints();
}

void DailyTaskUI::throwNormalDice()
{
	the<SoundManager>().playButtonClickEffect();
	if(!controller().canThrow())
		return showFailMsg(text("daily_task.is_rolling_dice"));

	if(board().dice_num <= 0) {
		controller().isAutoShadeDiceAfterBuy = true;
		return askToBuyDie();
	}

	beginThrow();
	controller().shake_dice(controller().numOfDicePerTime == 2);
}

void DailyTaskUI::throwLuckyDie(int face)
{
	node("nodeLuckyDiceSelection").setVisible(false);
	if(!controller().canThrow())
		return;

	beginThrow();
	controller().use_lucky_dice(face);
}

// Does nothing until the last purchase has finished, since it changes the price.
void DailyTaskUI::askToBuyDie()
{
	if(!the<GameSocket>().isReplyPending(BoardDieBought::command))
		askToBuy(board().buy_dice_cost, controller().isBuyDiceNotPrompt, [] { controller().buy_dice(); });
}

void DailyTaskUI::askToBuyLuckyDie()
{
	if(!the<GameSocket>().isReplyPending(LuckyDieBought::command))
		askToBuy(board().buy_lucky_dice_cost, controller().isBuyLuckDiceNotPrompt,
				 [] { controller().buy_lucky_dice(); });
}

// If the throw can't be shown, the piece jumps to its new cell, since the server has counted the throw.
void DailyTaskUI::onThrowResult(const DiceThrow *thrown)
{
	beginThrowWithoutTimeout(); // begin again, in case the timeout has ended the throw before the reply
	if(!thrown)
		return endThrow();

	const auto faces = chooseDiceFaces(thrown->value, thrown->hasTwoDice, the<ShowRandom>());
	const bool hasCell = map->hasCell(thrown->pos);
	if(faces.empty() || !hasCell) {
		ccerr("invalid throw of %d to cell %d", thrown->value, thrown->pos);
		if(hasCell) {
			cell = thrown->pos;
			role->setPosition(map->getCellPos(cell));
		}
		refresh();
		return endThrow();
	}

	throwDice(faces, [this, thrown = *thrown] { walkPiece(thrown); });
}

void DailyTaskUI::throwDice(const std::vector<int> &faces, Call onStopped)
{
	constexpr float DISTANCE_FROM_CENTRE = 150; // of each of two dice
	removeDice();

	Stage &stage = *the<Theatre>().stage();
	const Size screen = the<Theatre>().visibleSize();
	for(size_t i = 0; i < faces.size(); i++) {
		const bool isLast = i + 1 == faces.size();
		const auto die = std::make_shared<DailyTaskDice>(faces[i], isLast ? whileAlive(*this, onStopped) : Call());

		float offset = 0;
		if(faces.size() > 1)
			offset = i == 0 ? -DISTANCE_FROM_CENTRE : DISTANCE_FROM_CENTRE;
		die->setPosition(screen.width / 2 + offset, screen.height / 2);

		stage.add(die, LayerOrder::eULTips, FIRST_DIE + i);
		die->loadAnimate();
	}
	the<SoundManager>().playEffect("sound/ui/throw_dice.wav");
}

void DailyTaskUI::removeDice()
{
	Stage *stage = the<Theatre>().stage();
	if(!stage)
		return;
	for(const int tag : {FIRST_DIE, FIRST_DIE + 1})
		if(auto *die = dynamic_cast<DailyTaskDice *>(stage->findChild(tag)))
			die->remove();
}

void DailyTaskUI::walkPiece(const DiceThrow &thrown)
{
	if(!isBuilt())
		return;
	role->startCountdown(thrown.countCellsToWalk());
	walkToCell(thrown.pos, [this, thrown] { startCellEvent(thrown); });
}

// After the last cell of a round, all boxes appear again and every cell lights up. Then the piece walks on.
void DailyTaskUI::walkToCell(int goal, Call onArrived)
{
	constexpr double PAUSE_AT_GOAL = 0.3;
	const Step step = nextBoardStep(goal, cell);
	cell = step.cell;

	switch(step.kind) {
	case Step::arrived: node("nodeMap").run(sequence(wait(PAUSE_AT_GOAL), call(std::move(onArrived)))); return;
	case Step::roundEnds:
		onRoundCompleted();
		map->refreshBoxes(DailyTaskMap::allBoxes);
		return map->lightAllCells([=, this] { walkToCell(goal, onArrived); });
	case Step::walks:
		map->scrollIntoView(map->getCellPos(cell));
		role->walkTo(map->getCellPos(cell), [=, this](RoleGraph &) {
			role->countDown();
			walkToCell(goal, onArrived);
		});
	}
}
