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
// The fighters start at the height START_Y, at a distance of START_MARGIN from the arena's ends.
constexpr float ARENA_LENGTH = 4032, START_MARGIN = 100, START_Y = 150;
constexpr double MOUNT_DELAY = 0.2; // seconds before the fighters mount, and between checks if the mounts have loaded

Rival makeDefender(const ArenaOpponentChallenged &accepted)
{
	Rival rival = createRival(accepted);
	rival.battle_attr->forceLim = rival.battle_attr->force; // starts with full force
	rival.x = ARENA_LENGTH - START_MARGIN;
	rival.y = START_Y;
	return rival;
}

// A spear fighter gets 5% more life against a fan fighter.
void strengthenSpearFighter(Role &spear, const Role &fan)
{
	constexpr double LIFE_FACTOR = 1.05;
	if(spear.mCareer != Career::eSpear || fan.mCareer != Career::eFefan)
		return;
	spear.attr.hp = spear.attr.hpLim = std::floor(spear.attr.hpLim * LIFE_FACTOR);
	spear.updateHpDisplay();
}

// Fighters without a mount of their own ride a common one.
int chooseMount(int ownMount)
{
	constexpr int COMMON_MOUNT = 42000803;
	return the<MountCfg>().getMountById(ownMount) ? ownMount : COMMON_MOUNT;
}

// Where the fighter's ride ends: a quarter of the screen away from the middle.
Vec2 getEndOfRide(const Role &fighter)
{
	const float distance = the<Scene>().visibleRect.width / 4;
	const bool isHero = fighter.getType() == ObjType::eMainRole;
	return {ARENA_LENGTH / 2 + (isHero ? -distance : distance), START_Y};
}

// A joystick without input, so that the player can't move the hero.
struct IdleStick : JsEventIntf {};
}

ArenaDuel::ArenaDuel(const ArenaOpponentChallenged &accepted)
	: CopyDuel(makeDefender(accepted), sceneKind(SceneType::stArena).life, nullptr), opponentRank(accepted.rank),
	  key(accepted.cipher_key), mountId(accepted.defender_mount_id)
{
}

// The player can't leave the arena. So if the server's result gets lost, the fight ends after a timeout.
void ArenaDuel::sendResult(bool won)
{
	constexpr double TIMEOUT_SECONDS = 15;
	constexpr uint8_t WON = 1, LOST = 2;
	the<GameSocket>().send(ReportArenaFight{key, won ? WON : LOST});
	leaveWithoutResultAfter(TIMEOUT_SECONDS);
}

void ArenaDuel::preloadFighters(ObjMgr &preloads)
{
	CopyDuel::preloadFighters(preloads);
	for(const int mount : {the<RoleController>().get_mount_id(), mountId})
		if(const MountRow *row = the<MountCfg>().getMountById(chooseMount(mount)))
			preloads.requestArmCache(row->res_id);
}

void ArenaDuel::onHeroEntered()
{
	MainRole &hero = *the<Scene>().hero();
	hero.setPosition({START_MARGIN, START_Y});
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

void ArenaDuel::prepareFight(Call onReady)
{
	constexpr double ESCAPE_DISTANCE = 300; // how far the hero moves away after each attack
	if(leaveIfAlone())
		return;

	MainRole &hero = *the<Scene>().hero();
	Role &rivalRole = *opponent();
	hero.ai().mEscDistAfterAtk = ESCAPE_DISTANCE;
	hero.ai().mAISelectRandomSkill = true;
	strengthenSpearFighter(hero, rivalRole);
	strengthenSpearFighter(rivalRole, hero);

	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = &rivalRole});
	onDismounted = std::move(onReady);
	the<Scene>().callLater(MOUNT_DELAY, whileAlive(*this, [this] { mountFighters(); }));
}

ArenaDuel::Call ArenaDuel::afterTwoCalls(Call onDone)
{
	return [remainingCalls = std::make_shared<int>(2), onDone = whileAlive(*this, std::move(onDone))] {
		(*remainingCalls)--;
		if(*remainingCalls == 0)
			onDone();
	};
}

void ArenaDuel::mountFighters()
{
	if(leaveIfAlone())
		return;
	const int heroMount = the<RoleController>().get_mount_id(), opponentMount = mountId;
	the<SceneController>().load_mount(*the<Scene>().hero(), chooseMount(heroMount));
	the<SceneController>().load_mount(*opponent(), chooseMount(opponentMount));
	rideWhenMountsLoaded();
}

// Waits until the mounts have loaded. If the server removes a mount meanwhile, its rider walks in.
void ArenaDuel::rideWhenMountsLoaded()
{
	if(leaveIfAlone())
		return;
	const bool isLoading = the<Scene>().hero()->riding.isMountPending() || opponent()->riding.isMountPending();
	if(isLoading)
		the<Scene>().callLater(MOUNT_DELAY, whileAlive(*this, [this] { rideWhenMountsLoaded(); }));
	else
		rideToMiddle();
}

// Both fighters dismount as soon as the hero has arrived, but ride for at least two seconds.
void ArenaDuel::rideToMiddle()
{
	constexpr double MIN_SECONDS = 2;
	MainRole &hero = *the<Scene>().hero();
	const auto onReady = afterTwoCalls([this] { dismountFighters(); });
	hero.walkTo(getEndOfRide(hero), [=](Ended) { onReady(); });
	opponent()->walkTo(getEndOfRide(*opponent()));
	the<Scene>().callLater(MIN_SECONDS, onReady);
}

// Both fighters jump off, and their mounts run on. An opponent on a slow mount hasn't arrived yet, so he jumps further.
void ArenaDuel::dismountFighters()
{
	if(leaveIfAlone())
		return;

	constexpr float JUMP_HEIGHT = 300;
	constexpr Vec2 LANDING_OFFSET{0, -50};
	const auto onLanded = afterTwoCalls(std::exchange(onDismounted, {}));
	for(Role *rider : {static_cast<Role *>(the<Scene>().hero()), opponent()}) {
		if(const auto mount = rider->riding.offMount())
			mount->rushOut();
		rider->jump(JUMP_HEIGHT, getEndOfRide(*rider) + LANDING_OFFSET, [=](Ended) { onLanded(); });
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
