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
			const Obj *rider = getRider();
			if(event == "onfloor" && rider && rider->getType() == ObjType::eMainRole)
				the<SoundManager>().playEffect("sound/ui/clip_clop.mp3");
		});

	if(!hasRider)
		return;
	Obj *rider = getRider();
	if(rider && rider->riding.isPendingMount(*this))
		rider->riding.mountIfBodiesLoaded();
	else // the rider has left, or no longer waits for this mount
		removeSelf();
}

// When a mount leaves the scene, its rider gets off. Only the hero keeps his mount from scene to scene.
void Mount::onLeaveScene()
{
	Obj::onLeaveScene();
	cclog("mount cleanup handler called");
	Obj *rider = getRider();
	if(!rider || rider->getType() == ObjType::eMainRole)
		return;
	// The rider may have changed to another mount while this one was loading.
	const bool isStillHisMount = rider->riding.mount() == this || rider->riding.isPendingMount(*this);
	if(isStillHisMount) {
		cclog("run offMount");
		rider->riding.offMount();
	}
}

// Adds random bumps if `setShaking` was called.
void Mount::step(double dt)
{
	constexpr int CALM_PERCENT = 80; // of the frames have no new bump
	constexpr double MAX_BUMP_SECONDS = 0.3;
	constexpr int MAX_BUMP_HEIGHT = 10;
	Obj::step(dt);
	if(!shaking || bump.isRunning())
		return;
	if(getCurrentFloatingHeight() > 0)
		return setCurrentFloatingHeight(0);

	auto &random = the<ShowRandom>();
	if(random.fromOneTo(100) <= CALM_PERCENT)
		return;
	bump.ensureSecondsLeft(MAX_BUMP_SECONDS * random.zeroToOne());
	setCurrentFloatingHeight(random.fromOneTo(MAX_BUMP_HEIGHT));
}
