/*
 * Plays dungeon levels in the real client against the test server and checks how they end: by
 * victory, defeat or leaving, and with which rewards. The tests of BarrierTest run on a game
 * folder with added levels and a strengthened hero, while the others use GameTest directly. Most
 * enter the game, enter a level, then open a screen or send a message, and let time pass with
 * `tick` or `wait` before they check. They look both at the client's objects and at the messages
 * the server has counted, so time must pass between an action and a check on the other side.
 */
#include "GameTest.h"
#include "SavedData.h"
#include "battle/show/Graph.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "core/Enums.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/dungeon/BarrierReturn.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/recharge/PurchaseUI.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"

// Fights whole barriers with automatic fighting. The campaign lacks two of the ways to win, escorting and eliminating,
// so the test adds a barrier for each.
class BarrierTest : public GameTest {
protected:
	// ESCORT and ELIMINATE each serve as the id of a barrier, a dungeon and a scene, and as the
	// name of the map file. CART is the npc that the escort map contains.
	static constexpr int ESCORT = 41980001, ELIMINATE = 41980002, CART = 42000764;

	// The tables and maps are written before the search paths are set and the game is entered, so
	// the added levels exist before anything can look them up.
	BarrierTest()
	{
		addRow("base_barrier", ESCORT, "pass_condition=4\n");
		addRow("base_barrier", ELIMINATE, "pass_condition=6\n");
		writeScene(ESCORT, mapObject("npc", CART, 300, "npcType", 1) + mapObject("portal", 46000031, 1300));
		writeScene(ELIMINATE, "");
		// The test's own folder comes before the shipped resources, so the extended tables replace
		// the shipped ones and everything else is still found in `res`.
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		enterGame();
		setAttributesFrom(
			*server().findPlayerByName("灯影"), "test",
			{{BattleAttribute::hp, 50000}, {BattleAttribute::total_attack, 3000}, {BattleAttribute::hit, 5000}});
		tick(0.1);
	}

	// Appends a section to a full copy of the table. The first call for a table copies the shipped
	// file, and later calls extend that copy: the row for ELIMINATE is added to the file that
	// already holds ESCORT. Reading the shipped file each time would drop the earlier rows.
	void addRow(const std::string &table, int id, const std::string &row)
	{
		const std::string path = "ini/" + table + ".ini";
		const bool wasChangedBefore = pathExists(files.path(path));
		const auto oldTable = readFile(wasChangedBefore ? files.path(path) : SOURCE_ROOT "/res/" + path);
		// The newline in front keeps the section header on its own line even if the old table
		// doesn't end with one.
		files.write(path, *oldTable + "\n[" + std::to_string(id) + "]\n" + row);
	}

	// An object of a map, with one property unless the key is empty.
	static std::string mapObject(const std::string &group, int id, int x, const std::string &key = {}, int value = 0)
	{
		std::string property;
		if(!key.empty())
			property =
				"<properties><property name=\"" + key + "\" value=\"" + std::to_string(value) + "\"/></properties>";
		// The fixed y of 540 lies within the area that `writeScene` spans from 490 to 620.
		return "<objectgroup name=\"" + group + "\"><object name=\"" + std::to_string(id) + "\" x=\"" +
			   std::to_string(x) + "\" y=\"540\">" + property + "</object></objectgroup>";
	}

	// Creates everything a level needs besides its row in `base_barrier`: the scene, the dungeon
	// that links the barrier to this scene, and the map.
	void writeScene(int id, const std::string &extraObjects)
	{
		addRow("base_scene", id, "name=试炼\nsceneType=2\nbornX=160\nbornY=120\n");
		addRow("base_dungeon", id,
			   "barrier_id=" + std::to_string(id) + "\nbarrier_order=1\nscene_res_id=" + std::to_string(id) + "\n");
		// The map is 60 * 32 = 1920 wide, just like its area. From left to right come the hero at
		// 160, the cart at 300, the monster at 900 and the portal at 1300, so the monster stands
		// between the cart and the portal.
		files.write(
			"map/" + std::to_string(id) + ".tmx",
			"<map width=\"60\" height=\"20\" tilewidth=\"32\" tileheight=\"32\"><objectgroup name=\"area\"><object "
			"name=\"area1\" x=\"0\" y=\"490\" width=\"1920\" height=\"130\"/></objectgroup>" +
				mapObject("monster", 42000001, 900) + extraObjects + "</map>");
	}

