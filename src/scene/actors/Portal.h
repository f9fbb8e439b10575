#pragma once
#include "battle/fighter/Obj.h"
#include <set>

class MainRole;
struct PortalRow;

// A way out. The hero goes through one to another scene, to the choice of barriers or to the next map; people whom he
// escorts flee through theirs. One for the hero opens only when he has stood outside of it, so nobody falls through the
// one by which he came.
class Portal : public Obj {
public:
	static std::shared_ptr<Portal> create(int id);
	Portal(int id, const PortalRow *row);

	void initSceneConfig(bool killAllMon) { mNPCEscapeAndWin = !killAllMon; }
	int getPortalType() const;
	bool getNPCEscapeAndWin() const { return mNPCEscapeAndWin; } // an escape wins the battle
	bool isPointPickPortal(Vec2 point) const { return getBoundingBox().contains(point); }
	Rect getBoundingBox() const override; // round its place
	void open() { closed = false; } // also for who stands in it already

	void step(double dt) override;

private:
	void letFlee(MainRole &hero);
	void enterPortal(MainRole &hero);
	void arrive();

	const PortalRow *const row; // null for an unknown one: nobody goes through
	bool mNPCEscapeAndWin = true, closed = true;
	std::set<ObjId> mNPCEscaped;
};
