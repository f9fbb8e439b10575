/*
 * Sends the hero's actions to the game server as messages and chooses which authority a scene type
 * gets. Calls about other objects are ignored, so followers and monsters cause no reports.
 * RemoteAuthority adds its own reports to the walking and stopping ones that it inherits from
 * OnlineAuthority.
 */
#include "scene/Authorities.h"
#include "battle/fighter/Obj.h"
#include "config/tables/SkillCfg.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/SceneEntry.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"

namespace {
bool isHero(const Obj &obj)
{
	return obj.getType() == ObjType::eMainRole;
}
}

void OnlineAuthority::onWalk(const Obj &obj, Vec2 velocity)
{
	// The casts drop fractions: an x of 120.7 would be sent as 120.
	if(isHero(obj))
		the<GameSocket>().send(ReportWalkVelocity{.x = int16_t(obj.position().x),
												  .y = int16_t(obj.position().y),
												  .speed_x = int16_t(velocity.x),
												  .speed_y = int16_t(velocity.y)});
}

void OnlineAuthority::onStop(const Obj &obj)
{
	if(isHero(obj))
		the<GameSocket>().send(ReportWalkStopped{.x = int16_t(obj.position().x), .y = int16_t(obj.position().y)});
}

void RemoteAuthority::onWalkInterrupted(const Obj &obj)
{
	onWalk(obj, {}); // reports zero velocity, or other players would see the hero run on
}

// Skills in a story before the battle aren't reported.
void RemoteAuthority::onSkillMoveLaunched(const Obj &obj, const SkillMoveLevelRow &move)
{
	if(!isHero(obj) || !the<SceneEntry>().isEnterSceneCompleted())
		return;
	const auto place = the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&move);
	the<GameSocket>().send(ReportSkillMoveLaunched{.dir = !obj.isFaceLeft(),
												   .skill_id = place.skillId,
												   .skill_lv = int16_t(place.level),
												   .posture_index = uint8_t(place.step)});
}

void RemoteAuthority::onItemPickedUp(const Obj &by, const Obj &item)
{
	if(isHero(by))
		the<GameSocket>().send(PickUpItem{by.getInstID(), item.getInstID()});
}

std::shared_ptr<BattleAuthority> createAuthority(int sceneType)
{
	// Towns come first, so neither the scene's table nor its feature can give them another
	// authority.
	if(sceneType == SceneType::stTown)
		return std::make_shared<OnlineAuthority>();
	// Both conditions are needed. If `serverDecides` is true but the feature leaves the battle to
	// the client, the scene gets the plain BattleAuthority, without the reports above.
	const bool isDecidedByServer =
		sceneKind(sceneType).serverDecides && !the<SceneFeatures>().getFeature(sceneType).isBattleDecidedByClient();
	if(isDecidedByServer)
		return std::make_shared<RemoteAuthority>();
	return std::make_shared<BattleAuthority>();
}
