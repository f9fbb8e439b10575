#include "features/dungeon/DungeonFailUI.h"
#include "config/tables/DungeonFailCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/dungeon/DungeonController.h"
#include "features/role/RoleController.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"

namespace {
constexpr size_t OFFERED = 2;
constexpr float APART = 50;

// The function that the player has chosen, until he is back in town.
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
	onButton("menuItemContinue", [this] { leave(); });
	const bool advises = the<Game>().getSceneType() != SceneType::stDemon;
	node("nodeEvalution").setVisible(advises);
	if(advises)
		showAdvice();
}

void DungeonFailUI::destroy(bool)
{
	the<Huds>().setFightingUIVisible(true);
}

void DungeonFailUI::showAdvice()
{
	the<Frames>().addSheet("ui/MainUI");
	std::vector<Node *> row;
	for(int function : getDungeonFailRecommend(the<RoleController>().get_lv())) {
		const std::string frame = std::string("mainUI_") + getFunctionIconName(function);
		if(!the<Frames>().find(frame + "_Normal.png"))
			continue;
		auto &button = node("nodeFunctions").make<MenuItem>(frame + "_Normal.png", frame + "_Selected.png");
		button.onTap = [this, function](int, MenuItem &) { follow(function); };
		if(row.empty()) {
			auto &mark = button.make<Sprite>("common_hongsebiaoqian.png");
			mark.setPosition(button.size().width * 0.2f, button.size().height);
			auto &word = button.make<Label>(text("dungeon.fail_Recommend"), TextStyle{.size = 16});
			word.setPosition(mark.position());
		}
		row.push_back(&button);
	}
	alignInRow(row, APART);
}

void DungeonFailUI::follow(int function)
{
	auto &advice = the<Advice>();
	advice.function = function;
	advice.arrival = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		the<Advice>().arrival = {};
		goToFunction(std::exchange(the<Advice>().function, 0));
	});
	leave();
}

void DungeonFailUI::leave()
{
	hideDlg();
	the<DungeonController>().leaveDungeon();
}
