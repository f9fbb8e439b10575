/*
 * Puts riders on mounts and checks what the pair shares: speed, movements, facing and figure. A
 * ride begins with riding.onMount, at once if both figures are loaded and otherwise when the later
 * one has loaded. It ends through offMount, the rider's death or the mount leaving the scene, and
 * each figure then has to return to its own node.
 */
#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "config/tables/MountCfg.h"
#include "scene/actors/Mount.h"

using enum ObjState::Value;

class RidingTest : public FightTest {
protected:
	static constexpr int HORSE = 2, RIDER = 3;

	RidingTest()
	{
		addFigureResource(HORSE, {{"stand", 0}, {"run", 0}, {"hurt", 0.2}},
						  "orient=0"); // the horse is drawn facing left
		// The movements ending in "Ride" are the ones used on a mount. There is deliberately none
		// for "hurtToStand", so a rider must skip that step after a hit.
		addFigureResource(RIDER, {{"stand", 0},
								  {"standRide", 0},
								  {"run", 0},
								  {"runRide", 0},
								  {"hurtRide", 0.2},
								  {"hurtToStand", 0.3},
								  {"collapse", 0.5},
								  {"hurtFloat", 0},
								  {"hurtFall", 0},
								  {"hurtLand", 0.3},
								  {"lay", 0}});
		row.id = 7;
		row.res_id = HORSE;
		row.speed = 600;
		// Appended to the rider's movement names: "stand" becomes "standRide".
		row.movement_suffix = "Ride";
	}
	template <class T> std::shared_ptr<T> placeInScene(std::shared_ptr<T> fighter)
	{
		fighter->setPosition(300, 20);
		scene.objJoinScene(fighter);
		return fighter;
	}
	std::shared_ptr<Mount> addHorse() { return placeInScene(std::make_shared<Mount>(row)); }
	std::shared_ptr<Obj> addRider()
	{
		const auto rider = placeInScene(std::make_shared<Obj>(RIDER, ObjType::eMonster));
		rider->attr = plainAttributes(100);
		rider->mSpeed = 200;
		return rider;
	}
	MountRow row;
};

TEST_F(RidingTest, RiderAndMountMoveTogether)
{
	const auto hero = addRider();
	const auto mount = addHorse();
	hero->turnRight();
	// One unit above the place where horse and rider both stand, inside the area where the horse
	// can be tapped.
	const Vec2 start = hero->position() + Vec2{0, 1};
	EXPECT_TRUE(mount->IsContainPoint(start));
	EXPECT_TRUE(hero->riding.onMount(mount));
	EXPECT_FALSE(hero->riding.onMount(addHorse())); // the hero already has a mount
	EXPECT_FALSE(hero->isFaceLeft());
	EXPECT_EQ(currentMovement(*hero), "standRide");
	EXPECT_EQ(hero->calcBeAtkRect().width, 60); // the width of the mount

	hero->walkTo({900, 20});
	run(0.5);
	// The mount's speed of 600 counts: 300 + 0.5 * 600. With his own 200 he would only be at 400.
	EXPECT_NEAR(hero->position().x, 600, 1);
	EXPECT_EQ(currentMovement(*hero), "runRide");
	EXPECT_EQ(currentMovement(*mount), "run");
	EXPECT_FALSE(mount->IsContainPoint(start)) << "others who stand there can be tapped";

	// A rider can't be thrown into the air, so the call is refused and leaves him mounted.
	EXPECT_FALSE(hero->floatFly({.riseSeconds = 0.2, .height = 100}));
	hero->flinch("1", {}, 0);
	EXPECT_EQ(currentMovement(*hero), "hurtRide");
	run(0.3);
	EXPECT_EQ(currentMovement(*hero), "standRide"); // a rider has no movement for getting back on his feet

	EXPECT_EQ(hero->riding.offMount(), mount);
	EXPECT_FALSE(hero->isFaceLeft());
	EXPECT_EQ(currentMovement(*hero), "stand");
	EXPECT_EQ(hero->getArmature()->parent(), hero.get());
	EXPECT_EQ(mount->getArmature()->parent(), mount.get());
	EXPECT_EQ(mount->position(), hero->position());
	EXPECT_EQ(hero->getCurSpeed(), 200);
}

TEST_F(RidingTest, DyingRiderIsThrownOffAndTheMountRunsAway)
{
	const auto bandit = addRider();
	const auto mount = addHorse();
	auto &hero = addFighter(ObjType::eRole, {100, 20});
	bandit->riding.onMount(mount);
	// The damage equals his 100 hit points. The dismount happens within this call, as the checks
	// below run before any time passes.
	bandit->beAtk({hero, HitType::eNormal, 100});
	EXPECT_EQ(bandit->getState(), eFLOAT);
	EXPECT_EQ(bandit->riding.mount(), nullptr);
	EXPECT_EQ(mount->getState(), eWALK);
	run(5);
	EXPECT_EQ(bandit->scene(), nullptr);
	EXPECT_EQ(mount->scene(), nullptr);
}

// The figure that loads last starts the ride. A mount whose rider no longer waits is removed.
TEST_F(RidingTest, HeroMountsOnceHeAndTheMountHaveLoaded)
{
	const auto hero = std::make_shared<Obj>(RIDER, ObjType::eRole);
	const auto mount = std::make_shared<Mount>(row), lateMount = std::make_shared<Mount>(row);
	// The refusal is only for now: the wish to ride is remembered and fulfilled by the last
	// loadNow.
	EXPECT_FALSE(hero->riding.onMount(mount));
	mount->loadNow();
	EXPECT_FALSE(hero->riding.mount());
	hero->loadNow();
	EXPECT_EQ(hero->riding.mount(), mount.get());

	hero->riding.offMount();
	hero->riding.onMount(lateMount);
	// Cancels the pending ride, so the mount finds nobody waiting when it loads.
	hero->riding.offMount();
	lateMount->loadNow();
	EXPECT_FALSE(hero->riding.mount());
	EXPECT_TRUE(lateMount->isPendingRemove());
}

TEST_F(RidingTest, WalkContinuesOnTheMountOnceItHasLoaded)
{
	const auto hero = addRider();
	const auto mount = std::make_shared<Mount>(row);
	std::vector<Ended> ends;
	hero->riding.onMount(mount);
	hero->walkTo({900, 20}, [&](Ended end) { ends.push_back(end); });
	run(0.5);
	// After 0.5 s on foot he is at 400. The remaining 500 take about 0.83 s at the mount's speed,
	// while on foot he would only reach 600 in the next second.
	mount->loadNow();
	EXPECT_EQ(currentMovement(*hero), "runRide");
	run(1);
	EXPECT_EQ(hero->position(), (Vec2{900, 20}));
	// Mounting must not end the walk, or the callback would report a second, earlier end.
	EXPECT_EQ(ends, std::vector{Ended::done});
}

TEST_F(RidingTest, RiderIsDismountedWhenTheMountLeavesTheScene)
{
	const auto rider = addRider();
	rider->riding.onMount(addHorse());
	scene.objLeaveScene(*rider->riding.mount());
	EXPECT_EQ(rider->riding.mount(), nullptr);
	// If the figure were left on the mount's node, it would vanish together with the mount.
	EXPECT_EQ(rider->getArmature()->parent(), rider.get());
}