	static MainRole &hero() { return *the<Game>().getMainRole(); }
	static bool isScreenOpen(const char *screen) { return the<Screens>().findScreen(screen) != nullptr; }

	// Fights automatically until a victory or defeat is shown. Returns whether the result is on this screen.
	bool fightEndsWith(const char *screen, double seconds = 240)
	{
		hero().brain->start();
		// Waiting for either screen ends a lost fight at once instead of after the whole time
		// limit. A timeout needs no check of its own, because then neither screen is open and the
		// method returns false.
		wait([] { return isScreenOpen("DungeonResultUI") || isScreenOpen("DungeonFailUI"); }, seconds);
		return isScreenOpen(screen);
	}

	// Adds up all coin entries, so the sum is the same whether the controller merges pickups or
	// lists them one by one.
	static int countCollectedCoins()
	{
		int coins = 0;
		for(auto &item : the<DungeonController>().getDungeonCollections())
			if(item.type == RewardType::eCoin)
				coins += item.num;
		return coins;
	}

	void returnToTown()
	{
		the<DungeonController>().leaveDungeon();
		// A failed assertion here only ends this method. The calling test goes on, with the
		// failure recorded.
		ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
		tick(1);
	}
};

TEST_F(BarrierTest, EachTypeOfLevelCanBeWon)
{
	// The last barrier of each kind of win comes from the shipped table or from the fixture, whose
	// values 4 and 6 have to match `eEscort` and `eEliminate`.
	const struct {
		int barrier, condition;
	} cases[] = {{41000208, BarrierPassCondition::eResist}, {41000202, BarrierPassCondition::eRescue},
				 {41000205, BarrierPassCondition::eStrike}, {ESCORT, BarrierPassCondition::eEscort},
				 {41000203, BarrierPassCondition::eKill},	{ELIMINATE, BarrierPassCondition::eEliminate}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.barrier);
		// Checks the table first, so that a changed row can't silently leave one way to win
		// untested.
		ASSERT_EQ(the<BarrierCfg>().get(testCase.barrier)->pass_condition, testCase.condition);
		enterBarrier(testCase.barrier);
		ASSERT_TRUE(fightEndsWith("DungeonResultUI"));
		// The next round enters its barrier from the town again, with the result screen of this
		// one gone.
		returnToTown();
	}
}

TEST_F(BarrierTest, ItemsCollectedWhileAReplyIsPendingAreKept)
{
	enterBarrier(41000202);
	// The delay keeps the reply to `prefinishInfo` on its way while the second pickup happens.
	// Without it, the reply could arrive too early to endanger the 12 coins.
	setLatency(0.2);
	auto &run = the<DungeonController>();
	run.collectItem({{RewardType::eCoin, 48}});
	run.prefinishInfo();
	run.collectItem({{RewardType::eCoin, 12}});
	tick(1);
	// 48 coins from before the request and 12 from after it make 60. If the reply replaced the
	// collection, the 12 would be missing.
	EXPECT_EQ(countCollectedCoins(), 60);
}

TEST_F(BarrierTest, RemainingItemsAreCollectedEvenIfADialogueFollows)
{
	enterBarrier(41000202);
	const auto coins = DropItem::create({{RewardType::eCoin, 120}});
	// The coins lie 300 away from the hero, so he doesn't already stand on them when the level
	// moves on.
	coins->setPosition(the<Scene>().hero()->position() + Vec2{300, 0});
	the<Scene>().objJoinScene(coins);
	the<BattleCourse>().nextDungeon();
	// The check has to happen while the story is playing, since the dialogue must not keep the
	// items from being collected.
	ASSERT_TRUE(wait([] { return the<StoryMgr>().isPlayingStory(); }));
	EXPECT_EQ(countCollectedCoins(), 120);
}

