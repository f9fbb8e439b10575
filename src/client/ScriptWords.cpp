#include "client/ScriptWords.h"
#include "core/WallClock.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/dungeon/DungeonController.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideManager.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/qte/QTEController.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "features/task/TaskController.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include "ui/widgets/ListView.h"
#include <optional>
#include <set>
#include <stdexcept>
#include <utility>

namespace {
constexpr int FINGER = 101;

bool hasNameOrText(const Node &node, const std::string &what)
{
	const auto *label = dynamic_cast<const Label *>(&node);
	return node.name == what || (label && label->text() == what);
}

// If several nodes match, returns the one in front.
Node *findVisibleNode(const Node &in, const std::string &what)
{
	const auto kids = in.children();
	for(auto it = kids.rbegin(); it != kids.rend(); ++it) {
		if(!(*it)->visible())
			continue;
		if(Node *below = findVisibleNode(**it, what))
			return below;
		if(hasNameOrText(**it, what))
			return *it;
	}
	return nullptr;
}

// "nodeList 2" means the second cell of the list in "nodeList".
Node *findVisibleNode(const std::string &what)
{
	const Stage *stage = the<Theatre>().stage();
	if(!stage)
		return nullptr;
	const size_t space = what.rfind(' ');
	const int cell = space == what.npos ? 0 : std::atoi(what.c_str() + space);
	if(cell < 1)
		return findVisibleNode(*stage, what);
	const Node *place = findVisibleNode(*stage, what.substr(0, space));
	const auto kids = place ? place->children() : std::vector<Node *>();
	const auto *list = kids.empty() ? nullptr : dynamic_cast<ListView *>(kids.front());
	return list ? list->get_item(cell) : nullptr;
}

// Where to tap a node. For the name above a character, this is the middle of the character.
Vec2 tapPosition(const Node &node)
{
	for(const Node *it = &node; it; it = it->parent())
		if(const auto *body = dynamic_cast<const Graph *>(it); body && !body->getName().empty())
			return body->localToWorld({0, body->getResourceHeight() / 2});
	const Rect box = node.bounds();
	return node.localToWorld({box.x + box.width / 2, box.y + box.height / 2});
}

// Both events can be sent at once, since Input queues them.
void tap(Vec2 at)
{
	the<Input>().touchBegan(FINGER, at);
	the<Input>().touchEnded(FINGER, at);
}

void skipStory()
{
	const Size screen = the<Theatre>().visibleSize();
	if(the<StoryMgr>().isPlayingStory())
		tap({screen.width / 2, screen.height / 2});
}

bool canHeroAct()
{
	return the<SceneEntry>().isEnterSceneCompleted() && !the<ScreenLock>().isLocked() &&
		   !the<StoryMgr>().isPlayingStory();
}

// Whether the screen about a newly unlocked function is open or will open soon. When it opens, it closes all others.
bool isShowingNews()
{
	const auto &news = the<OpenFunction>();
	return news.isShowingOpenFunction() || news.getNewlyOpenFunctionsNum() > 0;
}

// The time in milliseconds makes the account new, even if two scripts start together.
bool typeAccount(const std::string &name)
{
	constexpr int FINE = 1000;
	the<Input>().typeText(name + std::to_string(int64_t(the<WallClock>().now() * FINE)));
	return true;
}

bool waitFor(const std::string &what)
{
	skipStory();
	if(what == "town")
		return the<Game>().isTown() && the<Game>().getMainRole() && canHeroAct() && !isShowingNews();
	return the<Screens>().findScreen(what) || findVisibleNode(what);
}

// Without a display the game runs faster than the server answers. This class waits until the server has answered
// everything: it sends two heartbeats and waits for two replies. The first reply may belong to an earlier heartbeat.
class ServerAnswers {
public:
	// Call this after a tap. The heartbeats are sent by the next isAnswerPending, because the game handles the tap only
	// after the script's turn.
	void startWaiting() { tapped = true; }
	bool isAnswerPending()
	{
		if(std::exchange(tapped, false))
			ask();
		const auto &socket = the<GameSocket>();
		return owed > 0 && line == socket.connectionNumber() && socket.get_socket_state() == Connection::connected;
	}

private:
	void ask()
	{
		auto &socket = the<GameSocket>();
		if(socket.get_socket_state() != Connection::connected || !the<Game>().getMainRole())
			return;
		if(!std::exchange(listens, true))
			socket.on<SCMD10006>([this] { owed--; });
		line = socket.connectionNumber();
		for(owed = 0; owed < 2; owed++)
			socket.send(CCMD10006{});
	}

	bool tapped = false, listens = false;
	int owed = 0, line = 0;
};

// Presses a button. Tries again as long as the button moves or is covered.
class Press {
public:
	bool operator()(const std::string &what)
	{
		if(std::exchange(pressed, pressed && the<ServerAnswers>().isAnswerPending()))
			return !pressed;
		if(const auto *item = held.lock().get()) {
			const bool reached = item->isPressed();
			held.reset();
			if(!reached)
				the<TouchDispatcher>().cancelAllTouches();
			return reached && lift();
		}
		skipStory();
		const bool heard = !the<ScreenLock>().isLocked() && !the<TouchDispatcher>().ignoresNewTouches;
		Node *button = heard ? findVisibleNode(what) : nullptr;
		if(!button || std::exchange(at, tapPosition(*button)) != tapPosition(*button))
			return false;
		if(dynamic_cast<MenuItem *>(button)) {
			held = std::static_pointer_cast<MenuItem>(button->shared_from_this());
			the<Input>().touchBegan(FINGER, at);
			return false;
		}
		the<Input>().touchBegan(FINGER, at);
		return lift();
	}

private:
	bool lift()
	{
		the<Input>().touchEnded(FINGER, at);
		the<ServerAnswers>().startWaiting();
		pressed = true;
		return false;
	}

