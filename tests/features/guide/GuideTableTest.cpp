#include "Shown.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/general/GeneralController.h"
#include "features/guide/GuideSight.h"
#include "features/guide/GuideTest.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/skill/SkillController.h"
#include "gameserver/Armory.h"
#include "gameserver/Expedition.h"
#include "gameserver/Generals.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/DialogTable.h"
#include "ui/TipsManager.h"

TEST(GuideTableTextTest, EveryStepHasItsTextAndItsSound)
{
	const Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	the<MultiLang>().load();
	int spokenTexts = 0;
	for(auto &guide : allGuides())
		for(auto &step : guide.steps) {
			if(!step.words.key)
				continue;
			EXPECT_TRUE(the<MultiLang>().find(step.words.key)) << step.words.key;
			if(step.words.how == GuideWords::keeper) {
				EXPECT_TRUE(the<Files>().has(std::string("sound/guide/") + step.words.key + ".mp3")) << step.words.key;
				spokenTexts++;
			}
		}
	EXPECT_GT(spokenTexts, 10);
}

// A player who can do something on every screen.
class GuideTableTest : public GrownGuideTest {
protected:
	static constexpr int WICK = 89030101, STONE = 86010101;

	GuideTableTest()
	{
		constexpr int GENERALS_BOOK = 87020002, JADE = 82140101, HAT = 81200101, COAT = 81310404, SHOES = 81500101;
		the<GameCfg>().tutorial = false;
		prepareForWorkshop(player());
		levelUpPlayer(5000000); // unlocks every function
		giveGeneral(player(), 2);
		player().data<ExpeditionState>().barriers[1].box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
		putIntoBag(player(), BELL_SOUL, 60);
		for(const int goods : {WICK, GENERALS_BOOK, GENERALS_SPIRIT, JADE, HAT})
			putIntoBag(player(), goods, 9);
		addStoneToBag(player(), STONE);
		the<SacredWeaponController>().up_star(BELL);
		tick(0.3);

		the<GeneralController>().general_activate(1);
		wearNewItem(player(), SHOES, 0);
		the<EquipController>().queryInfo();
		for(const int piece : {COAT, SHOES})
			for(auto &need : the<GoodsCfg>().get_equip_upgrade_quality_cfg(piece)->need_goods)
				putIntoBag(player(), need.goods_id, need.num);
		tick(0.3);
	}
};

// ---------------------------------------------------------------- the controls that guides point at

namespace {
enum Sight { MISSING, HIDDEN, VISIBLE };

// Controls that a player only sees in situations that this test doesn't reach. The others must be visible.
constexpr struct {
	const char *screen, *control;
	Sight sight;
} RARE_CONTROLS[] = {
	// appear when the player has done the step before
	{"DungeonDrawUI", "goldCard1", MISSING},
	{"DrawUI", "btnDrawBreezeOnce", MISSING},
	{"DrawUI", "btnGoldenOnce", MISSING},
	{"DrawUI", "btnConfirm", HIDDEN},
	{"DrawUI", "btnGoInlay", HIDDEN},
	{"DungeonSweepUI", "@wayBack", MISSING},
	{"NpcDialog", "menuItemDeliver", HIDDEN},

	// need progress that this player lacks: barriers, a general, a skill, a material or a sacred weapon for fights
	{"DungeonEntryUI", "serie2", MISSING},
	{"DungeonEntryUI", "serie3", MISSING},
	{"DungeonSeriesUI", "btnSweep", HIDDEN},
	{"MaterialOutPutUI", "openBarrier", MISSING},
	{"SacredWeaponComposeUI", "openBarrier", MISSING},
	{"SacredWeaponUpgradeUI", "slot3", MISSING},
	{"GeneralDetailUI", "btnUpgrade", HIDDEN},
	{"TalentAndSkillUI", "btnSkillUpgrade", HIDDEN},
	{BATTLE, "btnSkill5", HIDDEN},

	// no longer necessary for this player
	{"SacredWeaponUI", "@30901", MISSING},
	{"DungeonSeriesUI", "@choice", MISSING},

	// belong to guides that nothing starts
	{"WeaponUI", "btnBatch", HIDDEN},
	{"WeaponUI", "btnMove", HIDDEN},
	{"WeaponUI", "btnForge", HIDDEN},
	{"WeaponStoneUI", "btnUpgrade", HIDDEN},
	{"WeaponStoneUI", "btnSwallow", HIDDEN},
};

Sight getExpectedSight(const GuideStep &step)
{
	for(auto &rare : RARE_CONTROLS)
		if(step.screen == rare.screen && step.control == rare.control)
			return rare.sight;
	return VISIBLE;
}

Sight getSight(const GuideStep &step)
{
	const Node *visibleControl = findControl(step);
	if(visibleControl && getControlArea(*visibleControl).width > 0)
		return VISIBLE;
	if(step.screen == BATTLE) {
		const Hud *battle = the<Huds>().at(HudKind::fighting);
		return battle && battle->find(step.control) ? HIDDEN : MISSING;
	}
	const DialogUI *screen = the<Screens>().findScreen(step.screen);
	return screen && screen->isBuilt() && screen->find(step.control) ? HIDDEN : MISSING;
}
}

