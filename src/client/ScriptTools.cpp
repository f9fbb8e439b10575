/*
 * Gives the script commands their eyes and their finger. A description is resolved to a node by a
 * search through the current stage, the node to a position, and the position to a touch. The
 * questions about the hero build on each other, from canHeroAct up to isHeroFreeInTown. Nothing is
 * remembered between calls, so callers ask again each turn.
 */
#include "client/ScriptTools.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "features/story/StoryMgr.h"
#include "hud/OpenFunction.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/ListView.h"

namespace {
bool hasNameOrText(const Node &node, const std::string &nameOrText)
{
	const auto *label = dynamic_cast<const Label *>(&node);
	return node.name == nameOrText || (label && label->text() == nameOrText);
}

Node *findVisibleDescendant(const Node &root, const std::string &nameOrText)
{
	const auto children = root.children();
	// Visits the last child first, and the descendants of a child before the child itself, so that
	// the first match is the one in front.
	for(auto it = children.rbegin(); it != children.rend(); ++it) {
		Node &child = **it;
		// A hidden child also hides everything below it from the search.
		if(!child.visible())
			continue;
		if(Node *descendant = findVisibleDescendant(child, nameOrText))
			return descendant;
		if(hasNameOrText(child, nameOrText))
			return &child;
	}
	return nullptr;
}
}

Node *findVisibleNode(const std::string &description)
{
	const Stage *stage = the<Theatre>().stage();
	if(!stage)
		return nullptr;
	const size_t space = description.rfind(' ');
	// For "nodeList 2", atoi skips the space and returns 2. For "Start Game" it returns 0, and the
	// whole description is searched as a name or text. Cells therefore count from 1.
	const int cell = space == description.npos ? 0 : std::atoi(description.c_str() + space);
	if(cell < 1)
		return findVisibleDescendant(*stage, description);

	const Node *place = findVisibleDescendant(*stage, description.substr(0, space));
	if(!place || place->children().empty())
		return nullptr;
	// The list has to be the first child of the named node. With any other type there, the cast
	// gives null.
	const auto *list = dynamic_cast<ListView *>(place->children().front());
	return list ? list->get_item(cell) : nullptr;
}

Vec2 getTapPosition(const Node &node)
{
	for(const Node *ancestor = &node; ancestor; ancestor = ancestor->parent()) {
		// A Graph without a name doesn't count as a character, and the search goes on with its
		// parent.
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

bool isShowingNews()
{
	const auto &news = the<OpenFunction>();
	return news.isShowingOpenFunction() || news.getNewlyOpenFunctionsNum() > 0;
}

bool isHeroFreeInTown()
{
	return the<Game>().isTown() && the<Game>().getMainRole() && canHeroAct() && !isShowingNews();
}
