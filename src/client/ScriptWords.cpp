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
#include "scene/BattleOutcome.h"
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
constexpr int SCRIPT_FINGER = 101; // a touch id that no real finger has

bool hasNameOrText(const Node &node, const std::string &nameOrText)
{
	const auto *label = dynamic_cast<const Label *>(&node);
	return node.name == nameOrText || (label && label->text() == nameOrText);
}

// If several nodes match, returns the one in front.
Node *findVisibleNode(const Node &root, const std::string &nameOrText)
{
	const auto children = root.children();
	for(auto it = children.rbegin(); it != children.rend(); ++it) {
		Node &child = **it;
		if(!child.visible())
			continue;
		if(Node *descendant = findVisibleNode(child, nameOrText))
			return descendant;
		if(hasNameOrText(child, nameOrText))
			return &child;
	}
	return nullptr;
}

// "nodeList 2" means the second cell of the list in "nodeList".
Node *findVisibleNode(const std::string &description)
{
	const Stage *stage = the<Theatre>().stage();
	if(!stage)
		return nullptr;
	const size_t space = description.rfind(' ');
	const int cell = space == description.npos ? 0 : std::atoi(description.c_str() + space);
	if(cell < 1)
		return findVisibleNode(*stage, description);

	const Node *place = findVisibleNode(*stage, description.substr(0, space));
	if(!place || place->children().empty())
		return nullptr;
	const auto *list = dynamic_cast<ListView *>(place->children().front());
	return list ? list->get_item(cell) : nullptr;
}

// Where to tap a node. For the name above a character, this is the middle of the character.
Vec2 getTapPosition(const Node &node)
{
	for(const Node *ancestor = &node; ancestor; ancestor = ancestor->parent()) {
		const auto *character = dynamic_cast<const Graph *>(ancestor);
		if(character && !character->getName().empty())
			return character->localToWorld({0, character->getResourceHeight() / 2});
	}
	return node.localToWorld(node.bounds().middle());
}

// Both events can be sent at once, since Input queues them.
void tap(Vec2 position)
{
	the<Input>().touchBegan(SCRIPT_FINGER, position);
	the<Input>().touchEnded(SCRIPT_FINGER, position);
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
	constexpr int MILLISECONDS = 1000;
	const int64_t now = the<WallClock>().now() * MILLISECONDS;
	the<Input>().typeText(name + std::to_string(now));
	return true;
}

bool waitFor(const std::string &screenOrNode)
{
	skipStory();
	if(screenOrNode == "town")
		return the<Game>().isTown() && the<Game>().getMainRole() && canHeroAct() && !isShowingNews();
	return the<Screens>().findScreen(screenOrNode) || findVisibleNode(screenOrNode);
}

// Without a display the game runs faster than the server answers. This class waits until the server has answered
// everything: it sends two heartbeats and waits for two replies. The first reply may belong to an earlier heartbeat.
class ServerAnswers {
public:
	// Call this after a tap. The heartbeats are sent by the next continueWaiting, because the game handles the tap only
	// after the script's turn.
	void startWaiting() { mustSendHeartbeats = true; }
	// Returns false if the server has answered everything.
	bool continueWaiting()
	{
		if(mustSendHeartbeats) {
			mustSendHeartbeats = false;
			sendHeartbeats();
		}
		const auto &socket = the<GameSocket>();
		const bool isSameConnection = connectionNumber == socket.connectionNumber();
		return missingReplies > 0 && isSameConnection && socket.get_socket_state() == Connection::connected;
	}

private:
	void sendHeartbeats()
	{
		constexpr int HEARTBEATS = 2;
		auto &socket = the<GameSocket>();
		if(socket.get_socket_state() != Connection::connected || !the<Game>().getMainRole())
			return;
		if(!isSubscribed) {
			isSubscribed = true;
			socket.on<HeartbeatAnswered>([this] { missingReplies--; });
		}
		connectionNumber = socket.connectionNumber();
		missingReplies = HEARTBEATS;
		for(int i = 0; i < HEARTBEATS; i++)
			socket.send(SendHeartbeat{});
	}

	bool mustSendHeartbeats = false, isSubscribed = false;
	int missingReplies = 0;
	int connectionNumber = 0; // of the connection on which the heartbeats were sent
};

// Presses a button. Tries again as long as the button moves or is covered.
class Press {
public:
	bool operator()(const std::string &buttonName)
	{
		if(isWaitingForAnswer) { // the button was pressed; the command ends when the server has answered
			isWaitingForAnswer = the<ServerAnswers>().continueWaiting();
			return !isWaitingForAnswer;
		}
		if(const auto button = heldButton.lock()) {
			heldButton.reset();
			if(button->isPressed())
				endTouch();
			else // something covers the button
				the<TouchDispatcher>().cancelAllTouches();
			return false;
		}

		skipStory();
		const bool acceptsTouches = !the<ScreenLock>().isLocked() && !the<TouchDispatcher>().ignoresNewTouches;
		Node *button = acceptsTouches ? findVisibleNode(buttonName) : nullptr;
		if(!button)
			return false;
		const Vec2 oldPosition = std::exchange(position, getTapPosition(*button));
		const bool isMoving = position != oldPosition;
		if(!isMoving)
			beginTouch(*button);
		return false;
	}

private:
	// Holds menu items until the next frame, to see whether the touch has reached them.
	void beginTouch(Node &button)
	{
		the<Input>().touchBegan(SCRIPT_FINGER, position);
		if(dynamic_cast<MenuItem *>(&button))
			heldButton = std::static_pointer_cast<MenuItem>(button.shared_from_this());
		else
			endTouch();
	}

