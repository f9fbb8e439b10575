#include "features/duel/Rival.h"
#include "features/skill/SkillController.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/RoleBrain.h"

std::shared_ptr<Role> addCopyToScene(const Rival &rival)
{
	constexpr double ESCAPE_DISTANCE = 300; // how far the copy steps aside after each attack
	auto &scene = the<Scene>();
	DATA_SCENE_USER copyData = rival;
	if(scene.findObj(copyData.player_id)) // true for a copy of the player's own hero, whose id is taken
		copyData.player_id = scene.reserveId(ObjType::eRole);

	the<SkillController>().setOtherRoleSkillInfoList(copyData.player_id, rival.skills);
	const auto copy = the<SceneController>().createOtherRole(copyData);
	if(copyData.battle_attr)
		copy->calcPlayerProp(*copyData.battle_attr);
	copy->ai().mEscDistAfterAtk = ESCAPE_DISTANCE;
	copy->ai().mAISelectRandomSkill = true;

	scene.objJoinScene(copy);
	copy->keepInArea(); // some starting places are above the walkable area
	copy->interruptAndStand();
	return copy;
}
