#pragma once
#include "core/Event.h"
#include <memory>
#include <string>

class Act;
class Mount;
class Obj;

inline constexpr EventName<Mount &> ON_MOUNT_SUCCESS{"ON_MOUNT_SUCCESS"};

// Combines a rider and his mount. The mount's body is attached to the rider's node and carries the rider's body on its
// bone "seat", so both move and face the same way. The mount performs no acts of its own meanwhile: its body plays the
// animations that match the rider's acts.
class Riding {
public:
	explicit Riding(Obj &rider) : rider(rider) {}

	// Returns false if the rider already has a mount, or while a body loads. In the latter case he mounts once both
	// have loaded.
	bool onMount(std::shared_ptr<Mount> newMount);
	std::shared_ptr<Mount> offMount(); // returns the current mount, if any; also cancels one that is still loading
	Mount *mount() const { return currentMount.get(); }
	bool isMountPending() const { return pending != nullptr; }
	bool isPendingMount(const Mount &candidate) const { return pending.get() == &candidate; }

	bool mountIfBodiesLoaded(); // call when either body has loaded; returns whether the rider has mounted
	// Returns the rider's version of an animation, such as "runRide".
	std::string addMountSuffix(const std::string &movement) const;
	void playMountMovement(const Act &riderAct);

private:
	void attachBodies();
	void setFacing(bool left);
	void resumeWalk();

	Obj &rider;
	std::shared_ptr<Mount> currentMount, pending;
};