TEST_F(BarrierTest, LevelIsLostOnTimeoutOrWhenTheEscortedCartIsDestroyed)
{
	enterBarrier(41000205);
	// With the hero and the protected characters invulnerable, the time limit is the only cause of
	// defeat left.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	for(Obj *protectedObj : the<Scene>().findObjsByType(ObjType::eEscapeNPC))
		protectedObj->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	// One second more than the limit leaves time for the screen to open. The result of the wait is
	// ignored because the next line checks the screen.
	wait([] { return isScreenOpen("DungeonFailUI"); }, 1 + the<BarrierCfg>().get(41000205)->time_limit);
	EXPECT_TRUE(isScreenOpen("DungeonFailUI"));

	// The report needs a moment to reach the server.
	tick(0.1);
	// This must be an assertion, because the next line reads the last report and there has to be
	// one.
	ASSERT_EQ(server().countReceived<ReportBarrierLost>(), 1);
	EXPECT_EQ(server().lastReceived<ReportBarrierLost>()->barrier_id, 41000205);

	returnToTown();
	enterBarrier(ESCORT);
	const auto carts = the<Scene>().findObjsByType(ObjType::eEscapeNPC);
	// The exact count protects the access to `carts[0]` and shows that the map's npc was created
	// as the character to escort.
	ASSERT_EQ(carts.size(), 1u);

	carts[0]->forceDeath();
	EXPECT_TRUE(wait([] { return isScreenOpen("DungeonFailUI"); }));
}

TEST_F(BarrierTest, NoResultShowsWhileThePlayerIsLeaving)
{
	server().ignoreMessage<LeaveDungeon>(); // The server doesn't answer, so the return to the town takes long.
	enterBarrier(ESCORT);
	the<BattleOutcome>().returnToTown();
	// Each step would normally decide the level: dead monsters could win it, and a dead cart or
	// hero would lose it. After each one the test allows three seconds for a result that must not
	// appear.
	for(auto kind : {ObjType::eMonster, ObjType::eEscapeNPC, ObjType::eMainRole}) {
		for(Obj *obj : the<Scene>().findObjsByType(kind))
			obj->forceDeath();
		EXPECT_FALSE(wait([] { return isScreenOpen("DungeonResultUI") || isScreenOpen("DungeonFailUI"); }, 3)) << kind;
	}
}

TEST_F(GameTest, SecondLevelIsIgnoredWhileTheFirstIsLoading)
{
	enterGame();
	the<DungeonController>().enterDungeon(41000201, 1);
	// No time passes between the two calls, so the second one surely comes before the first level
	// has loaded.
	the<DungeonController>().enterDungeon(41000202, 1);
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	EXPECT_EQ(the<Game>().getSceneID(), 41000201);
	EXPECT_EQ(the<DungeonController>().getCurBarrier(), 41000201);
}

// The player had asked for the tower before, and that reply arrives first.
TEST_F(GameTest, LateReplyFromTheTowerDoesNotReplaceTheChosenLevel)
{
	enterGame();
	server().ignoreMessage<EnterScene>(); // The test sends the replies itself.
	the<DungeonController>().enterDungeon(41000201, 1);
	// A copy's number is put in front of the barrier's id: 3 * 1000000000 + 41000201 = 3041000201.
	// That exceeds a 32-bit int, hence `int64_t`.
	for(const int64_t scene : {5001001LL, 3041000201LL}) { // the tower, then the barrier's third copy
		enterScene(*server().findPlayerByName("灯影"), ObjId(scene));
		ASSERT_TRUE(
			wait([scene] { return the<Game>().getSceneID() == scene && the<SceneEntry>().isEnterSceneCompleted(); }));
	}
	// The client followed both replies, but the chosen barrier must survive the detour through the
	// tower's scene.
	EXPECT_EQ(the<DungeonController>().getCurBarrier(), 41000201);
}

