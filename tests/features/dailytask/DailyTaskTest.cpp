/*
 * Plays the board game through its screens against the test server and checks both what the player
 * sees and which messages the server received. Most tests set the server's board state while the
 * board is closed, open it, throw a known number and answer the event of the cell. A throw lasts
 * from the tap until the piece has arrived and, for most events, until the player has dealt with
 * them; isRollingDice() reports this and waitForThrowEnd() waits for it. Several tests add
 * latency, missing replies or lost connections, since taps and replies may then come in an
 * unexpected order.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/ExpCfg.h"
#include "engine/Controls.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskMap.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "features/dailytask/MirrorRankRewardUI.h"
#include "features/dailytask/MirrorResultUI.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/FromTown.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "gameserver/BoardGame.h"
#include "gameserver/Days.h"
#include "gameserver/Guilds.h"
#include "gameserver/Strength.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/Functions.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
const Shown screens[] = {Shown([] { GambleUI::showDlg(); }),
						 Shown([] { the<DailyTaskController>().query_mirror_info(); }),
						 Shown([] { MirrorRankRewardUI::showDlg(); }), Shown([] {
							 MirrorResultUI::showDlg(true, RewardItems{{RewardType::eRichPoint, 42}});
						 })};

DailyTaskController &boardController()
{
	return the<DailyTaskController>();
}

class DailyTaskTest : public FromTown<DailyTaskUI> {
protected:
	BoardGame &board() { return player().data<BoardGame>(); }
	void startFight() override { throwOntoCell(3); }
	void winFight() override { duel()->opponent()->forceDeath(); }

	// Puts the piece on the cell before this one and throws a one.
	void throwOntoCell(int cell)
	{
		// The board is closed before the server's state changes and opened again afterwards, so
		// that it shows the new position. For cell 18 the piece starts on 17.
		DailyTaskUI::closeDlg();
		tick(0.5);
		board().cell = cell - 1;
		board().nextThrows = {1};
		// Two dice can't show a one, so the throw is made with a single die.
		boardController().numOfDicePerTime = 1;
		openUI();
		tap("btnThrow");
	}
	bool waitForThrowEnd()
	{
		// Returns false if the throw is still running after 30 seconds, for example because a
		// dialog waits for an answer.
		return wait([] { return !boardController().isRollingDice(); }, 30);
	}
	void tapAndWait(const char *button)
	{
		tap(button);
		tick(0.3);
	}

	// Answers each dialog and ends each fight until the player has been able to throw again for a while.
	bool playUntilNextThrow()
	{
		// 15 calm steps of 0.1 seconds are 1.5 seconds without anything to do; 1500 steps give up
		// after about 150 seconds.
		constexpr int CALM_STEPS = 15, MAX_STEPS = 1500;
		int calmSteps = 0;
		for(int step = 0; step <= MAX_STEPS; step++) {
			// handleDialogOrFight() must come first: it does the work of the step, and the
			// conditions after it would skip it if they were true.
			const bool isBusy =
				handleDialogOrFight() || boardController().isRollingDice() || !findVisibleNode("btnThrow");
			// One busy step starts the count again, because a dialog may open shortly after the
			// throw button has come back.
			calmSteps = isBusy ? 0 : calmSteps + 1;
			tick(0.1);
			if(calmSteps == CALM_STEPS)
				return true;
		}
		return false;
	}
	// Returns whether there was something to do.
	bool handleDialogOrFight()
	{
		// The mirror dialog takes precedence over a fight: while it exists, its own buttons decide
		// what happens next.
		if(!ChallengeMirrorUI::getBuiltInstance() && isFighting()) {
			winFight();
			return true;
		}
		if(const char *button = findNextButton()) {
			tapAndWait(button);
			return true;
		}
		return false;
	}
	// The button that leads on in the open dialog, null without a dialog.
	const char *findNextButton()
	{
		// The challenge button is disabled after the fight, so the dialog is closed on the second
		// visit instead of starting another fight.
		if(ChallengeMirrorUI::getBuiltInstance())
			return isDialogButtonEnabled("btnChallenge") ? "btnChallenge" : "btnClose";
		if(ChallengeResultUI::getBuiltInstance())
			return "btnClose";
		// btnEnd appears once the bet has been settled. Until then a bet is placed; afterwards the
		// list below finds btnEnd.
		if(GambleUI::getBuiltInstance() && !findVisibleNode("btnEnd"))
			return "btnSmall";
		// The first visible button wins, so the order matters: in a city the toll is paid before
		// btnContinue is considered.
		for(const char *button : {"btnEnd", "btnConfirm", "btnPayToll", "btnContinue", "btnExit"})
			if(findVisibleNode(button))
				return button;
		return nullptr;
	}
};
}

TEST_F(DailyTaskTest, NextRoundStartsWhenThePiecePassesTheLastCell)
{
	// From 26 a three leads over 27 and 28 to cell 1, so this throw completes the first round.
	board().cell = 26;
	board().nextThrows = {3};
	openUI();
	EXPECT_EQ(readLabel("ttfDiceNum"), "10");

	tap("btnThrow");
	EXPECT_TRUE(boardController().isRollingDice());

	tick(0.1);
	EXPECT_FALSE(findVisibleNode("btnThrow")) << "the dice can't be thrown again during a throw";
	EXPECT_EQ(readLabel("ttfRound"), "0") << "the round changes when the piece arrives";

	ASSERT_TRUE(waitForThrowEnd());
	EXPECT_EQ(readLabel("ttfRound"), "1");
	// The marker of a cell has the tag 100 plus its number, so 101 is the first cell. The piece
	// stands 15 below the marker.
	const Vec2 firstCellPosition = findVisibleNode("nodeMap")->children()[0]->findChild(101)->position() - Vec2{0, 15};
	EXPECT_EQ(DailyTaskUI::getDailyTaskRole()->position(), firstCellPosition);
	EXPECT_EQ(readLabel("labelRichPoint"), "10");
	const int diceLeft = std::stoi(readLabel("ttfDiceNum"));
	// One of the ten dice has been thrown. This is only a lower limit; the exact number is read
	// from the label and compared with the icon in town below.
	EXPECT_GE(diceLeft, 9);
	EXPECT_TRUE(findVisibleNode("btnThrow"));

	DailyTaskUI::closeDlg();
	tick(0.5);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::DailyTask), diceLeft)
		<< "the icon in town shows the remaining dice";
}

TEST_F(DailyTaskTest, LevelUpOnTheBoardUpdatesThePowerShownInTown)
{
	board().cell = 1;
	board().nextThrows = {1};
	// One point short of the next level, so that even the smallest amount of experience from the
	// throw raises it.
	player().role.ga.exp = the<ExpCfg>().get(player().role.ga.lv)->exp - 1;
	openUI();
	const int powerBefore = the<RoleController>().get_power();
	tap("btnThrow");
	ASSERT_TRUE(waitForThrowEnd());
	const std::string power = std::to_string(the<RoleController>().get_power());
	// Without a change of power the comparison of the digits would also pass with an outdated
	// display.
	ASSERT_NE(power, std::to_string(powerBefore));
	const auto &digits = the<Huds>().get<MainUI>()->node("nodeTeamPower").children()[0]->children();
	ASSERT_EQ(digits.size(), power.size());
	// The power is drawn with one sprite per digit, so each frame is compared with the picture of
	// its digit.
	for(size_t i = 0; i < power.size(); i++)
		EXPECT_EQ(static_cast<Sprite &>(*digits[i]).frame(),
				  the<Frames>().find("common_zhandouli" + power.substr(i, 1) + ".png"));
}

// On a slow connection the player may tap the way to the board twice. The second tap must not throw the dice.
TEST_F(DailyTaskTest, SecondTapWhileTheBoardOpensRollsNoDice)
{
	openUI();
	const Node &throwButton = *findVisibleNode("btnThrow");
	// The position is kept as a plain value, because the button is gone once the dialogs are
	// closed.
	const Vec2 buttonPosition = throwButton.transformToWorld().apply(throwButton.bounds()).middle();
	the<UIMgr>().closeAllDlg();
	tick(2);
	setLatency(0.3);
	DailyTaskUI::showDlg();
	tap(buttonPosition); // the board is still waiting for the server's reply
	ASSERT_TRUE(wait([] { return DailyTaskUI::getBuiltInstance(); }));
	tick(0.3);
	// 0.3 seconds after the board has appeared a tap is still ignored. Half a second later the
	// same tap must count, so the protection has to end between 0.3 and 0.8 seconds.
	tap(buttonPosition);
	EXPECT_FALSE(boardController().isRollingDice());

	tick(0.5);
	tap(buttonPosition);
	EXPECT_TRUE(boardController().isRollingDice());
}

TEST_F(DailyTaskTest, LevelUpIsShownAfterTheDiceRollEnds)
{
	int levelUps = 0;
	const auto subscription = the<Event>().Register(ON_ROLE_LEVEL_UP, [&] { levelUps++; });
	throwOntoCell(4);
	tick(0.1);
	constexpr int LEVEL = 36;
	// The new level arrives while the dice roll. The event must wait for the end of the throw and
	// then come exactly once, neither lost nor repeated.
	player().push(HeroAttributesChanged{{{LEVEL, 31}}});
	tick(0.2);
	EXPECT_EQ(levelUps, 0);

	ASSERT_TRUE(waitForThrowEnd());
	EXPECT_EQ(levelUps, 1);
}

TEST_F(DailyTaskTest, UnlockedFeatureIsAnnouncedAfterTheBoardCloses)
{
	closeTownDialogs();
	// Cell 18 opens the mirror on top of the board, so two dialogs are open when the unlocked
	// feature could be announced.
	throwOntoCell(18);
	tick(0.1);
	player().push(FunctionsOpened{2, {FunctionIDS::Tower}});
	EXPECT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	EXPECT_TRUE(DailyTaskUI::getBuiltInstance());
	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() > 0; }));
}

TEST_F(DailyTaskTest, MissingDiceCanBeBought)
{
	// Both kinds of dice are used up, so each of the two buttons first has to offer a purchase.
	player().dailyData<BoardDay>().dice = 0;
	board().luckyDice = 0;
	board().nextThrows = {3};
	openUI();
	tap("btnThrow");
	EXPECT_EQ(alertText(), "花费10元宝购买一枚骰子，是否购买？");

	tapAlertButton("btnCancel");
	// If the flag survived the refusal, a later purchase would throw the die without being asked.
	EXPECT_FALSE(boardController().isAutoShadeDiceAfterBuy);

	tap("btnThrow");
	tapAlertButton("btnOk");
	// No second tap on the throw button is needed: the purchase itself leads to the throw.
	ASSERT_TRUE(wait([this] { return server().countReceived<ThrowBoardDice>(); }));
	ASSERT_TRUE(waitForThrowEnd());
	hideAlert();
	tap("btnLuckyDice");
	tapAlertButton("btnOk");
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("nodeLuckyDiceSelection")) << "the player can select a number for the bought die";

	const int cellBefore = board().cell;
	tap(*findVisibleNode("nodeLuckyDiceSelection")->findChild(5));
	ASSERT_TRUE(waitForThrowEnd());
	EXPECT_EQ(server().lastReceived<ThrowLuckyDie>()->value, 5);
	// The piece may pass the end of the round: from 26 a five leads to 31 - 28 = 3.
	EXPECT_TRUE(board().cell == cellBefore + 5 || board().cell == cellBefore + 5 - LAST_CELL);

	// Moves the clock to one second after midnight, with the board still open. The label has to
	// change without reopening it.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 1);
	tick(0.2);
	EXPECT_EQ(readLabel("ttfDiceNum"), "10") << "the player gets new dice at midnight";
}

TEST_F(DailyTaskTest, NextBoughtDieIsThrownIfAThrowFailedForLackOfGold)
{
	player().dailyData<BoardDay>().dice = 0;
	openUI();
	const int goldBefore = player().role.ga.gold;
	player().role.ga.gold = 0;
	tick(0.5);
	// The purchase fails without gold, but the wish to throw remains.
	tap("btnThrow");
	tapAlertButton("btnOk");
	tick(0.5);
	hideAlert(); // the offer to buy gold

	player().role.ga.gold = goldBefore;
	tick(0.5);
	// This button only buys a die. The throw that follows comes from the earlier tap, whose
	// purchase was refused.
	tap("btnBuyDice");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([this] { return server().countReceived<ThrowBoardDice>(); }));
}

TEST_F(DailyTaskTest, DieBoughtForAThrowIsThrownEvenIfThePlayerTapsTheBuyButtonMeanwhile)
{
	player().dailyData<BoardDay>().dice = 0;
	openUI();
	// Without the question both taps act at once, and the latency lets the second come before the
	// reply to the first. The plain purchase must not cancel the throw that waits for the first
	// die.
	boardController().isBuyDiceNotPrompt = true;
	setLatency(0.5);
	tap("btnThrow");
	tap("btnBuyDice");
	EXPECT_TRUE(wait([this] { return server().countReceived<ThrowBoardDice>(); }));
}

TEST_F(DailyTaskTest, RefusedOrInvalidDiceRollEndsAtOnce)
{
	openUI();
	int throwCount = 0;
	// The replies differ by count: the first is a refusal, the second names cell 99 although the
	// board ends at 28, and the third is valid but has no data for its cell. The lambda refers to
	// throwCount, which therefore has to outlive the throws.
	server().answer<ThrowBoardDice>([&](Player &, const ThrowBoardDice &) {
		throwCount++;
		if(throwCount == 1)
			return BoardDiceThrown{.ret = 5};
		constexpr uint8_t INVALID_CELL = 99, CELL_WITH_GIFT = 4;
		return BoardDiceThrown{.value = 3, .pos = throwCount == 2 ? INVALID_CELL : CELL_WITH_GIFT};
	});
	for(int i = 0; i < 2; i++) {
		tap("btnThrow");
		tick(0.5);
		EXPECT_FALSE(boardController().isRollingDice()) << i;
	}
	// Two throws went wrong, but only one of them is recorded as an error.
	EXPECT_EQ(errors.size(), 1u);

	errors.clear();
	tap("btnThrow"); // leads to a cell whose gift is missing in the reply
	ASSERT_TRUE(waitForThrowEnd());
}

TEST_F(DailyTaskTest, LateReplyShowsTheDiceThatWereThrown)
{
	server().ignoreMessage<ThrowBoardDice>();
	openUI();
	tap("btnThrow");
	// Waits until the throw has timed out, as the number of dice can't be changed during a throw.
	// The tap then switches from two dice to one.
	tick(11);
	tap("sprSecDice");
	ASSERT_EQ(boardController().numOfDicePerTime, 1);

	// The faces must follow the reply and not the current setting: chooseDiceFaces() finds no
	// faces for a nine with a single die.
	player().push(BoardDiceThrown{.value = 9, .pos = 9}); // possible only with two dice
	tick(0.1);
	EXPECT_TRUE(boardController().isRollingDice());
	EXPECT_TRUE(errors.empty());
}

TEST_F(DailyTaskTest, BoxOpensOnlyOnceARound)
{
	throwOntoCell(8);
	ASSERT_TRUE(waitForThrowEnd());
	EXPECT_EQ(boardController().getRichCellInfo(8)->value, BoxState::RECEIVED);
	// The piece is put back to cell 7 without passing the last cell, so it is still the same round
	// and the box stays open. The throw has to end without the box event.
	throwOntoCell(8); // the box is already open
	ASSERT_TRUE(waitForThrowEnd());
}

TEST_F(DailyTaskTest, EachFortuneTellingResultHasItsEffect)
{
	using namespace Divination;
	const struct {
		Divination::Value result;
		// Of the ten daily dice one is thrown and one is taken away, which leaves 8.
		const char *label, *expectedText;
	} cases[] = {{DICE_NUM_MINUS_ONE, "ttfDiceNum", "8"},
				 {LUCKY_DICE_PLUS_ONE, "ttfLuckyDiceNum", "2"},
				 {GET_RICH_POINTS, "labelRichPoint", "10"},
				 {MOVE_TO_BEGINNING, "ttfRound", "1"}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.expectedText);
		// Gives the player fresh daily dice, so that the expected numbers don't depend on the
		// cases before.
		player().dailyData<BoardDay>() = {};
		board().nextDivination = testCase.result;
		throwOntoCell(21);
		ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
		// The throw is not over while the result is shown; it ends with the confirmation.
		EXPECT_TRUE(boardController().isRollingDice());

		tapAlertButton("btnConfirm");
		ASSERT_TRUE(waitForThrowEnd());
		EXPECT_EQ(readLabel(testCase.label), testCase.expectedText);
	}

	board().nextDivination = GET_COIN;
	throwOntoCell(21);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	// The replaced alert can no longer be confirmed. The throw must end all the same, or the dice
	// would stay locked.
	showAlert(AlertOK{}); // another alert takes the place of this one
	EXPECT_TRUE(waitForThrowEnd());

	hideAlert();
	board().nextDivination = DICE_VALUE_DOUBLE;
	throwOntoCell(21);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	// This result is the exception: the throw is already over while the alert is open, because the
	// effect applies to the next throw.
	EXPECT_FALSE(boardController().isRollingDice());

	tapAlertButton("btnConfirm");
	tap("btnThrow");
	EXPECT_FALSE(boardController().isRollingDice()) << "a quick second tap doesn't throw the dice";

	tick(0.5);
	board().nextThrows = {2};
	tap("btnThrow");
	ASSERT_TRUE(waitForThrowEnd());
	// 21 + 2 * 2 = 25; without the doubling the piece would stop on 23.
	EXPECT_EQ(board().cell, 25) << "the throw of two counts double";
}

TEST_F(DailyTaskTest, CityAsksForATollOrADonation)
{
	const int coins = player().role.ga.coin;
	throwOntoCell(3); // a city that belongs to no guild
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	// Unlike a divination, the question of the city must come back after the other alert, since
	// the player still has to decide. That is why btnContinue can be tapped below.
	showAlert(AlertOK{}); // another alert takes the place of this one
	tick(0.1);
	tapAlertButton("btnOk");
	tick(0.1);
	tapAndWait("btnContinue");
	EXPECT_EQ(server().countReceived<SkipBoardCell>(), 1);

	throwOntoCell(5);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tapAndWait("btnPayToll");
	EXPECT_LT(player().role.ga.coin, coins);
	// A lock that outlasts the payment would block all further taps.
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	// The guild with index 4 owns the city of cell 5, so the same cell now offers a donation
	// instead of the toll.
	joinGuild(guilds(server())[4], player(), 0);
	throwOntoCell(5);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tapAndWait("btnDonate");
	EXPECT_EQ(server().countReceived<ClaimBoardDonationPoints>(), 1);
}

TEST_F(DailyTaskTest, LongNamesDoNotOverlapTheCityRules)
{
	const std::string longest = "WanderingSwordsman";
	openUI();
	// The alert is opened directly with made-up data, as no guild on the test server needs to have
	// such long names. Both labels must end before the rules begin.
	DailyTaskUI::showCityAlert({.city_id = 3, .guild_id = ObjId(1), .guarder_name = longest, .guild_name = longest});
	tick();
	for(const char *name : {"labelTaiShou", "labelGuild"})
		EXPECT_LT(findVisibleNode(name)->boundsInParent().right(), findVisibleNode("labelRule")->boundsInParent().x)
			<< name;
}

TEST_F(DailyTaskTest, LosingToTheCityGovernorCostsCoins)
{
	// The victory comes first and must cost nothing; the defeat follows on the same cell.
	for(const bool wins : {true, false}) {
		SCOPED_TRACE(wins);
		throwOntoCell(5);
		ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
		// Read after the question has opened, so that only the duel can change the amount.
		const int coins = player().role.ga.coin;
		tapAndWait("btnChallengeCity");
		ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
		if(wins)
			winFight();
		else
			hero().forceDeath();
		ASSERT_TRUE(wait([] { return MirrorResultUI::getBuiltInstance(); }, 20));
		tick(0.5);
		EXPECT_FALSE(findVisibleNode("nodeRewards"));

		tap("btnExit");
		ASSERT_TRUE(wait([] { return DailyTaskUI::getBuiltInstance(); }, 20));
		// True for both cases: fewer coins after a defeat, no fewer after a victory.
		EXPECT_EQ(player().role.ga.coin < coins, !wins);
	}
}

TEST_F(DailyTaskTest, PlayerMustFinishTheCityEventBeforeRollingAgain)
{
	setLatency(0.4);
	// Taps the throw button whenever it is visible and no alert covers it, as an impatient player
	// would. The condition is checked before each tap, and the whole attempt ends after 20
	// seconds.
	const auto keepsThrowingUntil = [this](const std::function<bool()> &condition) {
		return wait(
			[&] {
				if(condition())
					return true;
				if(!isAlertActive() && findVisibleNode("btnThrow"))
					tap("btnThrow");
				return false;
			},
			20);
	};

	throwOntoCell(5);
	ASSERT_TRUE(keepsThrowingUntil([] { return isAlertActive(); }));

	tick(0.5);
	tap("btnChallengeCity");
	ASSERT_TRUE(keepsThrowingUntil([this] { return isFighting(); }));
	// The single throw is the one from throwOntoCell(); each further tap has to be ignored, even
	// while the replies are delayed.
	EXPECT_EQ(server().countReceived<ThrowBoardDice>(), 1);
}

TEST_F(DailyTaskTest, MirrorImageFightsAtTheChosenStrength)
{
	updateAndSendAttributes(player());
	throwOntoCell(18);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	// Five steps down and one up end at 80 percent. This number must reach the start request, the
	// report and the label after the fight unchanged.
	for(int i = 0; i < 5; i++)
		tapAndWait("btnSub");
	tapAndWait("btnAdd");
	tapAndWait("btnChallenge");
	EXPECT_EQ(server().lastReceived<StartMirrorDuel>()->percent, 80);

	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	EXPECT_EQ(duel()->opponent()->attr.hp, duel()->rival.battle_attr->hp);

	// The fight lasts about three seconds, which the report must give within one second.
	tick(3);
	winFight();
	// The result is fixed when the first side dies. If the hero's death still counted, the report
	// would contain a defeat or be sent twice.
	hero().forceDeath(); // too late to change the result
	ASSERT_TRUE(wait([] { return MirrorResultUI::getBuiltInstance(); }, 20));
	EXPECT_EQ(server().countReceived<ReportMirrorDuel>(), 1);
	EXPECT_EQ(server().lastReceived<ReportMirrorDuel>()->result, 1);
	EXPECT_EQ(server().lastReceived<ReportMirrorDuel>()->percent, 80);
	EXPECT_NEAR(server().lastReceived<ReportMirrorDuel>()->duration, 3, 1);
	EXPECT_EQ(server().lastReceived<ReportMirrorDuel>()->duration, duel()->getDisplayedSeconds())
		<< "the timer stops when the fight ends";

	tick(0.5);
	tap("btnExit");
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	// One challenge is allowed per visit, so the button stays disabled after the return.
	EXPECT_FALSE(isDialogButtonEnabled("btnChallenge"));
	EXPECT_EQ(readLabel("ttfLastPercent"), "80%");

	tapAndWait("btnClose");
	EXPECT_FALSE(ChallengeMirrorUI::getBuiltInstance()) << "the mirror closes without a question after its fight";
}

TEST_F(DailyTaskTest, DefeatByTheMirrorImageStillBringsPoints)
{
	throwOntoCell(18);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	// Calls the controller directly, because the dialog might already refuse the second tap by
	// itself. Only one request may leave the client.
	for(int tap = 0; tap < 2; tap++) // the second tap comes before the reply
		boardController().go_vs_mirror(100);
	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	EXPECT_EQ(server().countReceived<StartMirrorDuel>(), 1);

	hero().forceDeath();
	ASSERT_TRUE(wait([] { return MirrorResultUI::getBuiltInstance(); }, 20));
	// The report uses 1 for a victory and 2 for a defeat.
	EXPECT_EQ(server().lastReceived<ReportMirrorDuel>()->result, 2);

	tick(0.5);
	tap("btnExit");
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfLastResult"), "落败");
	EXPECT_EQ(boardController().getRichInfo().rich_point, 15) << "a defeat brings half of the player's level in points";
}

TEST_F(DailyTaskTest, LeavingTheMirrorImageFightReportsNoResult)
{
	throwOntoCell(18);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	tapAndWait("btnChallenge");
	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	duel()->askWhetherToLeave();
	EXPECT_EQ(alertText(), "此时离开，未到手的奖励将作废，是否退出？");

	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	// Leaving uses up the challenge although no result has been reported.
	EXPECT_FALSE(isDialogButtonEnabled("btnChallenge"));
	EXPECT_EQ(server().countReceived<ReportMirrorDuel>(), 0);
}

TEST_F(DailyTaskTest, ClosingTheMirrorImageChallengeNeedsConfirmation)
{
	throwOntoCell(18);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	// The question is answered both ways: after a refusal the dialog stays open and must be able
	// to ask again.
	tapAndWait("btnClose");
	tapAlertButton("btnCancel");
	EXPECT_TRUE(ChallengeMirrorUI::getBuiltInstance());

	tapAndWait("btnClose");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(ChallengeMirrorUI::getBuiltInstance());
}

TEST_F(DailyTaskTest, ToadFightEndsOnTimeoutDefeatOrExit)
{
	constexpr ObjId TOAD{10001};
	// Each case ends the fight in its own way but has to lead to one report and the same result
	// screen. Only the first case waits for the fight's time to run out and needs the 40 seconds.
	const struct {
		const char *description;
		std::function<void(Obj &toad)> endFight;
		double maxSeconds; // until the result opens
		bool isToadDefeated;
	} cases[] = {
		{"time is up", [](Obj &) {}, 40, false},
		{"toad defeated",
		 [this](Obj &toad) {
			 // The blow equals the life the toad has left, so it dies whatever it lost before.
			 toad.beAtk({hero(), HitType::eNormal, toad.attr.hp});
		 },
		 15, true},
		{"hero defeated", [this](Obj &) { hero().forceDeath(); }, 15, false},
		{"exit",
		 [](Obj &) {
			 the<SceneFeatures>().getCurrentFeature().askWhetherToLeave();
			 tapAlertButton("btnOk");
		 },
		 15, false},
	};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.description);
		throwOntoCell(11);
		// The toad may exist before the scene has been entered completely, so both are awaited
		// before the fight is touched.
		ASSERT_TRUE(wait([&] { return the<Scene>().findObj(TOAD) && the<SceneEntry>().isEnterSceneCompleted(); }, 30));
		// The server counts over all cases, so each case compares with its own starting value.
		const int reportsBefore = server().countReceived<ReportBasinFight>();
		tick(1);
		EXPECT_FALSE(the<Huds>().get<FightingUI>()->blockWithTag(2000).visible()) << "the HUD has no panel for enemies";

		Obj &toad = *the<Scene>().findObj(TOAD);
		const int maxLife = toad.attr.hpLim;
		// The result of a governor fight. It is ignored here, as the piece is not in a city.
		the<GameSocket>().send(ReportGovernorDuel{.cipher_key = board().fightKey});
		// Takes the life directly, without an attack. The reported damage is therefore the missing
		// life: 5000 here, or the full life if the toad is killed afterwards.
		toad.attr.hp -= 5000;
		testCase.endFight(toad);
		ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, testCase.maxSeconds));
		EXPECT_EQ(server().countReceived<ReportBasinFight>(), reportsBefore + 1);
		EXPECT_EQ(server().lastReceived<ReportBasinFight>()->hurt, testCase.isToadDefeated ? maxLife : 5000);
		EXPECT_GT(server().lastReceived<ReportBasinFight>()->cipher_key, 0);

		player().push(BasinFightResult{}); // the empty reply to a second report must not replace the rewards
		tick(0.5);
		EXPECT_GT(boardController().getChallengeBasinInfo().rewardItems.at(0).num, 0);

		tap("btnClose");
		ASSERT_TRUE(wait([] { return DailyTaskUI::getBuiltInstance(); }, 20));
	}
}

TEST_F(DailyTaskTest, OnlyOneBetIsAccepted)
{
	throwOntoCell(6);
	ASSERT_TRUE(wait([] { return GambleUI::getBuiltInstance(); }, 20));
	tick(0.5);
	const int coins = player().role.ga.coin;
	tapAndWait("btnBig");
	tapAndWait("btnSmall"); // ignored, as the bet is placed
	EXPECT_EQ(server().countReceived<PlaceBoardBet>(), 1);

	ASSERT_TRUE(wait([this] { return findVisibleNode("btnEnd"); }));
	tick(3);
	// The label counts in units of 5000 coins: a win of 10000 is shown as 2.
	EXPECT_EQ(readLabel("ttfCurWinCoin"), std::to_string((player().role.ga.coin - coins) / 5000));

	tapAndWait("btnEnd");
	tick(0.5);
	EXPECT_FALSE(GambleUI::getBuiltInstance());

	// From now on each bet is refused. The dialog must still offer its end button, or the player
	// could never leave it.
	server().answer<PlaceBoardBet>([](Player &, const PlaceBoardBet &) { return BoardBetPlaced{.ret = 1}; });
	throwOntoCell(17);
	ASSERT_TRUE(wait([] { return GambleUI::getBuiltInstance(); }, 20));
	tick(0.5);
	tapAndWait("btnBig");
	EXPECT_TRUE(findVisibleNode("btnEnd")) << "the player can leave after a refused bet";
}

TEST_F(DailyTaskTest, UnfinishedCellEventsContinueWhenTheBoardIsReopened)
{
	throwOntoCell(6);
	// After one second the throw has been made, but its event is unfinished. Reopening the board
	// has to continue it from the server's state.
	tick(1);
	DailyTaskUI::closeDlg();
	tick(0.5);
	openUI();
	ASSERT_TRUE(wait([] { return GambleUI::getBuiltInstance(); }));
	tick(0.5);
	tapAndWait("btnBig");
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnEnd"); }));
	tapAndWait("btnEnd");
	tick(0.5);
	// The same for a divination, whose effect moves the piece only after the confirmation on the
	// reopened board.
	board().nextDivination = Divination::MOVE_TO_BEGINNING;
	throwOntoCell(21);
	tick(1);
	DailyTaskUI::closeDlg();
	tick(0.5);
	openUI();
	ASSERT_TRUE(wait([] { return isAlertActive(); }));
	tapAlertButton("btnConfirm");
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("btnThrow")) << "the dice can't be thrown while the piece moves";
	EXPECT_TRUE(waitForThrowEnd());
}

TEST_F(DailyTaskTest, OnlyTheLargestCityHasOneMarkerForSeveralCells)
{
	constexpr int FIRST_TAG = 100; // of the markers; the cell is added
	// Cells 1 and 2 belong to city 1, cells 3 and 4 to city 2. City 1 gets a single marker on its
	// first cell, city 2 one for each cell.
	files.write("ini/base_rich_cell.ini", "[1]\ntype=3\nother_data=1\n[2]\ntype=3\nother_data=1\n"
										  "[3]\ntype=3\nother_data=2\n[4]\ntype=3\nother_data=2\n");
	// The test's own folder comes first, so its table hides the real one while everything else is
	// still found in the resources. The paths must be set before load(), and the table loaded
	// before the board opens.
	the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
	the<DailyTaskCfg>().load();
	openUI();

	const Node &map = *findVisibleNode("nodeMap")->children()[0];
	std::vector<int> cellsWithMarker;
	for(int cell = 1; cell <= 4; cell++)
		if(map.findChild(FIRST_TAG + cell))
			cellsWithMarker.push_back(cell);
	EXPECT_EQ(cellsWithMarker, (std::vector{1, 3, 4}));
}

TEST_F(DailyTaskTest, DraggingMovesTheMapAndPinchingScalesIt)
{
	openUI();
	Node &map = *findVisibleNode("nodeMap")->children()[0];
	auto &input = the<Input>();
	// Moves in two halves, so that the map gets more than one movement between the beginning and
	// the end of the touch.
	const auto drag = [&](Vec2 from, Vec2 to) {
		input.touchBegan(1, from);
		input.touchMoved(1, from + (to - from) * 0.5f);
		input.touchMoved(1, to);
		input.touchEnded(1, to);
		tick(0.1);
	};

	const float scaleBefore = map.scaleX();
	input.touchBegan(1, {500, 330});
	input.touchBegan(2, {600, 330});
	// The distance between the fingers grows from 100 to 420. The difference of 320, divided by
	// the height of the screen, is added to the scale.
	input.touchMoved(2, {920, 330});
	input.touchEnded(2, {920, 330});
	input.touchEnded(1, {500, 330});
	tick(0.1);
	EXPECT_NEAR(map.scaleX(), scaleBefore + 320 / the<Theatre>().visibleSize().height, 0.01f);

	drag({500, 330}, {500, 290});
	EXPECT_LT(map.position().y, -20) << "dragging moves the map";

	const Vec2 positionBefore = map.position();
	// About 14 units in all, which is too short for a drag, so the map must not move at all.
	drag({500, 330}, {510, 320});
	EXPECT_EQ(map.position(), positionBefore) << "a small movement is a tap";

	the<TipsManager>().hideTips();
	drag({500, 330}, {300, 330});
	EXPECT_LT(map.position().x, positionBefore.x - 90);

	drag({100, 330}, {5000, 330});
	// The finger goes far beyond the screen, but the map stops where its left edge meets the edge
	// of the screen.
	EXPECT_EQ(map.position().x, 0);
}

// Throws the dice again and again and completes whatever each cell starts.
TEST_F(DailyTaskTest, EveryTypeOfCellCanBeCompleted)
{
	std::set<int> cellTypes;
	// The 23 throws add up to 84, which is three rounds of 28 cells, so the piece ends in round 4
	// with 3 completed rounds. No number is above six, as they are thrown with a single die.
	board().nextThrows = {1, 1, 1, 2, 1, 4, 3, 4, 2, 4, 4, 5, 5, 5, 6, 6, 5, 5, 5, 5, 5, 4, 1};
	player().dailyData<BoardDay>().dice = 40;
	boardController().numOfDicePerTime = 1;
	openUI();
	while(!board().nextThrows.empty()) {
		SCOPED_TRACE(board().cell);
		// Coins neither move the piece nor change the next throw, so a divination can't upset the
		// planned way. The value is set again before each throw.
		board().nextDivination = Divination::GET_COIN;
		tap("btnThrow");
		ASSERT_TRUE(boardController().isRollingDice());
		ASSERT_TRUE(playUntilNextThrow());
		// Read only after playUntilNextThrow(), when the server's piece is on its new cell and the
		// event is finished.
		cellTypes.insert(the<DailyTaskCfg>().getRichCellCfg().at(board().cell).type);
	}

	EXPECT_EQ(board().round, 4);
	EXPECT_EQ(readLabel("ttfRound"), "3");
	EXPECT_EQ(cellTypes.size(), 8u);
}

TEST_F(DailyTaskTest, DisconnectEndsAFightCleanly)
{
	throwOntoCell(18);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(0.5);
	tapAndWait("btnChallenge");
	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
	// The server puts the player back into the town, as after a new login.
	enterScene(player(), TOWN);
	tick(0.1);
	waitForTownAndCloseScreen();
	// The mirror may open again in town, as its event is unfinished. It is closed so that only
	// remains of the fight can fail the check.
	ChallengeMirrorUI::closeDlg();
	tick(0.5);
	expectFightCleanedUp();
}

// After a login the server first puts the player into the town, then back into the fight.
TEST_F(DailyTaskTest, PlayerReturnsToTheBoardAfterAResumedFight)
{
	constexpr ObjId TOAD{10001};
	const auto enterSceneAndWait = [this](ObjId scene) {
		enterScene(player(), scene);
		// The id of the scene changes before the entry is complete, so both are required. A failed
		// ASSERT ends only this lambda, not the test.
		ASSERT_TRUE(wait(
			[=] { return the<Game>().getSceneID() == scene.value() && the<SceneEntry>().isEnterSceneCompleted(); }));
	};

	// The basin fight starts without a button. The name "none" matches no node, so for cell 11 the
	// wait below ends only with the fight itself.
	for(const auto &[cell, button] : {std::pair(18, "btnChallenge"), {5, "btnChallengeCity"}, {11, "none"}}) {
		SCOPED_TRACE(cell);
		throwOntoCell(cell);
		// The basin has no duel, so its fight is recognised by the toad in a scene outside the
		// town.
		const auto isInFight = [this] { return isFighting() || (!the<Game>().isTown() && the<Scene>().findObj(TOAD)); };
		ASSERT_TRUE(wait([&] { return findVisibleNode(button) || isInFight(); }, 30));
		tick(0.5);
		if(findVisibleNode(button))
			tap(button);
		ASSERT_TRUE(wait(isInFight, 30));
		// Remembered before the connection is lost, since entering the town changes the player's
		// scene.
		const ObjId scene = player().scene;
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		enterSceneAndWait(TOWN);
		enterSceneAndWait(scene);
		ASSERT_TRUE(wait(isInFight, 30));
		tick(0.5);
		// A duel is won, while the basin fight, which has no duel, ends with the hero's death.
		// Both lead to a result screen.
		if(duel())
			winFight();
		else
			hero().forceDeath();
		ASSERT_TRUE(
			wait([] { return MirrorResultUI::getBuiltInstance() || ChallengeResultUI::getBuiltInstance(); }, 20));
		tick(0.5);
		tap(duel() ? "btnExit" : "btnClose");
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown() && DailyTaskUI::getBuiltInstance(); }, 20));
		// Enters the scene of the finished fight once more. The fight was completed, so the scene
		// alone must not start another bout.
		enterSceneAndWait(scene);
		EXPECT_FALSE(the<SceneFeatures>().getCurrentBout<Bout>()) << "the scene starts no second fight";
		// The next case throws the dice on the board, which needs the town.
		enterSceneAndWait(TOWN);
	}
}
