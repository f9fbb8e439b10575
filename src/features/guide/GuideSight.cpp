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
template <class Fits> Node *findVisible(const Node &in, const Fits &fits)
{
	for(Node *child : in.children()) {
		if(!child->visible())
			continue;
		if(fits(*child))
			return child;
		if(Node *below = findVisible(*child, fits))
			return below;
	}
	return nullptr;
}

Node *findByName(const Node &in, const std::string &name)
{
	return findVisible(in, [&](const Node &it) { return it.name == name; });
}

// If the node contains a list, returns the row with this number, otherwise the node with this tag.
Node *findByNumber(const Node &in, int number)
{
	for(Node *child : in.children())
		if(auto *list = dynamic_cast<ListView *>(child))
			return list->get_item(number);
	return findVisible(in, [&](const Node &it) { return it.tag == number; });
}

// The button of the skill that the player has just learnt.
Node *findNewSkillButton(const Node &battle)
{
	const MainRole *hero = the<Game>().getMainRole();
	for(int slot = EventType::eAtkSkill1; hero && slot <= EventType::eAtkSkill5; slot++)
		if(const auto skill = hero->getSkillInfoFromSlot(slot);
		   skill && skill->id == the<GuideManager>().get_guide_skill_id())
			return findByName(battle, "btnSkill" + std::to_string(slot - EventType::eAtkSkill1 + 1));
	return nullptr;
}

Dialog *findDialog(const std::string &screen)
{
	const DialogUI *it = the<Screens>().findScreen(screen);
	return it && it->isBuilt() ? it->dialog() : nullptr;
}

Node *findScreenNode(const std::string &screen)
{
	if(screen == TOWN || screen == BATTLE)
		return the<Huds>().at(screen == TOWN ? HudKind::town : HudKind::fighting);
	return screen == ALERT ? currentAlert() : screen == TIP ? the<TipsManager>().currentPanel() : findDialog(screen);
}
}

// Whether a dialog is still closing. It blocks every touch until it is removed.
static bool isAnyDialogClosing()
{
	const auto all = the<Theatre>().stage()->children();
	return std::any_of(all.begin(), all.end(), [](Node *it) { return dynamic_cast<Dialog *>(it); });
}

bool isScreenInFront(const std::string &screen)
{
	const Node *tip = the<TipsManager>().currentPanel();
	if(screen == TIP || (tip && tip->isOnStage())) // a tip may have been removed together with its scene
		return screen == TIP && tip;
	if(screen == ALERT || currentAlert())
		return screen == ALERT && currentAlert();
	const auto open = the<UIMgr>().getShowingDlgs();
	if(open.empty())
		return (screen == TOWN || screen == BATTLE) && findScreenNode(screen) && !isAnyDialogClosing();
	return open.back()->isShow() && open.back() == findDialog(screen);
}

bool isDialogOpen(const std::string &screen)
{
	const Dialog *dialog = findDialog(screen);
	return dialog && dialog->isShow();
}

Node *findControl(const GuideStep &step)
{
	const Node *root = step.screen.empty() ? nullptr : findScreenNode(step.screen);
	if(!root)
		return nullptr;
	if(step.control == "@newSkill")
		return findNewSkillButton(*root);
	if(step.control[0] == '@')
		return the<Screens>().findScreen(step.screen)->findTutorialTarget(step.control.substr(1));
	const auto words = split(step.control, " ");
	Node *node = findByName(*root, words[0]);
	return node && words.size() > 1 ? findByNumber(*node, std::stoi(words[1])) : node;
}

Rect getControlArea(const Node &control)
{
	const Rect own = control.bounds();
	if(own.width > 0 && own.height > 0)
		return control.transformToWorld().apply(own);
	Rect all;
	for(const Node *child : control.children())
		if(const Rect its = child->visible() ? getControlArea(*child) : Rect(); its.width > 0)
			all = all.width > 0 ? all.unite(its) : its;
	return all;
}
