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
struct Diary {
	std::string heard;
	size_t pressed = 0;
};

template <HudKind kind, char letter> class TestHud : public Hud {
public:
	static constexpr HudKind KIND = kind;
	TestHud() : Hud("hud") {}
	// The tests only compare the joystick's address.
	Joystick *getJoystick() override { return kind <= HudKind::parkour ? reinterpret_cast<Joystick *>(this) : nullptr; }
	void battleEventListener(const BattleEvent &) override { the<Diary>().heard += letter; }
	void updateGamepad(const std::set<std::string> &pressed) override { the<Diary>().pressed = pressed.size(); }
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
		sceneType == SceneType::stTown ? huds.townMode() : huds.battleMode(sceneType);
		the<Diary>().heard.clear();
		huds.lisUI({EventType::eBattleHit});
		std::string all = the<Diary>().heard, others;
		for(int kind = 0; kind < int(HudKind::count); kind++)
			if(Hud *hud = huds.at(HudKind(kind))) {
				the<Diary>().heard.clear();
				hud->battleEventListener({EventType::eBattleHit});
				if(all.find(the<Diary>().heard) == all.npos)
					others += the<Diary>().heard;
			}
		return all + "(" + others + ")";
	}

	Runtime run;
	TestFiles files;
};
}

TEST_F(HudTest, EachSceneTypeShowsOnlyItsOwnHuds)
{
	using namespace SceneType;
	const std::pair<int, const char *> road[] = {
		{stTown, "(t)"},	{stCopy, "f()"},		   {stCopy, "f()"},			  {stArena, "d(f)"},
		{stRing, "d(f)"},	{stMarsSelection, "d(f)"}, {stMarsSelection, "d(f)"}, {stCopy, "f()"},
		{stParkour, "p()"}, {stExpedition, "e(p)"},	   {stTower, "f()"},		  {stSavageAssault, "f()"},
		{stTown, "(t)"}};
	for(auto [type, expected] : road)
		EXPECT_EQ(enterScene(type), expected) << type;
	the<Huds>().nullMode();
	const auto scene = the<GameMgr>().getGameScene();
	EXPECT_EQ(scene->children().size(), 1u); // the layers of the battle; no HUD is left
}

TEST_F(HudTest, BattleControlsDependOnSceneTypeAndLevel)
{
	struct {
		int sceneType, level;
		const char *shown;
	} cases[] = {{SceneType::stCopy, 4, "hud hero enemy exit"},
				 {SceneType::stCopy, 5, "hud hero enemy exit auto"},
				 {SceneType::stRing, 5, "hud exit auto"},
				 {SceneType::stCopy, 5, "hud hero enemy exit auto"}};
	for(auto &it : cases) {
		the<RoleController>().getRoleInfo().lv = it.level;
		the<Huds>().battleMode(it.sceneType);
		Hud &hud = *the<Huds>().get<Fighting>();
		std::string shown;
		for(auto [node, name] : {std::pair<Node *, const char *>{&hud, "hud"},
								 {&hud.blockWithTag(1000), "hero"},
								 {&hud.blockWithTag(2000), "enemy"},
								 {hud.find("btnExit"), "exit"},
								 {hud.find("menuAutoBattle"), "auto"}})
			if(node->visible())
				shown += (shown.empty() ? "" : " ") + std::string(name);
		EXPECT_EQ(shown, it.shown) << it.sceneType;
	}
}

TEST_F(HudTest, ListenersAreNotifiedWhenTheJoystickChanges)
{
	auto &huds = the<Huds>();
	std::vector<Joystick *> joysticks;
	const auto listening =
		the<Event>().Register(ON_JOYSTICK_CHANGE, [&](Joystick *stick) { joysticks.push_back(stick); });
	huds.townMode();
	Joystick *town = huds.get<Town>()->getJoystick();
	huds.townMode();
	huds.battleMode(SceneType::stRing);
	Joystick *battle = huds.get<Fighting>()->getJoystick();
	EXPECT_EQ(joysticks, (std::vector<Joystick *>{town, nullptr, battle}));
	huds.nullMode();
	EXPECT_EQ(joysticks.back(), nullptr);
}