TEST_F(GameTest, FirstVictoryOfANewCharacterIsReportedOnce)
{
	for(int level : {1, 2}) { // The hero reaches level 2 when he defeats the boss.
		SCOPED_TRACE(level);
		// The second round continues in the town to which the first one returned, so the game is
		// entered only once.
		if(level == 1)
			enterGame();
		Player &player = *server().findPlayerByName("灯影");
		// The first victory clears this flag, as the end of the loop checks, so each round has to
		// set it again.
		player.newcomer = true;
		the<SceneController>().enterScene(CREATE_ROLE_DUNGEON_ID);
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		// Raises the level in the client before the server knows of it, so in the second round the
		// report is sent by a hero who is already at level 2.
		the<RoleController>().raiseLevelBeforeServer(level);
		// The server counts reports across both rounds, so only the difference shows that this
		// victory was reported once.
		const int reportsBefore = server().countReceived<ReportBarrierWon>();
		DungeonResultUI::showDlg();
		tick(8);
		tap("btnContinue");
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_EQ(server().countReceived<ReportBarrierWon>(), reportsBefore + 1);
		EXPECT_FALSE(player.newcomer);
	}
}

TEST_F(GameTest, VictoryScreenIsNotEmptyWhenItOpens)
{
	enterGame();
	enterBarrier(41000201);
	DungeonResultUI::showDlg();
	// A single frame only: given more time, an animation that loads late would be ready as well
	// and the test would prove nothing.
	tick();
	const Node &center = DungeonResultUI::getBuiltInstance()->node("nodeCenter");
	// The cast yields null if the first child is something else, which the assertion catches
	// before the pointer is used.
	const auto *animation = dynamic_cast<Graph *>(center.children().front());
	ASSERT_TRUE(animation);
	EXPECT_TRUE(animation->isResLoaded());
}

TEST_F(GameTest, RewardCardsAppearEvenIfTheVictoryScreenIsReplaced)
{
	enterGame();
	enterBarrier(41000201);
	DungeonResultUI::showDlg();
	tick(1);
	MonthCardSuc::showDlg(MonthCardBought{.gold = 250}); // a late confirmation from the shop
	tick(1);
	// The replaced victory screen must still have reported the win, exactly once, and the cards
	// must be open beside the shop's window.
	EXPECT_EQ(server().countReceived<ReportBarrierWon>(), 1);
	EXPECT_TRUE(DungeonDrawUI::getBuiltInstance());
	EXPECT_TRUE(MonthCardSuc::getBuiltInstance());
}

TEST_F(GameTest, VictoryStarsAreReportedEvenIfTheScreenIsReplaced)
{
	enterGame();
	enterBarrier(41000201);
	DungeonResultUI::showDlg();
	// Here no time passes after the victory screen opens, so it is replaced before it has run a
	// single frame.
	MonthCardSuc::showDlg(MonthCardBought{.gold = 250});
	tick(1);
	ASSERT_EQ(server().countReceived<ReportBarrierWon>(), 1);
	EXPECT_EQ(server().lastReceived<ReportBarrierWon>()->evaluation, 3);
}

TEST_F(GameTest, CoinsPickedUpInALevelAreKept)
{
	constexpr int PICKED_UP = 1000000; // more than any reward
	enterGame();
	const int coinsBefore = server().findPlayerByName("灯影")->role.ga.coin;
	// Sends the report directly, without playing the level, so the amount is known exactly.
	the<GameSocket>().send(
		ReportBarrierWon{.barrier_id = 41000201, .evaluation = 3, .reward_items = {{RewardType::eCoin, PICKED_UP}}});
	tick(0.3);
	// The level's own reward may come on top, so the comparison is "at least". As PICKED_UP is
	// larger than any reward, a reward alone can't satisfy it.
	EXPECT_GE(the<RoleController>().get_coin(), coinsBefore + PICKED_UP);
}

