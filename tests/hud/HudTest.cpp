/*
 * Checks which HUDs are present, visible and notified in each type of scene, and how their timers
 * behave when scenes change. Stub HUDs share a small layout and note what they receive in one
 * Recorded object, which the tests read back. The fixture writes its files, loads the scene table
 * and creates the game before it registers the HUDs. Time passes only by the seconds handed to
 * updateView(), so a test can run through an hour in a single call.
 */
#include "TestFiles.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "config/tables/SceneCfg.h"
#include "core/Format.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/Screen.h"

namespace {
// Written by the stub HUDs and read by the tests through the<Recorded>(). Letters pile up until a
// test clears them, while the number of keys is overwritten by each gamepad update.
struct Recorded {
	std::string notifiedHuds; // a letter for each
	size_t pressedKeys = 0;
};

// Each combination of kind and letter is a type of its own, so the HUDs can be registered and
// looked up by type although they share this code.
template <HudKind kind, char letter> class TestHud : public Hud {
public:
	static constexpr HudKind KIND = kind;
	TestHud() : Hud("hud") {}
	// The tests only compare the joystick's address.
	Joystick *getJoystick() override { return kind <= HudKind::parkour ? reinterpret_cast<Joystick *>(this) : nullptr; }
	void battleEventListener(const BattleEvent &) override { the<Recorded>().notifiedHuds += letter; }
	void updateGamepad(const std::set<std::string> &pressed) override { the<Recorded>().pressedKeys = pressed.size(); }
};
using Town = TestHud<HudKind::town, 't'>;
using Fighting = TestHud<HudKind::fighting, 'f'>;
using Parkour = TestHud<HudKind::parkour, 'p'>;
using Duel = TestHud<HudKind::duel, 'd'>;
using Expedition = TestHud<HudKind::expedition, 'e'>;

struct NpcDialog : Screen<NpcDialog> {
	static constexpr const char *NAME = "NpcDialog";
};

class HudTest : public testing::Test {
protected:
	HudTest()
	{
		files.write("hud.xml", R"(<layout><block tag="1000" x="10" y="600"/><block tag="2000"/>
			<block><node name="btnExit"/><node name="menuAutoBattle"/><node name="expanseBtn"/></block>
			<block tag="3000"><node tag="3300"><node tag="1"><node tag="5" name="mount"/></node></node></block></layout>)");
		// Gives each scene type a section whose number equals the type: 4 becomes "[4]" with
		// "sceneType=4".
		std::string scenes;
		for(int type : {1, 2, 4, 7, 9, 14, 20, 25, 29})
			scenes += fillPlaceholders("[%d]\nsceneType=%d\n", {type, type});
		files.write("ini/base_scene.ini", scenes);
		the<SceneCfg>().load();

		the<GameMgr>().createGame();

		auto &huds = the<Huds>();
		huds.registerHud<Town>();
		huds.registerHud<Fighting>();
		huds.registerHud<Parkour>();
		huds.registerHud<Duel>();
		huds.registerHud<Expedition>();
	}

	// Enters a scene. Returns the letters of the HUDs that receive battle events and, in brackets, of all other HUDs.
	std::string enterScene(int sceneType)
	{
		auto &huds = the<Huds>();
		if(sceneType == SceneType::stTown)
			huds.townMode();
		else
			huds.battleMode(sceneType);

		std::string &notifiedHuds = the<Recorded>().notifiedHuds;
		notifiedHuds.clear();
		huds.lisUI({EventType::eBattleHit});
		// This must be a copy, since the loop below clears and refills the shared string.
		const std::string activeHuds = notifiedHuds;

		std::string otherHuds;
		// Sends the event straight to each HUD that exists, to learn its letter. A letter that
		// lisUI() didn't produce belongs to a HUD that is present but gets no battle events. In
		// the arena, lisUI() yields "d" and the loop also finds "f", which gives "d(f)".
		for(int kind = 0; kind < int(HudKind::count); kind++) {
			Hud *hud = huds.at(HudKind(kind));
			if(!hud)
				continue;
			notifiedHuds.clear();
			hud->battleEventListener({EventType::eBattleHit});
			if(activeHuds.find(notifiedHuds) == activeHuds.npos)
				otherHuds += notifiedHuds;
		}
		return activeHuds + "(" + otherHuds + ")";
	}

	// Declared before `files`, so it is created first and destroyed last.
	Runtime run;
	TestFiles files;
};
}

