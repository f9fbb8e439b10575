#include "features/arena/ArenaDuel.h"
#include "config/tables/MountCfg.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/brains/RoleBrain.h"
#include "scene/map/MapView.h"
#include <utility>

namespace {
// The length of the arena. The fighters start at the height Y, at a distance of FROM_ENDS from its ends.
constexpr float LENGTH = 4032, FROM_ENDS = 100, Y = 150;
constexpr int COMMON_MOUNT = 42000803; // ridden by fighters without a mount of their own
constexpr double STEPS_ASIDE = 300; // how far a fighter moves away after each attack
constexpr double A_MOMENT = 0.2; // seconds before the fighters mount, and between checks whether the mounts have loaded

Rival makeDefender(const SCMD23001 &accepted)
{
	Rival rival = createRival(accepted);
	rival.battle_attr->forceLim = rival.battle_attr->force; // starts with full force
	rival.x = LENGTH - FROM_ENDS;
	rival.y = Y;
	return rival;
}

// A spear fighter gets 5% more life against a fan fighter.
void strengthenSpearFighter(Role &spear, const Role &fan)
{
	constexpr double MORE = 1.05;
	if(spear.mCareer != Career::eSpear || fan.mCareer != Career::eFefan)
		return;
	spear.attr.hp = spear.attr.hpLim = std::floor(spear.attr.hpLim * MORE);
	spear.updateHpDisplay();
}

int entranceMount(int own)
{
	return the<MountCfg>().getMountById(own) ? own : COMMON_MOUNT;
}

// A joystick without input, so that the player can't move the hero.
struct IdleStick : JsEventIntf {};
}

ArenaDuel::ArenaDuel(const SCMD23001 &accepted)
	: CopyDuel(makeDefender(accepted), sceneKind(SceneType::stArena).life, nullptr), opponentRank(accepted.rank),
	  key(accepted.cipher_key), mountId(accepted.defender_mount_id)
{
}

// The player can't leave the arena. So if the server's result gets lost, the fight ends after a timeout.
void ArenaDuel::sendResult(bool won)
{
	constexpr double PATIENCE = 15;
	the<GameSocket>().send(CCMD23002{key, uint8_t(won ? 1 : 2)});
	leaveWithoutResultAfter(PATIENCE);
}

void ArenaDuel::preloadFighters(ObjMgr &preloads)
{
	CopyDuel::preloadFighters(preloads);
	for(const int mount : {the<RoleController>().get_mount_id(), mountId})
		if(const MountRow *row = the<MountCfg>().getMountById(entranceMount(mount)))
			preloads.requestArmCache(row->res_id);
}

void ArenaDuel::onHeroEntered()
{
	MainRole &hero = *the<Scene>().hero();
	hero.setPosition({FROM_ENDS, Y});
	hero.listenJoystick(the<IdleStick>());
	the<Huds>().setFightingUIVisible(false);
	CopyDuel::onHeroEntered();
}

// ---------------------------------------------------------------- the fighters ride in

// Leaves the arena if a fighter is missing, since the server may remove either one at any time.
bool ArenaDuel::leaveIfAlone()
{
	if(the<Scene>().hero() && opponent())
		return false;
	leave();
	return true;
}

void ArenaDuel::prepareFight(Call then)
{
	if(leaveIfAlone())
		return;
	MainRole &hero = *the<Scene>().hero();
	Role &other = *opponent();
	hero.ai().mEscDistAfterAtk = STEPS_ASIDE;
	hero.ai().mAISelectRandomSkill = true;
	strengthenSpearFighter(hero, other);
	strengthenSpearFighter(other, hero);
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = &other});
	onDismounted = std::move(then);
	the<Scene>().callLater(A_MOMENT, whileAlive(*this, [this] { mountFighters(); }));
}

ArenaDuel::Call ArenaDuel::afterTwoCalls(Call onDone)
{
	return [left = std::make_shared<int>(2), onDone = whileAlive(*this, std::move(onDone))] {
		if(--*left == 0)
			onDone();
	};
}

void ArenaDuel::mountFighters()
{
	if(leaveIfAlone())
		return;
	const auto seat = [](Role &rider, int mount) { the<SceneController>().load_mount(rider, entranceMount(mount)); };
	seat(*the<Scene>().hero(), the<RoleController>().get_mount_id());
	seat(*opponent(), mountId);
	rideWhenMountsLoaded();
}

// Waits until the mounts have loaded. If the server removes a mount meanwhile, its rider walks in.
void ArenaDuel::rideWhenMountsLoaded()
{
	if(leaveIfAlone())
		return;
	if(!the<Scene>().hero()->riding.isMountPending() && !opponent()->riding.isMountPending())
		return rideToMiddle();
	the<Scene>().callLater(A_MOMENT, whileAlive(*this, [this] { rideWhenMountsLoaded(); }));
}

// Both fighters stop a quarter of the screen away from the middle.
void ArenaDuel::rideToMiddle()
{
	const float apart = the<Scene>().visibleRect.width / 4;
	const auto arrived = afterTwoCalls([this] { dismountFighters(); });
	the<Scene>().hero()->walkTo({LENGTH / 2 - apart, Y}, [=](Ended) { arrived(); });
	opponent()->walkTo({LENGTH / 2 + apart, Y}, [=](Ended) { arrived(); });
}

// Both fighters jump off, and their mounts run on.
void ArenaDuel::dismountFighters()
{
	if(leaveIfAlone())
		return;
	constexpr float HIGH = 300, DOWN = 50;
	const auto stands = afterTwoCalls(std::exchange(onDismounted, {}));
	for(Role *rider : {static_cast<Role *>(the<Scene>().hero()), opponent()}) {
		if(const auto mount = rider->riding.offMount())
			mount->rushOut();
		rider->jump(HIGH, rider->position() - Vec2{0, DOWN}, [=](Ended) { stands(); });
	}
}

// ---------------------------------------------------------------- the fight

// Hits don't interrupt the skills of either fighter.
void ArenaDuel::startFight()
{
	if(leaveIfAlone())
		return;
	MainRole &hero = *the<Scene>().hero();
	hero.superBodyOverride = opponent()->superBodyOverride = true;
	hero.AIStart();
	CopyDuel::startFight();
}
