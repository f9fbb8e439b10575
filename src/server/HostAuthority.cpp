/*
 * Turns what happens in the host's battle into messages for the clients. Each handler filters
 * first: walks and skills go out only for fighters that the host moves, while life, pushes and
 * throws need a fighter whose id the clients know too. It then copies the values into a message
 * for sendToClients, with positions and velocities cut to whole 16-bit numbers. ServerLogic
 * installs the object in the Scene and sets `quiet` while it starts a walk that was reported to
 * it.
 */
#include "server/HostAuthority.h"
#include "battle/fighter/Acts.h"
#include "config/tables/SkillCfg.h"
#include "scene/Game.h"
#include "scene/SceneKind.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Monster.h"
#include "server/ServerLogic.h"
#include "server/ServerSocket.h"

namespace {
// Whether the host reports this fighter's movements. Players report their own.
bool isMovedByHost(const Obj &obj)
{
	if(obj.getType() == ObjType::eMonster)
		return true;
	// A hero counts only after onHandPlayerToAI has set the flag; until then his own client
	// reports his walks and skills.
	return obj.getType() == ObjType::eRole && const_cast<Obj &>(obj).attachedData<Hosted>().mSyncWalkFlag;
}

// Monsters and players have the same ids on the host and on the clients. Other objects don't.
bool isKnownToAll(const Obj &obj)
{
	return obj.getType() == ObjType::eMonster || obj.getType() == ObjType::eRole;
}

std::optional<DATA_MAP_AREA> getActionArea(const Obj &obj)
{
	if(!obj.actArea)
		return {};
	const Rect &area = *obj.actArea;
	return DATA_MAP_AREA{int16_t(area.x), int16_t(area.y), int16_t(area.width), int16_t(area.height)};
}

// Serves both onMonsterAdded and onRevived. Nothing is sent while the scene is still being set up;
// clients get the monsters created then from a BattleSnapshot, which contains every monster in the
// scene.
template <ServerMessage M> void sendMonster(const Obj &obj)
{
	const auto *monster = dynamic_cast<const Monster *>(&obj);
	if(monster && the<ServerLogic>().isSceneReady())
		sendToClients(M{.scene_id = the<ServerLogic>().getSceneId(),
						.mon = to_data_scene_mon(*monster),
						.area = getActionArea(obj),
						.mon_init_config = getMonsterInitConfig(*monster)});
}
}

void HostAuthority::onWalk(const Obj &obj, Vec2 velocity)
{
	if(quiet || !isMovedByHost(obj))
		return;
	// Fractions are cut off, not rounded: a velocity of (12.7, -3.9) goes out as (12, -3). An
	// interrupted walk also ends up here, with velocity zero.
	const Vec2 position = obj.position();
	sendToClients(WalkVelocityChanged{obj.getInstID(), int16_t(position.x), int16_t(position.y), int16_t(velocity.x),
									  int16_t(velocity.y)});
}

void HostAuthority::onStop(const Obj &obj)
{
	if(!quiet && isMovedByHost(obj))
		sendToClients(WalkStopped{obj.getInstID(), int16_t(obj.position().x), int16_t(obj.position().y)});
}

void HostAuthority::onSkillMoveLaunched(const Obj &obj, const SkillMoveLevelRow &move)
{
	if(!isMovedByHost(obj))
		return;
	// The row is translated back into skill id, level and step, the same three values with which
	// startRemoteSkillAttack repeats a client's skill on the host.
	const auto movePlace = the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&move);
	sendToClients(SkillMoveLaunched{.scene_id = the<ServerLogic>().getSceneId(),
									.instance_id = obj.getInstID(),
									.dir = !obj.isFaceLeft(),
									.skill_id = movePlace.skillId,
									.skill_lv = int16_t(movePlace.level),
									.posture_index = uint8_t(movePlace.step)});
}

