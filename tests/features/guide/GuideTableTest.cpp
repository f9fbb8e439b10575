#include "Shown.h"
#include "config/GameCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/general/GeneralController.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSight.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/skill/SkillController.h"
#include "gameserver/Armory.h"
#include "gameserver/Expedition.h"
#include "gameserver/Generals.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/DialogTable.h"
#include "ui/Screen.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"
#include <set>

namespace {
constexpr int64_t TOWN_SCENE = 40010001;
constexpr int BELL = 30901, BELL_SPIRIT = 89020001, WICK = 89030101, BOOK = 87020002, SPIRIT = 87010001,
			  JADE = 82140101, STONE = 86010101, COAT = 81310404, SHOES = 81500101;

// Controls that the test doesn't see, because they only exist later or earlier in the game.
constexpr const char *MISSING_CONTROLS[] = {"goldCard1",	 "serie2",		"serie3",	"slot3",   "btnDrawBreezeOnce",
											"btnGoldenOnce", "openBarrier", "@wayBack", "@choice", "@30901"};

// Controls that exist on their screens, but are hidden in the situations that the test reaches.
constexpr const char *HIDDEN_CONTROLS[] = {"btnConfirm", "btnGoInlay",		"btnContinue",	   "btnSweep",
										   "btnUpgrade", "menuItemDeliver", "btnSkillUpgrade", "btnSwallow",
										   "btnBatch",	 "btnForge",		"btnMove",		   "btnSkill5"};

// A player who can do something on every screen.
class GuideTableTest : public Grown<GameTest> {
protected:
	GuideTableTest()
	{
		prepareForWorkshop(player());
		levelUpPlayer(5000000); // unlocks every function
		giveGeneral(player(), 2);
		player().data<ExpeditionState>().barriers[1].box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
		putIntoBag(player(), BELL_SPIRIT, 60);
		for(int goods : {WICK, BOOK, SPIRIT, JADE, 81200101})
			putIntoBag(player(), goods, 9);
		addStoneToBag(player(), STONE);
		the<SacredWeaponController>().up_star(BELL);
		tick(0.3);
		the<GeneralController>().general_activate(1);
		wearNewItem(player(), SHOES, 0);
		the<EquipController>().queryInfo();
		for(int piece : {COAT, SHOES})
			for(auto &need : the<GoodsCfg>().get_equip_upgrade_quality_cfg(piece)->need_goods)
				putIntoBag(player(), need.goods_id, need.num);
		tick(0.3);
	}
	// Collects the steps whose control can be seen now, or exists and is one of HIDDEN_CONTROLS.
	void collectFoundSteps()
	{
		for(auto &guide : allGuides())
			for(auto &step : guide.steps) {
				const Node *control = findControl(step);
				if((control && getControlArea(*control).width > 0) || isHidden(step))
					foundSteps.insert(&step);
			}
	}
	static bool isHidden(const GuideStep &step)
	{
		if(!std::ranges::count(HIDDEN_CONTROLS, step.control))
			return false;
		if(step.screen == BATTLE)
			return the<Huds>().get<FightingUI>() && the<Huds>().get<FightingUI>()->find(step.control);
		const DialogUI *screen = the<Screens>().findScreen(step.screen);
		return screen && screen->isBuilt() && screen->find(step.control);
	}
	void checkScreen(const std::function<void()> &show)
	{
		const auto nodesBefore = the<Theatre>().stage()->children();
		show();
		tick(0.4);
		collectFoundSteps();
		the<UIMgr>().closeAllDlg();
		the<TipsManager>().hideTips();
		hideAlert();
		for(Node *node : the<Theatre>().stage()->children())
			if(!std::count(nodesBefore.begin(), nodesBefore.end(), node))
				node->remove();
		tick();
	}

	std::set<const GuideStep *> foundSteps;
};
}