TEST_F(GameTest, ChapterStarRewardCanBeClaimedOnce)
{
	constexpr int CHAPTER = 1, BARRIER = 41000201, STARS = 3;
	enterGame();
	// Returns how often the reward has been requested after a tap on its button.
	const auto tapRewardButton = [&](uint8_t evaluation, uint8_t isTaken) {
		// The chapter has one level and one reward for three stars, so `evaluation` alone decides
		// whether the reward is earned.
		DATA_CHAPTER_INFO chapter{.id = CHAPTER};
		chapter.reward_states.push_back({STARS, isTaken, {{RewardType::eGold, 10}}});
		chapter.barrier_infos.push_back({.barrier_id = BARRIER, .enable = 1, .evaluation = evaluation});
		CampaignChapters chapters;
		chapters.chapter_infos.push_back(chapter);
		server().findPlayerByName("灯影")->push(chapters);
		tick(0.2);
		DungeonRewardUI::showDlg(CHAPTER, STARS);
		tick(0.7);
		tap("btnTakeReward");
		tick(0.3);
		// Closing the screen makes the next call open it anew, with the chapter pushed then.
		DungeonRewardUI::closeDlg();
		tick(0.5);
		return server().countReceived<ClaimChapterStarReward>();
	};

	// Two of three stars aren't enough, and three stars don't help if the reward is already taken;
	// only the last case sends a request. The server's count never goes back, so the successful
	// case has to come last.
	EXPECT_EQ(tapRewardButton(2, 0), 0);
	EXPECT_EQ(tapRewardButton(3, 1), 0);
	EXPECT_EQ(tapRewardButton(3, 0), 1);
}

TEST_F(GameTest, StarRewardIsGivenForItsExactNumberOfStars)
{
	enterGame();
	// Four bosses with three stars each give 12 stars, and the final 0 means that no reward is
	// claimed yet.
	Archive fourBossesWithThreeStars("4 41010101 3 41010102 3 41010103 3 41010104 3 0 ");
	serializeKept("progress", *server().findPlayerByName("灯影"), fourBossesWithThreeStars);
	int rewards = 0;
	const auto subscription =
		the<GameSocket>().subscribeTo<ChapterStarRewardClaimed>([&](const ChapterStarRewardClaimed &reply) {
			if(reply.ret == 0)
				rewards++;
		});
	// The stars suffice for every number from 1 to 12, so a refusal can only mean that the chapter
	// has no reward for that exact number.
	for(uint8_t stars = 1; stars <= 12; stars++)
		the<GameSocket>().send(ClaimChapterStarReward{101, stars});
	tick(0.3);
	EXPECT_EQ(rewards, 3);
}

TEST_F(GameTest, StarRewardsStayClaimedAfterABossMovedToTheNextChapter)
{
	enterGame();
	Player &player = *server().findPlayerByName("灯影");
	Archive oldProgress("0 6 101 5 101 10 101 15 102 3 102 6 102 9 "); // six claimed rewards by chapter and stars
	serializeKept("progress", player, oldProgress);
	player.role.ga.lv++; // the server sends the chapters to players who reach another level
	tick(0.2);
	for(const int chapter : {101, 102}) {
		const auto *info = the<Campaign>().getChapterInfo(chapter);
		ASSERT_TRUE(info);
		// The boxes are taken from the current chapter rather than compared with the old star
		// counts, because a moved boss can change how many stars a box needs.
		for(auto &[stars, box] : info->boxes)
			EXPECT_TRUE(box.taken) << chapter << " " << stars;
	}
}

TEST_F(GameTest, EliteLevelDropsItsItemsInTurnDespiteAServerRestart)
{
	constexpr int ELITE_BARRIER = 41010101;
	enterGame();
	std::vector<RewardItem> drops;
	// Keeps the first extra item of each reply. `at` throws if a reply brings none, instead of
	// reading past the end.
	const auto subscription = the<GameSocket>().subscribeTo<BarrierRewards>(
		[&](const BarrierRewards &rewards) { drops.push_back(rewards.extra_reward_items.at(0)); });
	the<GameSocket>().send(RequestBarrierRewards{.barrier_id = ELITE_BARRIER});
	tick(0.3);

	// The old connection is closed before the new server takes over, so the second request can't
	// reach the old one.
	server().onlinePlayers()[0]->line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	// The request must wait until the new server knows the player again.
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	the<GameSocket>().send(RequestBarrierRewards{.barrier_id = ELITE_BARRIER});
	tick(0.3);
	ASSERT_EQ(drops.size(), 2u);
	// A server that forgot the turn would start over and drop the first item again.
	EXPECT_NE(drops[0].goods_id, drops[1].goods_id);
}

