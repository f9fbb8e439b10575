#pragma once
#include "core/Event.h"
#include <memory>
#include <string>

class Act;
class Mount;
class Obj;

inline constexpr EventName<Mount &> ON_MOUNT_SUCCESS{"ON_MOUNT_SUCCESS"};

// A rider and his mount as one. The mount's body hangs on the rider's place and carries his own on its "seat", so both
// move and face alike. The mount itself does nothing meanwhile: its body plays along with what the rider does.
class Riding {
public:
	explicit Riding(Obj &rider) : rider(rider) {}

	// False when he rides already, and while a body loads: then he gets on as soon as both are there.
	bool onMount(std::shared_ptr<Mount> to);
	std::shared_ptr<Mount> offMount(); // or no longer waits for one; returns the one he was on
	Mount *mount() const { return under.get(); }
	bool waits() const { return pending != nullptr; }
	bool waitsFor(const Mount &which) const { return pending.get() == &which; }

	bool bodyLoaded(); // his own or his mount's; whether he is on it now
	std::string movement(const std::string &name) const; // as he plays it: "runRide"
	void playAlong(const Act &act);

private:
	void carry();
	void face(bool left);
	void goOn();

	Obj &rider;
	std::shared_ptr<Mount> under, pending;
};
