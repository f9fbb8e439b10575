#pragma once
#include "battle/fighter/Obj.h"

struct MountRow;

// An animal to ride on, see Riding. It stands in the scene by itself, so it is there when its rider gets off.
class Mount : public Obj {
public:
	static std::shared_ptr<Mount> create(int id); // one without a row has no body
	explicit Mount(const MountRow &row);

	const std::string &getMovementSuffix() const; // of its rider's movements
	void setShaking(bool on) { shaking = on; } // while it runs for miles
	void step(double dt) override;
	void carry(Obj &rider); // joins his scene and takes him up

	// For Riding
	void setRider(Obj &to);
	void leftBehind(const Obj &by); // where he got off

protected:
	void initAfterResLoaded() override;
	void leave() override;

private:
	Obj *rider() const;

	const MountRow &row;
	std::weak_ptr<Node> riderNode;
	bool taken = false, shaking = false;
	Deadline bump;
};