TEST_F(GameTest, NoLevelIsSelectedIfTheRequestedOneIsLocked)
{
	constexpr int SERIES = 1, CLOSED = 41000203;
	enterGame();
	DungeonSeriesUI::showDlg(SerieWish{SERIES, CLOSED});
	tick(1);
	// Rows count from 1, so 0 means that none is selected.
	EXPECT_EQ(findList("nodeBarrierList").get_selectedIndex(), 0);
	// An open level can still be chosen by hand after the refused wish.
	tapRow("nodeBarrierList", 1);
	EXPECT_EQ(findList("nodeBarrierList").get_selectedIndex(), 1);
}

TEST_F(GameTest, RewardCardCanBeBoughtOnceThePlayerHasEnoughCoins)
{
	enterGame();
	enterBarrier(41000201);
	the<DungeonController>().passBarrier();

	DungeonDrawUI::showDlg();
	ASSERT_TRUE(wait([this] { return findVisibleNode("freeCard1"); }));
	tap("freeCard1");
	ASSERT_TRUE(wait([this] { return findVisibleNode("goldCard1"); }));
	// A reference into the server's own player, so the assignments below change the balance that
	// the server checks.
	int &coins = server().findPlayerByName("灯影")->role.ga.coin;
	coins = 0;
	tap("goldCard1");
	tick(1);
	// With no coins the card has to stay closed; the second before this leaves time for a reply.
	EXPECT_TRUE(findVisibleNode("goldCard1"));

	coins = 1000;
	tap("goldCard1");
	EXPECT_TRUE(wait([this] { return !findVisibleNode("goldCard1"); }, 3));
}

TEST_F(GameTest, RepeatedTapOnTheVictoryScreenBuysNoRewardCard)
{
	enterGame();
	enterBarrier(41000201);
	the<DungeonController>().passBarrier();
	const Vec2 button{960, 80}; // the button of the result, and in most windows also that of the cards
	tap(button);
	DungeonDrawUI::showDlg();
	ASSERT_TRUE(wait([this] { return findVisibleNode("freeCard1"); }));
	// The second tap hits the same spot after the cards have opened. If it counted as a tap on
	// their button, the free card would be drawn.
	tap(button);
	tick(1);
	EXPECT_TRUE(findVisibleNode("freeCard1"));

	// A deliberate tap on the button does draw the free card, so the closed card disappears.
	tap("btnExit");
	EXPECT_TRUE(wait([this] { return !findVisibleNode("freeCard1"); }, 3));
}

TEST_F(GameTest, DoubleTapOnARewardCardOpensNoTip)
{
	enterGame();
	enterBarrier(41000201);
	the<DungeonController>().passBarrier();
	DungeonDrawUI::showDlg();
	ASSERT_TRUE(wait([this] { return findVisibleNode("freeCard1"); }));
	const Node *card = findVisibleNode("freeCard1");
	// The position is computed once, while the closed card is visible. Later taps then hit the
	// same spot even after `freeCard1` is hidden.
	const Vec2 cardPosition = card->localToWorld({card->size().width / 2, card->size().height / 2});
	for(int taps = 0; taps < 2; taps++) {
		tap(cardPosition);
		// The condition never holds, so this simply lets 0.27 seconds pass.
		wait([] { return false; }, 0.27); // The reply may not have arrived yet.
	}
	EXPECT_FALSE(the<TipsManager>().currentPanel());

	tick();
	tick(1); // until the card has turned
	tap(cardPosition);
	EXPECT_TRUE(the<TipsManager>().currentPanel());

	// Hiding the first tip makes sure that the next check sees the one opened by the tap near the
	// corner.
	the<TipsManager>().hideTips();
	tap(cardPosition + Vec2{50, 70});
	EXPECT_TRUE(the<TipsManager>().currentPanel()) << "the corners of the card belong to it, too";
}