	Vec2 at; // position of the button in the last frame
	std::weak_ptr<MenuItem> held;
	bool pressed = false;
};

// Puts on all equipment from the bag that is better than what the hero wears, one item at a time.
class Dress {
public:
	bool operator()(const std::string &)
	{
		if(the<ServerAnswers>().isAnswerPending())
			return false;
		for(const auto &[cell, item] : the<PackController>().getGoodsList())
			if(isEquipMorePowerful(item.goods_id) && tried.insert(item.id).second) {
				auto_inhert_equip(item.id);
				the<ServerAnswers>().startWaiting();
				return false;
			}
		tried.clear();
		// The hero may have reached an NPC meanwhile. Close the dialog, which the script opens later with `task`.
		if(the<Screens>().findScreen("NpcDialog"))
			the<UIMgr>().closeAllDlg();
		return true;
	}

private:
	std::set<ObjId> tried; // ids that were tried, since the server may refuse an item
};

// Walks to the current task until the dialog of an NPC or of a dungeon's entrance opens.
bool followTask(const std::string &)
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

// In the quick-time event after the defeat of a boss, presses the attack button again and again.
class Blade {
public:
	bool swings()
	{
		constexpr const char *ATTACK = "buttonB";
		if(!held && !the<QTEController>().isFinishingMoveActive())
			return false;
		held = !held;
		held ? the<Input>().padDown(ATTACK) : the<Input>().padUp(ATTACK);
		return true;
	}

private:
	bool held = false;
};

// Lets the hero fight automatically until he wins. A lost barrier is entered again, but the third defeat in a row is an
// error.
class Fight {
public:
	bool operator()(const std::string &)
	{
		skipStory();
		blade.swings();
		if(the<Screens>().findScreen("DungeonResultUI") || the<Screens>().findScreen("DemonAccountUI") ||
		   findVisibleNode("sprWinState")) {
			defeats = 0;
			return true;
		}
		if(the<Screens>().findScreen("DungeonFailUI"))
			lost();
		else if(!the<Game>().isTown())
			strike();
		else if(barrier && waitFor("town"))
			the<DungeonController>().enterDungeon(std::exchange(barrier, 0), 1);
		return false;
	}

	static void strike()
	{
		MainRole *hero = the<Game>().getMainRole();
		const auto &course = the<BattleCourse>();
		const bool fights = canHeroAct() && !course.isPassed() && !course.isPendingNextDungeon();
		if(fights && hero && hero->attr.hp > 0 && !hero->brain->isActive())
			hero->brain->start();
	}

private:
	void lost()
	{
		constexpr int TRIES = 3;
		if(!barrier) {
			barrier = the<DungeonController>().getCurBarrier();
			if(!barrier || ++defeats == TRIES)
				throw std::runtime_error("the hero has lost");
		}
		goOn("btnContinue");
	}

	Blade blade;
	int barrier = 0, defeats = 0; // a lost barrier that has to be entered again, and the number of defeats in a row
	Press goOn;
};

// Plays like a beginner: taps where the tutorial's finger points, presses the buttons of result screens, and closes
// dialogs that were left open.
class FollowGuide {
public:
	bool operator()(const std::string &level)
	{
		// At least THINKS seconds pass between two actions. If there is nothing to tap for LOST seconds, open dialogs
		// are closed.
		constexpr double THINKS = 0.6, LOST = 15;
		skipStory();
		if(the<RoleController>().get_lv() >= std::atoi(level.c_str()) && waitFor("town"))
			return true;
		const double now = the<Theatre>().engineTime();
		if(blade.swings())
			return false;
		if(!the<Game>().isTown())
			Fight::strike();
		if(now - acted < THINKS || the<ServerAnswers>().isAnswerPending())
			return false;
		if(const Rect hole = the<GuideManager>().getHighlightedArea(); hole.width > 0)
			act(hole.middle());
		else if(const Node *button = answer())
			act(tapPosition(*button));
		else if(now - acted > LOST && the<Game>().isTown()) {
			the<UIMgr>().closeAllDlg();
			hideAlert();
			acted = now;
		}
		return false;
	}

private:
	void act(Vec2 at)
	{
		tap(at);
		the<ServerAnswers>().startWaiting();
		acted = the<Theatre>().engineTime();
	}
	static const Node *answer()
	{
		if(the<Game>().isTown())
			return findVisibleNode("newEquip");
		for(const char *name : {"btnContinue", "btnExit", "btnBack", "freeCard1", "btnClose"})
			if(const Node *button = the<UIMgr>().getShowingDlgs().empty() ? nullptr : findVisibleNode(name))
				return button;
		return nullptr;
	}

	Blade blade;
	double acted = 0;
};
}

std::map<std::string, Script::Command> gameScriptCommands()
{
	return {{"account", typeAccount}, {"wait", waitFor},  {"press", Press()},
			{"task", followTask},	  {"fight", Fight()}, {"follow", FollowGuide()},
			{"dress", Dress()}};
}