TEST_F(GuideTableTest, EveryStepFindsTheButtonToPointAt)
{
	setLatency(0); // Each screen gets only a short time.
	advanceToTuesdayEvening();
	the<Huds>().get<MainUI>()->onMenuItemExpanseClickHandler();
	tick(1);
	collectFoundSteps();
	for(auto &info : allDialogs())
		checkScreen([&] { the<Screens>().show(info.name); });
	Shown::showEach([&](auto show) { checkScreen(show); });
	for(int tab : {EquipTab::TabInlay, EquipTab::UpgradeQuality})
		checkScreen([&] {
			EquipUI::showDlg(ScreenArg{.number = tab});
			tick(0.4);
			EquipUI::select_strengthen_equip(EquipSubtype::eCloth);
		});
	checkScreen([] { SacredWeaponComposeUI::showDlg(WICK); });
	checkScreen([] {
		the<TipsManager>().showTips(TipsType::eWeaponStoneUpgrade,
									TipWeaponStone{{.goods_id = STONE}, [] {}, [] {}, [] {}});
	});
	enterBarrier(41000201);
	the<Event>().Trigger(ON_SKILL_ACTIVATED, the<Game>().getMainRole()->getSkillInfoFromSlot(EventType::eAtkSkill1)->id,
						 1);
	collectFoundSteps();
	DungeonResultUI::showDlg();
	tick(1);
	collectFoundSteps();
	DungeonDrawUI::showDlg();
	for(int seconds = 0; seconds < 8; seconds++) {
		tick(1);
		collectFoundSteps();
	}

	for(auto &guide : allGuides())
		for(auto &step : guide.steps) {
			SCOPED_TRACE(std::to_string(guide.id) + ", step " + std::to_string(&step - &guide.steps[0] + 1));
			if(step.words.key) {
				EXPECT_TRUE(the<MultiLang>().find(step.words.key)) << step.words.key;
			}
			if(step.words.how == GuideWords::keeper) {
				EXPECT_TRUE(the<Files>().has(std::string("sound/guide/") + step.words.key + ".mp3")) << step.words.key;
			}
			EXPECT_TRUE(step.screen.empty() || foundSteps.contains(&step) ||
						std::ranges::count(MISSING_CONTROLS, step.control))
				<< step.screen << " has no " << step.control;
		}
}

// Runs every guide that begins with a new function. A tap where the finger points must lead to the next step.
TEST_F(GuideTableTest, EveryTapLeadsToTheNextStep)
{
	advanceToTuesdayEvening();
	using namespace GuideId;
	auto &guides = the<GuideManager>();
	the<GameCfg>().tutorial = true;
	// The last steps of guides that end early here.
	const std::map<int, int> lastStepsOfShorterGuides{{GUIDE_SACRED_WEAPON_1, 11},
													  {GUIDE_GENERAL, 5}, // The player already has what comes next.
													  {GUIDE_EQUIP_UPGRADE, 8}}; // The player can't go there yet.
	const auto isRunning = [&](const Guide &guide) { return guides.getCurGuideInfo().guide == guide.id; };
	const auto isPointing = [&] { return guides.getHighlightedArea().width > 0; };
	for(auto &guide : allGuides()) {
		if(!guide.function || guide.id == GUIDE_TAKE_LEVEL_REWARD) // runs only after two other guides
			continue;
		guides.showGuide(guide.id);
		int lastStep = 0;
		for(int taps = 0; taps < 30 && isRunning(guide) && the<Game>().isTown(); taps++) {
			wait([&] { return isPointing() || !isRunning(guide); }, 12);
			if(isRunning(guide))
				lastStep = guides.getCurGuideInfo().step;
			if(const Node *words = the<Theatre>().stage()->find("guideWords")) {
				const Rect textArea = getControlArea(*words);
				EXPECT_TRUE(textArea.y >= 0 && textArea.top() <= the<Theatre>().visibleSize().height)
					<< guide.id << ", step " << lastStep;
			}

			if(isPointing() && isRunning(guide))
				tap(guides.getHighlightedArea().middle());
			tick(0.5);
		}

		const auto shorterGuide = lastStepsOfShorterGuides.find(guide.id);
		const bool isShorter = shorterGuide != lastStepsOfShorterGuides.end();
		EXPECT_EQ(lastStep, isShorter ? shorterGuide->second : int(guide.steps.size())) << "guide " << guide.id;

		guides.close_cur_guide();
		wait([] { return !the<Game>().isTown(); }, 5 * weather().latency); // The last tap may have started a fight.
		if(!the<Game>().isTown()) {
			wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
			the<SceneController>().enterScene(TOWN_SCENE);
			wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); });
		}

		tick(1);
		the<UIMgr>().closeAllDlg();
		hideAlert();
		guides.close_cur_guide();
		tick(1);
	}
}
