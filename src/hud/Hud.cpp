/*
 * Loads a HUD's layout, fits its blocks to the screen and attaches its root, and replaces the
 * hero's portrait on demand.
 */
#include "hud/Hud.h"
#include "engine/Sprite.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"

Hud::Hud(const std::string &layout, Layout::Handlers handlers) : form(Layout::load(layout, std::move(handlers)))
{
	scaleBlocksToScreen(*form->root());
	add(form->root());
}

void Hud::updateMainRoleHeadImg()
{
	const auto &role = the<RoleController>();
	const MainRole *hero = the<Game>().getMainRole(); // null between two scenes
	const std::string portraitFile =
		hero ? hero->getPortraitFile() : getRolePortraitFiles(role.get_career(), role.get_gender()).head;

	Node &place = node("nodeRoleHead");
	// The old portrait goes first, so an empty file name leaves the place blank.
	place.removeChildren();
	if(!portraitFile.empty())
		place.addNew<Sprite>(portraitFile).stretchTo(HEAD_SIZE);
}
