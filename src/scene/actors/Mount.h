#pragma once
#include "battle/fighter/Obj.h"

struct MountRow;

// An animal to ride on, see Riding. It is a scene object of its own, so it is still there when its rider gets off.
class Mount : public Obj {
public:
	static std::shared_ptr<Mount> create(int id); // if the table lacks this id, the mount is invisible
	explicit Mount(const MountRow &row);

	const std::string &getMovementSuffix() const; // appended to the names of the rider's animations
	void setShaking(bool on) { shaking = on; } // random bumps, for runs on a loop map
	void step(double dt) override;
	void joinSceneWithRider(Obj &rider); // adds the mount to the rider's scene, and the rider mounts it
	// False while the mount is ridden: its body is with the rider then, but this object stays where the ride began.
	bool IsContainPoint(Vec2 point) const override { return !hasRider && Obj::IsContainPoint(point); }

	// Called by Riding, a member of the rider
	void setRider(Obj &newRider);
	void onRiderDismounted(const Obj &oldRider);

protected:
	void initAfterResLoaded() override;
	void onLeaveScene() override;

private:
	Obj *getRider() const;

	const MountRow &row;
	std::weak_ptr<Node> riderNode;
	bool hasRider = false; // stays true if the rider is destroyed, so that the mount leaves when it has loaded
	bool shaking = false;
	Deadline bump;
};
