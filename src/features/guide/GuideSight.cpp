/*
 * Turns the screen and control names of a guide step into what is on the stage now: a node, its
 * area, and whether it can be tapped. A screen name is first resolved to a HUD, the current alert
 * or tip, or a built dialog. Within that node, the control is searched by name, by number or
 * through the screen's own lookup. Nothing is cached here, so each call sees the current stage,
 * and a missing control is reported as null.
 */
#include "features/guide/GuideSight.h"
#include "core/Texts.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/Screen.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"
#include "ui/widgets/ListView.h"

namespace {
// Searches the node's visible descendants.
template <class Condition> Node *findVisible(const Node &root, const Condition &matches)
{
	// Depth first, in child order. A hidden child hides its whole subtree, so a match below it
	// doesn't count. The root itself isn't tested.
	for(Node *child : root.children()) {
		if(!child->visible())
			continue;
		if(matches(*child))
			return child;
		if(Node *descendant = findVisible(*child, matches))
			return descendant;
	}
	return nullptr;
}

Node *findByName(const Node &root, const std::string &name)
{
	return findVisible(root, [&](const Node &node) { return node.name == name; });
}

// If the node contains a list, returns the row with this number, otherwise the node with this tag.
Node *findByNumber(const Node &root, int number)
{
	for(Node *child : root.children())
		if(auto *list = dynamic_cast<ListView *>(child))
			return list->get_item(number);
	return findVisible(root, [&](const Node &node) { return node.tag == number; });
}

// The button of the skill that the player has just learnt.
Node *findNewSkillButton(const Node &battle)
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return nullptr;
	// The buttons are numbered from 1 in slot order, so a skill in slot `eAtkSkill1 + 2` belongs
	// to `btnSkill3`.
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++) {
		const auto skill = hero->getSkillInfoFromSlot(slot);
		if(skill && skill->id == the<GuideManager>().get_guide_skill_id())
			return findByName(battle, "btnSkill" + std::to_string(slot - EventType::eAtkSkill1 + 1));
	}
	return nullptr;
}

Dialog *findDialog(const std::string &screen)
{
	const DialogUI *dialogUI = the<Screens>().findScreen(screen);
	return dialogUI && dialogUI->isBuilt() ? dialogUI->dialog() : nullptr;
}

Node *findScreenNode(const std::string &screen)
{
	if(screen == TOWN)
		return the<Huds>().at(HudKind::town);
	if(screen == BATTLE)
		return the<Huds>().at(HudKind::fighting);
	if(screen == ALERT)
		return currentAlert();
	if(screen == TIP)
		return the<TipsManager>().currentPanel();
	return findDialog(screen);
}
}

// Whether a dialog is still closing. It blocks every touch until it is removed.
static bool isAnyDialogClosing()
{
	const auto nodes = the<Theatre>().stage()->children();
	return std::any_of(nodes.begin(), nodes.end(), [](Node *node) { return dynamic_cast<Dialog *>(node); });
}

bool isScreenInFront(const std::string &screen)
{
	// Checked from the top layer down: tip, alert, dialogs, HUD. The first layer that is present
	// decides, so an open alert makes the answer false for the dialogs and HUDs below it.
	const Node *tip = the<TipsManager>().currentPanel();
	const bool isTipVisible = tip && tip->isOnStage(); // false if the tip was removed together with its scene
	if(screen == TIP || isTipVisible)
		return screen == TIP && tip;
	if(screen == ALERT || currentAlert())
		return screen == ALERT && currentAlert();

	const auto openDialogs = the<UIMgr>().getShowingDlgs();
	if(!openDialogs.empty())
		return openDialogs.back()->isShow() && openDialogs.back() == findDialog(screen);

	// A closing dialog can be missing from the list above and still stand on the stage, so the HUD
	// has to wait until it is gone.
	const bool isHud = screen == TOWN || screen == BATTLE;
	return isHud && findScreenNode(screen) && !isAnyDialogClosing();
}

bool isDialogOpen(const std::string &screen)
{
	const Dialog *dialog = findDialog(screen);
	return dialog && dialog->isShow();
}

Node *findControl(const GuideStep &step)
{
	const Node *screenNode = step.screen.empty() ? nullptr : findScreenNode(step.screen);
	if(!screenNode)
		return nullptr;
	if(step.control == "@newSkill")
		return findNewSkillButton(*screenNode);
	// `@level10` asks the screen for `level10`. For a dialog, findScreenNode has already got a
	// result from findScreen, so it isn't null here.
	if(step.control[0] == '@')
		return the<Screens>().findScreen(step.screen)->findTutorialTarget(step.control.substr(1));

	// `nodeList 1` means number 1 inside the node `nodeList`. What follows the space must be a
	// number, or std::stoi throws.
	const auto nameAndNumber = split(step.control, " ");
	Node *node = findByName(*screenNode, nameAndNumber[0]);
	const bool hasNumber = nameAndNumber.size() > 1;
	return node && hasNumber ? findByNumber(*node, std::stoi(nameAndNumber[1])) : node;
}

float getDistance(const Rect &a, const Rect &b)
{
	return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}

Rect getControlArea(const Node &control)
{
	const Rect ownArea = control.bounds();
	if(ownArea.width > 0 && ownArea.height > 0)
		return control.transformToWorld().apply(ownArea);

	Rect childrenArea;
	// The recursion returns world coordinates already, so they are united without another
	// transformation. If no visible child has a size, the result is empty.
	for(const Node *child : control.children()) {
		const Rect childArea = child->visible() ? getControlArea(*child) : Rect();
		if(childArea.width <= 0)
			continue;
		// The empty start value must not take part in the union, because it isn't the area of a
		// child.
		const bool isFirst = childrenArea.width <= 0;
		childrenArea = isFirst ? childArea : childrenArea.unite(childArea);
	}
	return childrenArea;
}
