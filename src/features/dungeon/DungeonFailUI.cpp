#include "features/dungeon/DungeonFailUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/DungeonFailCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/dungeon/DungeonController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "hud/Huds.h"
#include "scene/Dress.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"
#include "ui/ResultLook.h"

namespace {
// The recommended function that the player has tapped, until it opens in town.
struct Advice {
	int function = 0;
	Subscription arrival;
};
}

std::vector<int> getDungeonFailRecommend(int level)
{
	constexpr size_t MAX_FUNCTIONS = 2;
	const DungeonFailRow *row = the<DungeonFailCfg>().getDungeonFailRecommend(level);
	if(!row)
		return {};

	std::vector<int> usefulFunctions;
	for(int function : row->function_ids) {
		if(usefulFunctions.size() == MAX_FUNCTIONS)
			break;
		if(the<RoleController>().is_function_open(function) && the<Functions>().anythingToDo(function))
			usefulFunctions.push_back(function);
	}
	if(usefulFunctions.empty())
		return {row->recommend_id};

	const auto isDefault = [&](int function) { return function == row->recommend_id; };
	std::stable_partition(usefulFunctions.begin(), usefulFunctions.end(), isDefault);
	return usefulFunctions;
}

void DungeonFailUI::initUI()
{
	the<Huds>().setFightingUIVisible(false);
	the<SoundManager>().playEffect("sound/ui/battle_fail.wav");
	onButton("menuItemContinue", [this] { leaveDungeon(); });

	const auto hero = createHeroFigure();
	hero->runAnimation("lay");
	node("nodeHero").add(hero);
	hideSceneFigures(); // hides the defeated hero as well

	const bool showsAdvice = the<SceneFeatures>().getCurrentFeature().showsAdviceAfterDefeat();
	node("nodeEvalution").setVisible(showsAdvice);
	if(showsAdvice)
		showRecommendedFunctions();
}

void DungeonFailUI::destroy(bool)
{
	the<Huds>().setFightingUIVisible(true);
	// This screen also closes when the teammates win the fight. Then the player stays and must see the figures again.
	if(!isLeaving)
		hideSceneFigures(false);
}

// Shows each function on a plate of its own. The first one is marked as recommended.
void DungeonFailUI::showRecommendedFunctions()
{
	constexpr Size PLATE_SIZE{196, 164};
	constexpr Vec2 CENTRE{PLATE_SIZE.width / 2, PLATE_SIZE.height / 2};
	constexpr float GAP = 28, ICON_SCALE = 1.5f;
	the<Frames>().addSheet("ui/MainUI");

	std::vector<Node *> plates;
	for(int function : getDungeonFailRecommend(the<RoleController>().get_lv())) {
		const std::string frame = std::string("mainUI_") + getFunctionIconName(function);
		if(!the<Frames>().find(frame + "_Normal.png"))
			continue;

		const bool isRecommended = plates.empty();
		Node &plate = node("nodeFunctions").addNew<Node>();
		plate.setSize(PLATE_SIZE);
		plate.setAnchor({0.5f, 0.5f});
		plate.addNew<Panel>(isRecommended ? "common_row_on.png" : "common_plate.png", PLATE_SIZE).setPosition(CENTRE);

		auto &button = plate.addNew<MenuItem>(frame + "_Normal.png", frame + "_Selected.png");
		button.setPosition(CENTRE);
		button.setScale(ICON_SCALE);
		button.onTap = [this, function](int, MenuItem &) { returnToTownAndOpen(function); };

		if(isRecommended) {
			auto &mark = plate.addNew<Sprite>("common_hongsebiaoqian.png");
			mark.setPosition(36, PLATE_SIZE.height - 10);
			plate.addNew<Label>(text("dungeon.fail_Recommend"), TextStyle{.size = 16}).setPosition(mark.position());
		}
		plates.push_back(&plate);
	}
	alignInRow(plates, GAP);
}

void DungeonFailUI::returnToTownAndOpen(int function)
{
	the<SacredWeaponController>().erase_return_info(); // the player won't return to the sacred weapons now
	auto &advice = the<Advice>();
	advice.function = function;
	advice.arrival = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		constexpr bool CLOSE_OTHER_SCREENS = true; // also the game mode's own, which may still be waiting for its data
		the<Advice>().arrival = {};
		const int tappedFunction = std::exchange(the<Advice>().function, 0);
		goToFunction(tappedFunction, {}, CLOSE_OTHER_SCREENS);
	});
	leaveDungeon();
}

void DungeonFailUI::leaveDungeon()
{
	isLeaving = true;
	hideDlg();
	the<DungeonController>().leaveDungeon();
}
