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
template <class Fits> Node *seen(const Node &in, const Fits &fits)
{
	for(Node *child : in.children()) {
		if(!child->visible())
			continue;
		if(fits(*child))
			return child;
		if(Node *below = seen(*child, fits))
			return below;
	}
	return nullptr;
}

Node *named(const Node &in, const std::string &name)
{
	return seen(in, [&](const Node &it) { return it.name == name; });
}

// Returns a row if the node contains a list, otherwise the node with this tag.
Node *numbered(const Node &in, int number)
{
	for(Node *child : in.children())
		if(auto *list = dynamic_cast<ListView *>(child))
			return list->get_item(number);
	return seen(in, [&](const Node &it) { return it.tag == number; });
}

// The button of the skill that the player has just learnt.
Node *newSkill(const Node &battle)
{
	const MainRole *hero = the<Game>().getMainRole();
	for(int slot = EventType::eAtkSkill1; hero && slot <= EventType::eAtkSkill5; slot++)
		if(const auto skill = hero->getSkillInfoFromSlot(slot);
		   skill && skill->id == the<GuideManager>().get_guide_skill_id())
			return named(battle, "btnSkill" + std::to_string(slot - EventType::eAtkSkill1 + 1));
	return nullptr;
}

Dialog *dialogOf(const std::string &screen)
{
	const DialogUI *it = the<Screens>().findScreen(screen);
	return it && it->isBuilt() ? it->dialog() : nullptr;
}

Node *standing(const std::string &screen)
{
	if(screen == TOWN || screen == BATTLE)
		return the<Huds>().at(screen == TOWN ? HudKind::town : HudKind::fighting);
	return screen == ALERT ? currentAlert() : screen == TIP ? the<TipsManager>().currentPanel() : dialogOf(screen);
}
}

// Whether a dialog is still closing. It blocks every touch until it is removed.
static bool anyCloses()
{
	const auto all = the<Theatre>().stage()->children();
	return std::any_of(all.begin(), all.end(), [](Node *it) { return dynamic_cast<Dialog *>(it); });
}

bool isInFront(const std::string &screen)
{
	const Node *tip = the<TipsManager>().currentPanel();
	if(screen == TIP || (tip && tip->isOnStage())) // a tip may have been removed together with its scene
		return screen == TIP && tip;
	if(screen == ALERT || currentAlert())
		return screen == ALERT && currentAlert();
	const auto open = the<UIMgr>().getShowingDlgs();
	if(open.empty())
		return (screen == TOWN || screen == BATTLE) && standing(screen) && !anyCloses();
	return open.back()->isShow() && open.back() == dialogOf(screen);
}

bool isOpen(const std::string &screen)
{
	const Dialog *dialog = dialogOf(screen);
	return dialog && dialog->isShow();
}

Node *controlOf(const GuideStep &step)
{
	const Node *root = step.screen.empty() ? nullptr : standing(step.screen);
	if(!root)
		return nullptr;
	if(step.control == "@newSkill")
		return newSkill(*root);
	if(step.control[0] == '@')
		return the<Screens>().findScreen(step.screen)->findTutorialTarget(step.control.substr(1));
	const auto words = split(step.control, " ");
	Node *node = named(*root, words[0]);
	return node && words.size() > 1 ? numbered(*node, std::stoi(words[1])) : node;
}

Rect placeOf(const Node &control)
{
	const Rect own = control.bounds();
	if(own.width > 0 && own.height > 0)
		return control.toWorld().apply(own);
	Rect all;
	for(const Node *child : control.children())
		if(const Rect its = child->visible() ? placeOf(*child) : Rect(); its.width > 0)
			all = all.width > 0 ? all.unite(its) : its;
	return all;
}