TEST_F(GameTest, PlayerCanLeaveIfTheFreeRewardCardIsRefused)
{
	constexpr uint8_t BAG_FULL = 3;
	enterGame();
	enterBarrier(41000201);
	server().answer<DrawBarrierCard>([](Player &, const DrawBarrierCard &) { return BarrierCardDrawn{BAG_FULL}; });
	DungeonDrawUI::showDlg();
	ASSERT_TRUE(wait([this] { return findVisibleNode("freeCard1"); }));
	// The first tap requests the free card and is refused; the second one then has to leave. If
	// the button kept requesting the card, the player would be stuck.
	for(int taps = 0; taps < 2; taps++) {
		tap("btnExit");
		tick(0.5);
	}
	EXPECT_TRUE(wait([] { return the<Game>().isTown(); }, 3));
}

TEST_F(GameTest, ScreenReopensAfterTheChapterMapOrTheFight)
{
	int reopenCount = 0;
	const auto openMapFromAnotherScreen = [&] {
		// The callback is set before each opening, since the first return has already used it.
		the<BarrierReturn>().setReturnUI([&] { reopenCount++; });
		DungeonEntryUI::showDlg();
		tick(1);
	};
	enterGame();
	openMapFromAnotherScreen();
	DungeonEntryUI::closeDlg();
	tick(1);
	EXPECT_EQ(reopenCount, 1);

	openMapFromAnotherScreen();
	enterBarrier(41000201);
	// Starting a fight also closes the map, but the other screen must wait until the hero is back
	// in town.
	EXPECT_EQ(reopenCount, 1);
	the<DungeonController>().leaveDungeon();
	EXPECT_TRUE(wait([&] { return reopenCount == 2; }));
}

TEST_F(GameTest, ChapterMapMarksTheUnfinishedSeriesIfThatOfTheTargetIsLocked)
{
	constexpr int LOCKED_BARRIER = 41000207;
	enterGame();
	DungeonEntryUI::showDlg(ScreenArg{.number = LOCKED_BARRIER});
	// Searches the node and all its descendants. The type is spelled out because a lambda declared
	// with `auto` couldn't call itself.
	const std::function<bool(const Node &)> showsArrow = [&](const Node &node) {
		const auto *sprite = dynamic_cast<const Sprite *>(&node);
		const auto children = node.children();
		return (sprite && sprite->frame() == the<Frames>().find("jinrufuben_jianto.png")) ||
			   std::any_of(children.begin(), children.end(), [&](Node *child) { return showsArrow(*child); });
	};
	EXPECT_TRUE(wait([&] { return showsArrow(*findVisibleNode("chapterNode")); }));
}

TEST_F(GameTest, CancelledSwipeDoesNotTurnThePageOfTheChapterMap)
{
	constexpr int CHAPTER = 2;
	enterGame();
	const int barrier = the<BarrierSeriesCfg>().getSeriesInChapter(CHAPTER)[0]->barrier_list[0];
	const DATA_BARRIER_INFO passedBarrier{.barrier_id = barrier, .enable = 1, .evaluation = 1};
	// Goes straight to the client's handlers, so chapter 2 is known there without any progress on
	// the server.
	the<GameSocket>().dispatchMessage(
		CampaignChapters{.chapter_infos = {{.id = CHAPTER, .barrier_infos = {passedBarrier}}}});
	DungeonEntryUI::showDlg(ScreenArg{.number = barrier});
	tick(1);

	auto &touches = the<TouchDispatcher>();
	const float middle = the<Theatre>().visibleSize().width / 2; // A swipe must not begin on a button.
	const Vec2 swipeStart{middle, 300}, swipeEnd{middle + 200, 300};
	touches.beginTouch(0, swipeStart);
	touches.moveTouch(0, swipeEnd);
	touches.cancelAllTouches();
	tick(0.5);
	// The button is still enabled, so the map still shows chapter 2.
	EXPECT_TRUE(isDialogButtonEnabled("btnPrevChapter"));

	// The same swipe, ended normally, does turn to the first page. This shows that the first one
	// was long enough and failed only because it was cancelled.
	touches.beginTouch(0, swipeStart);
	touches.endTouch(0, swipeEnd);
	tick(0.5);
	EXPECT_FALSE(isDialogButtonEnabled("btnPrevChapter")) << "the first page has no previous one";
}
