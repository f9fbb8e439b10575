/*
 * Finds the scene object under a touch and answers taps in town by the object's type; other types
 * than NPCs and players are ignored.
 */
#include "hud/ObjTouch.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerTips.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

void onObjLayerTouch(const Touch &touch, const Node &layer, const std::vector<Obj *> &objs)
{
	// Objects are tested in the layer's coordinates, while the event passes on the screen
	// position.
	const Vec2 point = layer.worldToLocal(touch.at);
	for(Obj *obj : objs)
		if(obj->IsContainPoint(point))
			return the<Event>().Trigger(ON_OBJ_TOUCH, *obj, touch.at);
}

void onTownObjTapped(const Obj &obj)
{
	if(obj.getType() == ObjType::eNPC) {
		if(MainRole *hero = the<Scene>().hero())
			hero->path.autoFindPath({.autoFindPathType = AutoFindPathType::ePosition, .position = obj.position()});
		return;
	}
	if(obj.getType() != ObjType::eRole || the<Screens>().findScreen("DailyTaskUI"))
		return;
	const DATA_SCENE_USER *player = the<SceneController>().getOtherRoleInfo(obj.getInstID());
	// Without data about the player, or while the player's figure is hidden, the tap does nothing.
	if(player && obj.visible())
		showPlayerActions(*player);
}
