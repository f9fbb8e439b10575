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
constexpr size_t OFFERED = 2;
constexpr float APART = 28, ICON_SCALE = 1.5f;
constexpr Size PLATE{196, 164};

// The recommended function that the player has tapped, until it opens in town.
struct Advice {
	int function = 0;
	Subscription arrival;
};
}

std::vector<int> getDungeonFailRecommend(int level)
{
	const DungeonFailRow *row = the<DungeonFailCfg>().getDungeonFailRecommend(level);
	if(!row)
		return {};
	std::vector<int> useful;
	for(int function : row->function_ids)
		if(useful.size() < OFFERED && the<RoleController>().is_function_open(function) &&
		   the<Functions>().anythingToDo(function))
			useful.push_back(function);
	if(useful.empty())
		return {row->recommend_id};
	std::stable_partition(useful.begin(), useful.end(), [&](int it) { return it == row->recommend_id; });
	return useful;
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
	const bool advises = the<SceneFeatures>().getCurrentFeature().showsAdviceAfterDefeat();
	node("nodeEvalution").setVisible(advises);
	if(advises)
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
	the<Frames>().addSheet("ui/MainUI");
	std::vector<Node *> row;
	for(int function : getDungeonFailRecommend(the<RoleController>().get_lv())) {
		const std::string frame = std::string("mainUI_") + getFunctionIconName(function);
		if(!the<Frames>().find(frame + "_Normal.png"))
			continue;
		Node &place = node("nodeFunctions").addNew<Node>();
		place.setSize(PLATE);
		place.setAnchor({0.5f, 0.5f});
		const Vec2 middle{PLATE.width / 2, PLATE.height / 2};
		place.addNew<Panel>(row.empty() ? "common_row_on.png" : "common_plate.png", PLATE).setPosition(middle);
		auto &button = place.addNew<MenuItem>(frame + "_Normal.png", frame + "_Selected.png");
		button.setPosition(middle);
		button.setScale(ICON_SCALE);
		button.onTap = [this, function](int, MenuItem &) { returnToTownAndOpen(function); };
		if(row.empty()) {
			auto &mark = place.addNew<Sprite>("common_hongsebiaoqian.png");
			mark.setPosition(36, PLATE.height - 10);
			place.addNew<Label>(text("dungeon.fail_Recommend"), TextStyle{.size = 16}).setPosition(mark.position());
		}
		row.push_back(&place);
	}
	alignInRow(row, APART);
}

void DungeonFailUI::returnToTownAndOpen(int function)
{
	the<SacredWeaponController>().erase_return_info(); // the player won't return to the sacred weapons now
	auto &advice = the<Advice>();
	advice.function = function;
	advice.arrival = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		the<Advice>().arrival = {};
		// `true`: also closes the game mode's own screen, which may still be waiting for its data.
		goToFunction(std::exchange(the<Advice>().function, 0), {}, true);
	});
	leaveDungeon();
}

void DungeonFailUI::leaveDungeon()
{
	isLeaving = true;
	hideDlg();
	the<DungeonController>().leaveDungeon();
}
