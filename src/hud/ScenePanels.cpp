/*
 * Applies the settings of one scene kind to the chat box and the two buttons, which are later
 * swapped so that the visible one offers the opposite of the current state.
 */
#include "hud/ScenePanels.h"
#include "engine/Runtime.h"
#include "features/chat/LatestChat.h"
#include "hud/Hud.h"
#include "scene/SceneController.h"
#include "scene/SceneKind.h"

ScenePanels::ScenePanels(Hud &hud, int sceneType) : hud(hud)
{
	const SceneKind &kind = sceneKind(sceneType);
	hud.node("btnHideOther").setVisible(kind.mayHideOthers);
	// Other players start out visible, so there is nothing to show again yet.
	hud.node("btnShowOther").setVisible(false);
	hud.node("nodeChatBox").setVisible(kind.chat);
	if(kind.chat)
		hud.node("nodeChat").addNew<LatestChat>(hud.node("nodeChat").size());
}

void ScenePanels::setOtherPlayersHidden(bool hidden)
{
	the<SceneController>().setOtherRoleVisible(!hidden);
	hud.node("btnHideOther").setVisible(!hidden);
	hud.node("btnShowOther").setVisible(hidden);
}