void HostAuthority::onLifeChanged(const Obj &obj)
{
	// With 0.4 points left the clients get 1; they get 0 or less only for a dead fighter.
	if(isKnownToAll(obj))
		sendToClients(FighterLifeChanged{.instance_type = uint8_t(obj.getType()),
										 .instance_id = obj.getInstID(),
										 // Rounded up, since a fighter with half a point is still alive.
										 .hp = int64_t(std::ceil(obj.attr.hp)),
										 .hp_lim = int64_t(obj.attr.hpLim)});
}

void HostAuthority::onPushed(const Obj &obj, const Obj &by, Vec2 offset, double seconds)
{
	if(!isKnownToAll(obj) || the<ServerLogic>().getSceneType() == SceneType::stWorldBoss)
		return;
	const Vec2 position = obj.position();
	sendToClients(FighterPushedBack{.instance_id = obj.getInstID(),
									.src_obj_id = by.getInstID().lower32Bits(),
									.x = int16_t(position.x),
									.y = int16_t(position.y),
									.distX = int16_t(offset.x),
									.distY = int16_t(offset.y),
									.time = int16_t(seconds)});
}

void HostAuthority::onThrownUp(const Obj &obj, const Throw &how)
{
	if(!isKnownToAll(obj))
		return;
	const Vec2 position = obj.position();
	sendToClients(FighterThrownUp{.scene_id = the<ServerLogic>().getSceneId(),
								  .instance_id = obj.getInstID(),
								  .x = int16_t(position.x),
								  .y = int16_t(position.y),
								  .time = int16_t(how.riseSeconds),
								  .height = int16_t(how.height),
								  .move = int16_t(how.horizontalDistance),
								  .dir = !obj.isFaceLeft()});
}

void HostAuthority::onSummoned(const Obj &obj, const Obj &by)
{
	// Summoned objects of other classes are not reported. An absent action area becomes a default
	// DATA_MAP_AREA here, whereas sendMonster leaves it empty.
	if(const auto *monster = dynamic_cast<const Monster *>(&obj))
		sendToClients(MonsterSummoned{.scene_id = the<ServerLogic>().getSceneId(),
									  .originator_id = by.getInstID().lower32Bits(),
									  .mon_info = to_data_scene_mon(*monster),
									  .area = getActionArea(obj).value_or(DATA_MAP_AREA())});
}

void HostAuthority::onAreaCleared()
{
	// ServerLogic::checkAreaPassed reports a passed area with a message of its own,
	// HostedAreaCleared, whatever the kind of scene.
	if(sceneKind(the<ServerLogic>().getSceneType()).serverClearsAreas)
		sendToClients(AreaCleared{the<ServerLogic>().getSceneId()});
}

void HostAuthority::onLeftScene(const Obj &obj)
{
	// A drop leaves without this message; ServerLogic::collect sends ItemPickedUp for it instead.
	if(isKnownToAll(obj))
		sendToClients(ObjectLeftScene{the<ServerLogic>().getSceneId(), obj.getInstID()});
}

void HostAuthority::onJumpedIn(const Obj &obj, Vec2 from, Vec2 to)
{
	if(isKnownToAll(obj))
		sendToClients(MonsterJumpedIn{the<ServerLogic>().getSceneId(), obj.getInstID(), int16_t(from.x),
									  int16_t(from.y), int16_t(to.x), int16_t(to.y)});
}

void HostAuthority::onMonsterAdded(const Obj &obj)
{
	sendMonster<MonsterAddedToScene>(obj);
}

void HostAuthority::onRevived(const Obj &obj)
{
	sendMonster<MonsterRevived>(obj);
}

void HostAuthority::onItemDropped(const Obj &obj)
{
	const auto *item = dynamic_cast<const DropItem *>(&obj);
	if(!item)
		return;
	const PickUp &reward = item->getRewardItem();
	// The id is the host's own; ServerLogic::collect names the same one when the drop is picked
	// up.
	sendToClients(ItemDropped{.scene_id = the<ServerLogic>().getSceneId(),
							  .instance_id = obj.getInstID(),
							  .reward_item = {uint8_t(reward.type), reward.num, reward.goods_id},
							  .x = int16_t(obj.position().x),
							  .y = int16_t(obj.position().y)});
}
