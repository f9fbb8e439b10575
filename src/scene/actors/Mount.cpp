#include "scene/actors/Mount.h"
#include "config/tables/MountCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "scene/Scene.h"

namespace {
const MountRow NO_ROW;
}

std::shared_ptr<Mount> Mount::create(int id)
{
	const MountRow *row = the<MountCfg>().getMountById(id);
	return std::make_shared<Mount>(row ? *row : NO_ROW);
}

Mount::Mount(const MountRow &row) : Obj(row.res_id, ObjType::eMount), row(row)
{
	mTpltID = row.id;
	mSpeed = row.speed;
	beAtkRect = {float(-mRes.mBoundingBoxX / 2), 0, float(mRes.mBoundingBoxX), float(mRes.mBoundingBoxY)};
	attr.hp = 1;
}

void Mount::joinSceneWithRider(Obj &rider)
{
	setPosition(rider.position());
	rider.scene()->objJoinScene(std::static_pointer_cast<Obj>(shared_from_this()));
	rider.riding.onMount(std::static_pointer_cast<Mount>(shared_from_this()));
}

const std::string &Mount::getMovementSuffix() const
{
	return row.movement_suffix;
}

void Mount::setRider(Obj &newRider)
{
	riderNode = newRider.weak_from_this();
	hasRider = true;
}

Obj *Mount::getRider() const
{
	return static_cast<Obj *>(riderNode.lock().get());
}

void Mount::onRiderDismounted(const Obj &oldRider)
{
	riderNode.reset();
	hasRider = false;
	setPosition(oldRider.position());
	followOrient(oldRider);
	interruptAndStand();
}

void Mount::initAfterResLoaded()
{
	Obj::initAfterResLoaded();
	if(Armature *body = getArmature())
		body->onFrameEvent = whileAlive(*this, [this](const std::string &event) {
			const Obj *on = getRider();
			if(event == "onfloor" && on && on->getType() == ObjType::eMainRole)
				the<SoundManager>().playEffect("sound/ui/clip_clop.mp3");
		});
	if(!hasRider)
		return;
	if(Obj *on = getRider(); on && on->riding.isPendingMount(*this))
		on->riding.mountIfBodiesLoaded();
	else // the rider has left, or no longer waits for this mount
		removeSelf();
}

// When a mount leaves the scene, its rider gets off. Only the hero keeps his mount from scene to scene.
void Mount::onLeaveScene()
{
	Obj::onLeaveScene();
	cclog("mount cleanup handler called");
	Obj *on = getRider();
	// The rider may have changed to another mount while this one was loading.
	if(on && on->getType() != ObjType::eMainRole && (on->riding.mount() == this || on->riding.isPendingMount(*this))) {
		cclog("run offMount");
		on->riding.offMount();
	}
}

// Adds random bumps if `setShaking` was called.
void Mount::step(double dt)
{
	constexpr int CALM = 80; // percentage of frames without a new bump
	constexpr double LONGEST = 0.3;
	constexpr int HIGHEST = 10;
	Obj::step(dt);
	if(!shaking || bump.isRunning())
		return;
	if(getCurrentFloatingHeight() > 0)
		return setCurrentFloatingHeight(0);
	auto &chance = the<ShowRandom>();
	if(chance.fromOneTo(100) <= CALM)
		return;
	bump.ensureSecondsLeft(LONGEST * chance.zeroToOne());
	setCurrentFloatingHeight(chance.fromOneTo(HIGHEST));
}