TEST_F(HudTest, EachSceneTypeShowsOnlyItsOwnHuds)
{
	using namespace SceneType;
	// The order matters, because each scene is entered from the one before it. A scene listed
	// twice in a row must give the same result again, and going from "d(f)" to "f()" shows that
	// the duel's HUD is removed.
	const struct {
		int sceneType;
		const char *huds; // the result of `enterScene`
	} journey[] = {{stTown, "(t)"},	   {stCopy, "f()"},			  {stCopy, "f()"},			 {stArena, "d(f)"},
				   {stRing, "d(f)"},   {stMarsSelection, "d(f)"}, {stMarsSelection, "d(f)"}, {stCopy, "f()"},
				   {stParkour, "p()"}, {stExpedition, "e(p)"},	  {stTower, "f()"},			 {stSavageAssault, "f()"},
				   {stTown, "(t)"}};
	for(auto &stop : journey)
		EXPECT_EQ(enterScene(stop.sceneType), stop.huds) << stop.sceneType;

	the<Huds>().nullMode();
	const auto scene = the<GameMgr>().getGameScene();
	EXPECT_EQ(scene->children().size(), 1u); // the layers of the battle; no HUD is left
}

TEST_F(HudTest, BattleControlsDependOnSceneTypeAndLevel)
{
	// Level 5 adds the button for automatic battle that is hidden at level 4. The last case
	// repeats the second one after the ring, so the blocks hidden in the ring must become visible
	// again.
	struct {
		int sceneType, level;
		const char *visibleParts;
	} cases[] = {{SceneType::stCopy, 4, "hud hero enemy exit"},
				 {SceneType::stCopy, 5, "hud hero enemy exit auto"},
				 {SceneType::stRing, 5, "hud exit auto"},
				 {SceneType::stCopy, 5, "hud hero enemy exit auto"}};
	for(auto &expected : cases) {
		the<RoleController>().getRoleInfo().lv = expected.level;
		the<Huds>().battleMode(expected.sceneType);
		Hud &hud = *the<Huds>().get<Fighting>();

		const struct {
			const char *name;
			Node *node;
		} parts[] = {{"hud", &hud},
					 {"hero", &hud.blockWithTag(HERO_BLOCK)},
					 {"enemy", &hud.blockWithTag(ENEMY_BLOCK)},
					 {"exit", hud.find("btnExit")},
					 {"auto", hud.find("menuAutoBattle")}};
		std::string visibleParts;
		for(auto &part : parts)
			if(part.node->visible())
				visibleParts += (visibleParts.empty() ? "" : " ") + std::string(part.name);
		EXPECT_EQ(visibleParts, expected.visibleParts) << expected.sceneType;
	}
}

TEST_F(HudTest, ListenersAreNotifiedWhenTheJoystickChanges)
{
	auto &huds = the<Huds>();
	std::vector<Joystick *> joysticks;
	const auto subscription =
		the<Event>().Register(ON_JOYSTICK_CHANGE, [&](Joystick *joystick) { joysticks.push_back(joystick); });

	huds.townMode();
	Joystick *townJoystick = huds.get<Town>()->getJoystick();
	huds.townMode();
	huds.battleMode(SceneType::stRing);
	Joystick *battleJoystick = huds.get<Fighting>()->getJoystick();
	// The second townMode() adds no entry, because the joystick stays the same. The change to the
	// battle adds two: null for the joystick that goes, then the new one.
	EXPECT_EQ(joysticks, (std::vector<Joystick *>{townJoystick, nullptr, battleJoystick}));

	huds.nullMode();
	EXPECT_EQ(joysticks.back(), nullptr);
}

TEST_F(HudTest, TimerContinuesInADungeonButRestartsOnEachTowerFloor)
{
	auto &huds = the<Huds>();
	auto &timers = the<HudTimers>();
	int timeouts = 0;
	const auto enterWith = [&](int type, double seconds) { huds.battleMode(type, {seconds, [&] { timeouts++; }}); };

	enterWith(SceneType::stCopy, 60);
	TimerUI *dungeonTimer = timers.getTimerUIByType(TimerType::eDungeon);
	ASSERT_TRUE(dungeonTimer);
	huds.updateView(100);
	EXPECT_EQ(timeouts, 0); // the timer doesn't run before the fight begins

	enterWith(SceneType::stCopy, 60);
	// The same object is still in use, so entering another map of the dungeon doesn't start the
	// time limit afresh.
	EXPECT_EQ(timers.getTimerUIByType(TimerType::eDungeon), dungeonTimer);

	timers.startTimer(TimerType::eDungeon);
	huds.updateView(60);
	// The first 60 seconds use up the whole limit; the second 60 show that the callback isn't
	// called again.
	huds.updateView(60);
	EXPECT_EQ(timeouts, 1);

	enterWith(SceneType::stTower, 30);
	TimerUI *floorTimer = timers.getTimerUIByType(TimerType::eTower);
	enterWith(SceneType::stTower, 30);
	// The old timer is only compared by its address. It must not be dereferenced here, since the
	// second floor has replaced it.
	EXPECT_NE(timers.getTimerUIByType(TimerType::eTower), floorTimer);

	huds.townMode();
	EXPECT_FALSE(timers.getTimerUIByType(TimerType::eTower));
	EXPECT_FALSE(timers.getTimerUIByType(TimerType::eDungeon));
}