TEST_F(HudTest, TimerContinuesInADungeonButRestartsOnEachTowerFloor)
{
	auto &huds = the<Huds>();
	auto &timers = the<HudTimers>();
	int lost = 0;
	const auto enterWith = [&](int type, double seconds) { huds.battleMode(type, {seconds, [&] { lost++; }}); };
	enterWith(SceneType::stCopy, 60);
	TimerUI *first = timers.getTimerUIByType(TimerType::eDungeon);
	ASSERT_TRUE(first);
	huds.updateView(100);
	EXPECT_EQ(lost, 0); // the timer doesn't run before the fight begins
	enterWith(SceneType::stCopy, 60);
	EXPECT_EQ(timers.getTimerUIByType(TimerType::eDungeon), first);
	timers.startTimer(TimerType::eDungeon);
	huds.updateView(60);
	huds.updateView(60);
	EXPECT_EQ(lost, 1);
	enterWith(SceneType::stTower, 30);
	TimerUI *floor = timers.getTimerUIByType(TimerType::eTower);
	enterWith(SceneType::stTower, 30);
	EXPECT_NE(timers.getTimerUIByType(TimerType::eTower), floor);
	huds.townMode();
	EXPECT_FALSE(timers.getTimerUIByType(TimerType::eTower));
	EXPECT_FALSE(timers.getTimerUIByType(TimerType::eDungeon));
}

TEST_F(HudTest, TimeoutCallbackMayStartAndRemoveTimers)
{
	auto &timers = the<HudTimers>();
	std::string calls;
	const std::function<void()> wave = [&] {
		calls += 'w';
		timers.startMonWaveTimer(1, wave);
	};
	timers.startMonWaveTimer(1, wave);
	timers.startAreaPassTimer(2, [&] {
		calls += 'a';
		timers.clearTimer(TimerType::eMonWave);
	});
	timers.updateView(1);
	timers.updateView(1); // both are due; the area's timer comes first and removes the other
	timers.updateView(1);
	EXPECT_EQ(calls, "wa");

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
	for(int i = 0; i < 6; i++)
		timer.updateView(0.5);
	EXPECT_EQ(seconds, 3);
	EXPECT_EQ(dynamic_cast<Label &>(*timer.children()[0]).text(), "00:03");
}

TEST_F(HudTest, TransformationTimerStandsBesideThePortrait)
{
	auto &huds = the<Huds>();
	huds.battleMode(SceneType::stCopy);
	int over = 0;
	huds.mainRoleChangeBody(3725, true, [&] { over++; });
	TimerUI *timer = the<HudTimers>().getTimerUIByType(TimerType::eChangeBody);
	EXPECT_EQ(timer->position(), (Vec2{130, 480}));
	EXPECT_EQ(dynamic_cast<Label &>(*timer->children()[0]).text(), "02:05");
	huds.townMode(); // the timer goes on in town
	huds.updateView(3725);
	EXPECT_EQ(over, 1);
	EXPECT_FALSE(the<HudTimers>().getTimerUIByType(TimerType::eChangeBody));
}

TEST_F(HudTest, HudIgnoresTheGamepadBehindAlertsAndDialogs)
{
	the<Huds>().battleMode(SceneType::stCopy);
	the<Input>().padDown("buttonA");
	the<Input>().handleQueuedEvents();
	const auto pressed = [] {
		the<Huds>().updateView(0.1);
		return the<Diary>().pressed;
	};
	EXPECT_EQ(pressed(), 1u);
	const auto alert = showAlert(AlertOK{});
	EXPECT_EQ(pressed(), 0u);
	hideAlert(alert);
	EXPECT_EQ(pressed(), 1u);
	files.write("ui/mail/youjian.xml", "<layout/>");
	const auto dialog = std::make_shared<Dialog>(getDialogInfo("MailUI"));
	dialog->show();
	EXPECT_EQ(pressed(), 0u);
	files.write("ui/npcjiaojierenwu.xml", "<layout/>");
	NpcDialog::showDlg(); // the HUD itself controls this dialog by gamepad
	EXPECT_EQ(pressed(), 1u);
}
