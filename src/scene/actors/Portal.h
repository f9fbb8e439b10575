#pragma once
#include "battle/fighter/Obj.h"
#include <set>

class MainRole;
struct PortalRow;

// An exit. It leads the hero to another scene, to the choice of barriers or to the next map; escorted NPCs flee through
// portals of their own. Except for those to the next map, portals only work after the hero has stood outside of them,
// so that he isn't sent back on arrival.
class Portal : public Obj {
public:
	static std::shared_ptr<Portal> create(int id);
	Portal(int id, const PortalRow *row);

	void initSceneConfig(bool killAllMon) { mNPCEscapeAndWin = !killAllMon; }
	int getPortalType() const;
	bool getNPCEscapeAndWin() const { return mNPCEscapeAndWin; } // an escape wins the battle
	bool isPointPickPortal(Vec2 point) const { return getBoundingBox().contains(point); }
	Rect getBoundingBox() const override; // centred on the portal's position
	void open() { closed = false; } // works even if the hero already stands in it

	void step(double dt) override;

private:
	void letFlee(MainRole &hero);
	void enterPortal(MainRole &hero);
	void arrive();

	const PortalRow *const row; // null for an unknown id; then the portal does nothing
	bool mNPCEscapeAndWin = true, closed = true;
	std::set<ObjId> mNPCEscaped;
};