TEST_F(HudTest, TimeoutCallbackMayStartAndRemoveTimers)
{
	auto &timers = the<HudTimers>();
	std::string calls;
	// A named std::function rather than a plain lambda, because the callback has to pass itself on
	// when it starts the next timer. It runs inside updateView(), so it changes the timers while
	// they are being updated.
	const std::function<void()> startNextWave = [&] {
		calls += 'w';
		timers.startMonWaveTimer(1, startNextWave);
	};

	timers.startMonWaveTimer(1, startNextWave);
	timers.startAreaPassTimer(2, [&] {
		calls += 'a';
		timers.clearTimer(TimerType::eMonWave);
	});

	// The wave's timer fires after one second, adds 'w' and starts again, so it is due at two
	// seconds like the area's timer.
	timers.updateView(1);
	timers.updateView(1); // both are due; the area's timer comes first and removes the other
	timers.updateView(1);
	EXPECT_EQ(calls, "wa");

	// A second call replaces the running timer and calls the first callback at once, which adds
	// '1'. A duration of 0 removes the timer without calling either '2' or '3'.
	timers.updateAssistDurationTimer(10, [&] { calls += '1'; });
	timers.updateAssistDurationTimer(10, [&] { calls += '2'; });
	EXPECT_EQ(calls, "wa1");
	timers.updateAssistDurationTimer(0, [&] { calls += '3'; });
	EXPECT_FALSE(timers.getTimerUIByType(TimerType::eAssistDuration));
	EXPECT_EQ(calls, "wa1");
}

TEST_F(HudTest, TimerCanShowTheElapsedTime)
{
	TimerUI timer(10, TimerType::eChangeBody, true);
	int seconds = 0;
	timer.updateCB = [&] { seconds++; };
	timer.start();

	// Six steps of 0.5 make 3 seconds, and updateCB is called once for each full second. A timer
	// that counted down from 10 would show 00:07 instead.
	for(int i = 0; i < 6; i++)
		timer.updateView(0.5);
	EXPECT_EQ(seconds, 3);
	EXPECT_EQ(dynamic_cast<Label &>(*timer.children()[0]).text(), "00:03");
}

TEST_F(HudTest, TransformationTimerStandsBesideThePortrait)
{
	auto &huds = the<Huds>();
	huds.battleMode(SceneType::stCopy);
	int endCount = 0;
	huds.mainRoleChangeBody(3725, true, [&] { endCount++; });
	TimerUI *timer = the<HudTimers>().getTimerUIByType(TimerType::eChangeBody);
	// The layout puts the first block at 10, 600; the timer is expected at 10 + 120 and 600 - 120.
	EXPECT_EQ(timer->position(), (Vec2{130, 480}));
	// 3725 seconds are 1 hour, 2 minutes and 5 seconds; the label shows only the minutes and
	// seconds.
	EXPECT_EQ(dynamic_cast<Label &>(*timer->children()[0]).text(), "02:05");

	huds.townMode(); // the timer goes on in town
	huds.updateView(3725);
	EXPECT_EQ(endCount, 1);
	EXPECT_FALSE(the<HudTimers>().getTimerUIByType(TimerType::eChangeBody));
}

TEST_F(HudTest, HudIgnoresTheGamepadBehindAlertsAndDialogs)
{
	the<Huds>().battleMode(SceneType::stCopy);
	the<Input>().padDown("buttonA");
	// Turns the queued press into a held button. It is never released, so the counts below change
	// only with what lies above the HUD.
	the<Input>().handleQueuedEvents();
	const auto countReceivedKeys = [] {
		the<Huds>().updateView(0.1);
		return the<Recorded>().pressedKeys;
	};
	EXPECT_EQ(countReceivedKeys(), 1u);

	const auto alert = showAlert(AlertOK{});
	// The count falls from 1 to 0, so the HUD is still updated behind the alert, but with an empty
	// set of buttons. It can thus notice that a button is no longer held.
	EXPECT_EQ(countReceivedKeys(), 0u);
	hideAlert(alert);
	EXPECT_EQ(countReceivedKeys(), 1u);

	// The dialog's layout has to exist before the dialog is created; an empty one is enough.
	files.write("ui/mail/youjian.xml", "<layout/>");
	const auto dialog = std::make_shared<Dialog>(getDialogInfo("MailUI"));
	dialog->show();
	EXPECT_EQ(countReceivedKeys(), 0u);

	files.write("ui/npcjiaojierenwu.xml", "<layout/>");
	NpcDialog::showDlg(); // the HUD itself controls this dialog by gamepad
	EXPECT_EQ(countReceivedKeys(), 1u);
}