// Visits every screen, and remembers how well the control of each step could be seen.
class GuideTableControlsTest : public GuideTableTest {
protected:
	void visitTown()
	{
		the<Huds>().get<MainUI>()->onMenuItemExpanseClickHandler();
		tick(1);
		lookForControls();
	}
	void visitScreens()
	{
		for(auto &info : allDialogs())
			visit([&] { the<Screens>().show(info.name); });
		Shown::showEach([this](auto show) { visit(show); });

		for(const int tab : {EquipTab::TabInlay, EquipTab::UpgradeQuality})
			visit([=, this] {
				EquipUI::showDlg(ScreenArg{.number = tab});
				tick(0.4);
				EquipUI::select_strengthen_equip(EquipSubtype::eCloth);
			});
		visit([] { SacredWeaponComposeUI::showDlg(WICK); });
		visit([] {
			the<TipsManager>().showTips(TipsType::eWeaponStoneUpgrade,
										TipWeaponStone{{.goods_id = STONE}, [] {}, [] {}, [] {}});
		});
	}
	void visitFight()
	{
		constexpr int BARRIER = 41000201;
		enterBarrier(BARRIER);
		const int newSkill = the<Game>().getMainRole()->getSkillInfoFromSlot(EventType::eAtkSkill1)->id;
		the<Event>().Trigger(ON_SKILL_ACTIVATED, newSkill, 1);
		lookForControls();

		DungeonResultUI::showDlg();
		watchAnimation();
		DungeonDrawUI::showDlg();
		watchAnimation();
	}

	std::map<const GuideStep *, Sight> bestSight;

private:
	void lookForControls()
	{
		for(auto &guide : allGuides())
			for(auto &step : guide.steps)
				bestSight[&step] = std::max(bestSight[&step], getSight(step));
	}
	// The buttons appear one after another.
	void watchAnimation()
	{
		for(int seconds = 0; seconds < 8; seconds++) {
			tick(1);
			lookForControls();
		}
	}
	void visit(const std::function<void()> &show)
	{
		const auto nodesBefore = the<Theatre>().stage()->children();
		show();
		tick(0.4);
		lookForControls();

		the<UIMgr>().closeAllDlg();
		the<TipsManager>().hideTips();
		hideAlert();
		for(Node *node : the<Theatre>().stage()->children())
			if(!std::ranges::count(nodesBefore, node))
				node->remove();
		tick();
	}
};

TEST_F(GuideTableControlsTest, EveryStepFindsTheControlToPointAt)
{
	setLatency(0); // each screen gets only a short time
	advanceToTuesdayEvening();
	visitTown();
	visitScreens();
	visitFight();

	for(auto &guide : allGuides())
		for(auto &step : guide.steps) {
			const bool pointsAtSomething = !step.screen.empty();
			if(!pointsAtSomething)
				continue;
			EXPECT_EQ(bestSight[&step], getExpectedSight(step))
				<< "guide " << guide.id << ": " << step.screen << " " << step.control;
		}
}

// ---------------------------------------------------------------- the guides as the player sees them

// Runs every guide that begins with a new function. A tap where the finger points must lead to the next step.
class GuideTableStepsTest : public GuideTableTest {
protected:
	GuideTableStepsTest()
	{
		advanceToTuesdayEvening();
		the<GameCfg>().tutorial = true;
	}
	static constexpr int64_t TOWN_SCENE = 40010001;

	// Returns the last step that the player has seen.
	int followToTheEnd(int guide)
	{
		constexpr int MAX_TAPS = 30;
		const auto isRunning = [=] { return runningGuide() == guide; };
		int lastStep = 0;
		guides().showGuide(guide);
		for(int taps = 0; taps < MAX_TAPS && isRunning() && the<Game>().isTown(); taps++) {
			wait([&] { return isPointing() || !isRunning(); }, 12);
			if(isRunning())
				lastStep = runningStep();
			expectTextInsideWindow();
			if(isRunning() && isPointing())
				tap(fingerPosition());
			tick(0.5);
		}
		return lastStep;
	}
	void returnToTown()
	{
		guides().close_cur_guide();
		wait([] { return !the<Game>().isTown(); }, 5 * weather().latency); // the last tap may have started a fight
		if(!the<Game>().isTown()) {
			wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
			the<SceneController>().enterScene(TOWN_SCENE);
			ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
		}

		tick(1);
		the<UIMgr>().closeAllDlg();
		hideAlert();
		guides().close_cur_guide();
		tick(1);
	}

private:
	static void expectTextInsideWindow()
	{
		const Node *words = the<Theatre>().stage()->find("guideWords");
		if(!words)
			return;
		const Rect textArea = getControlArea(*words);
		EXPECT_GE(textArea.y, 0) << "step " << runningStep();
		EXPECT_LE(textArea.top(), the<Theatre>().visibleSize().height) << "step " << runningStep();
	}
};

TEST_F(GuideTableStepsTest, EveryTapLeadsToTheNextStep)
{
	constexpr int AFTER_OTHER_GUIDES = GUIDE_TAKE_LEVEL_REWARD; // it doesn't run without them
	const std::map<int, int> lastStepsOfShorterGuides{
		{GUIDE_SACRED_WEAPON_1, 11}, // the barrier with the material is locked
		{GUIDE_GENERAL, 5}, // the player already has what comes next
		{GUIDE_EQUIP_UPGRADE, 8}}; // the barrier with the material is locked
	for(auto &guide : allGuides()) {
		if(!guide.function || guide.id == AFTER_OTHER_GUIDES)
			continue;
		SCOPED_TRACE(guide.id);
		const auto shorterGuide = lastStepsOfShorterGuides.find(guide.id);
		const bool isShorter = shorterGuide != lastStepsOfShorterGuides.end();
		EXPECT_EQ(followToTheEnd(guide.id), isShorter ? shorterGuide->second : int(guide.steps.size()));
		returnToTown();
	}
}
