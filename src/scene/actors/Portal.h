#pragma once
#include "battle/fighter/Obj.h"
#include <set>

class MainRole;
struct PortalRow;

// An exit. It leads the hero to another scene, to the screen where the player chooses a barrier (campaign level), or to
// the next map. Escorted NPCs flee through portals of their own. Portals to the next map work at once. All others only
// work after the hero has stood outside of them, so that he isn't sent back on arrival.
class Portal : public Obj {
public:
	static std::shared_ptr<Portal> create(int id);
	Portal(int id, const PortalRow *row);

	void initSceneConfig(bool killAllMon) { mNPCEscapeAndWin = !killAllMon; }
	int getPortalType() const;
	// Whether the area is won when the escorted NPCs have fled through this portal. Otherwise, the monsters have to be
	// defeated.
	bool getNPCEscapeAndWin() const { return mNPCEscapeAndWin; }
	bool isPointPickPortal(Vec2 point) const { return getBoundingBox().contains(point); }
	Rect getBoundingBox() const override; // centred on the portal's position
	void open() { closed = false; } // opens the portal at once, even if the hero already stands in it

	void step(double dt) override;

private:
	void letEscortedNpcsFlee(MainRole &hero);
	void enterPortal(MainRole &hero);
	void transportHero();

	const PortalRow *const row; // null for an unknown id; then the portal does nothing
	bool mNPCEscapeAndWin = true, closed = true;
	std::set<ObjId> mNPCEscaped;
};