	void endTouch()
	{
		the<Input>().touchEnded(SCRIPT_FINGER, position);
		the<ServerAnswers>().startWaiting();
		isWaitingForAnswer = true;
	}

	Vec2 position; // of the button in the last frame
	std::weak_ptr<MenuItem> heldButton;
	bool isWaitingForAnswer = false;
};

// Puts on all equipment from the bag that is better than what the hero wears, one item at a time.
class Dress {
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
class FinishingBlow {
public:
	// Presses or releases the button. Returns false if there is no such event.
	bool update()
	{
		constexpr const char *ATTACK_BUTTON = "buttonB";
		if(!isPressed && !the<QTEController>().isFinishingMoveActive())
			return false;
		isPressed = !isPressed;
		if(isPressed)
			the<Input>().padDown(ATTACK_BUTTON);
		else
			the<Input>().padUp(ATTACK_BUTTON);
		return true;
	}

private:
	bool isPressed = false;
};

// Lets the hero fight automatically until he wins. A lost barrier is entered again, but the third defeat in a row is an
// error.
class Fight {
public:
	bool operator()(const std::string &)
	{
		skipStory();
		finishingBlow.update();
		if(isWon()) {
			defeatsInARow = 0;
			return true;
		}

		if(the<Screens>().findScreen("DungeonFailUI")) {
			onDefeat();
		} else if(!the<Game>().isTown()) {
			startAutoBattle();
		} else if(lostBarrier && waitFor("town")) {
			const int barrier = std::exchange(lostBarrier, 0);
			the<DungeonController>().enterDungeon(barrier, 1);
		}
		return false;
	}

	static void startAutoBattle()
	{
		MainRole *hero = the<Game>().getMainRole();
		const bool isFighting =
			canHeroAct() && !the<BattleOutcome>().isPassed() && !the<BattleCourse>().isPendingNextDungeon();
		if(isFighting && hero && hero->attr.hp > 0 && !hero->brain->isActive())
			hero->brain->start();
	}

private:
	static bool isWon()
	{
		const auto &screens = the<Screens>();
		return screens.findScreen("DungeonResultUI") || screens.findScreen("DemonAccountUI") ||
			   findVisibleNode("sprWinState");
	}

	void onDefeat()
	{
		constexpr int MAX_DEFEATS = 3;
		if(!lostBarrier) {
			lostBarrier = the<DungeonController>().getCurBarrier();
			if(lostBarrier)
				defeatsInARow++;
			if(!lostBarrier || defeatsInARow == MAX_DEFEATS)
				throw std::runtime_error("the hero has lost");
		}
		pressContinue("btnContinue");
	}

	FinishingBlow finishingBlow;
	int lostBarrier = 0; // has to be entered again; 0 for none
	int defeatsInARow = 0;
	Press pressContinue;
};

// Plays like a beginner: taps where the tutorial's finger points, presses the buttons of result screens, and closes
// dialogs that were left open.
class FollowGuide {
public:
	bool operator()(const std::string &level)
	{
		constexpr double SECONDS_BETWEEN_TAPS = 0.6;
		constexpr double MAX_IDLE_SECONDS = 15; // without anything to tap, all dialogs are closed after this time
		skipStory();
		if(the<RoleController>().get_lv() >= std::atoi(level.c_str()) && waitFor("town"))
			return true;

		const double now = the<Theatre>().engineTime();
		if(finishingBlow.update())
			return false;
		if(!the<Game>().isTown())
			Fight::startAutoBattle();
		if(now - lastActionTime < SECONDS_BETWEEN_TAPS || the<ServerAnswers>().continueWaiting())
			return false;

		const Rect tutorialTarget = the<GuideManager>().getHighlightedArea();
		if(tutorialTarget.width > 0) {
			tapAndWait(tutorialTarget.middle());
		} else if(const Node *button = findNextButton()) {
			tapAndWait(getTapPosition(*button));
		} else if(now - lastActionTime > MAX_IDLE_SECONDS && the<Game>().isTown()) {
			the<UIMgr>().closeAllDlg();
			hideAlert();
			lastActionTime = now;
		}
		return false;
	}

private:
	void tapAndWait(Vec2 position)
	{
		tap(position);
		the<ServerAnswers>().startWaiting();
		lastActionTime = the<Theatre>().engineTime();
	}

	// The offer of new equipment in town, or a button of a result screen. Null if there is neither.
	static const Node *findNextButton()
	{
		if(the<Game>().isTown())
			return findVisibleNode("newEquip");
		if(the<UIMgr>().getShowingDlgs().empty())
			return nullptr;
		for(const char *name : {"btnContinue", "btnExit", "btnBack", "freeCard1", "btnClose"})
			if(const Node *button = findVisibleNode(name))
				return button;
		return nullptr;
	}

	FinishingBlow finishingBlow;
	double lastActionTime = 0;
};
}

std::map<std::string, Script::Command> gameScriptCommands()
{
	return {{"account", typeAccount}, {"wait", waitFor},		 {"press", Press()}, {"task", followTask},
			{"fight", Fight()},		  {"follow", FollowGuide()}, {"dress", Dress()}};
}
