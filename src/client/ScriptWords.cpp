#include "client/ScriptWords.h"
#include "client/FightCommand.h"
#include "client/FollowCommand.h"
#include "client/PressCommand.h"
#include "client/ScriptTools.h"
#include "client/ServerAnswers.h"
#include "core/WallClock.h"
#include "engine/Input.h"
#include "features/equip/EquipRules.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include <set>

namespace {
// The time in milliseconds makes the account new, even if two scripts start together.
bool typeAccount(const std::string &name)
{
	constexpr int MILLISECONDS = 1000;
	const int64_t now = the<WallClock>().now() * MILLISECONDS;
	the<Input>().typeText(name + std::to_string(now));
	return true;
}

bool waitFor(const std::string &screenOrNode)
{
	skipStory();
	if(screenOrNode == "town")
		return isHeroFreeInTown();
	return the<Screens>().findScreen(screenOrNode) || findVisibleNode(screenOrNode);
}

// Walks to the current task until the dialog of an NPC or of a dungeon's entrance opens.
bool walkToTask(const std::string &)
{
	const auto &screens = the<Screens>();
	if(isShowingNews())
		return false;
	if(screens.findScreen("NpcDialog") || screens.findScreen("DungeonEntryUI"))
		return true;
	if(screens.findScreen("DemonUI")) // the hero has met a demon on the way, which isn't wanted now
		the<UIMgr>().closeAllDlg();

	if(the<Game>().isTown() && canHeroAct() && !the<Game>().getMainRole()->path.isFindingPath())
		the<TaskController>().taskFindPath();
	return false;
}

// Puts on all equipment from the bag that is better than what the hero wears, one item at a time.
class DressCommand {
public:
	bool operator()(const std::string &)
	{
		if(the<ServerAnswers>().continueWaiting())
			return false;
		for(const auto &[cell, item] : the<PackController>().getGoodsList()) {
			if(!isEquipMorePowerful(item.goods_id) || triedItems.contains(item.id))
				continue;
			triedItems.insert(item.id);
			auto_inhert_equip(item.id);
			the<ServerAnswers>().startWaiting();
			return false;
		}
		triedItems.clear();

		// The hero may have reached an NPC meanwhile. Close the dialog, which the script opens later with `task`.
		if(the<Screens>().findScreen("NpcDialog"))
			the<UIMgr>().closeAllDlg();
		return true;
	}

private:
	std::set<ObjId> triedItems; // the server may refuse an item
};
}

std::map<std::string, Script::Command> gameScriptCommands()
{
	return {
		{"account", typeAccount},  {"wait", waitFor},			{"press", PressCommand()}, {"task", walkToTask},
		{"fight", FightCommand()}, {"follow", FollowCommand()}, {"dress", DressCommand()},
	};
}
