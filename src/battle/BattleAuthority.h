#pragma once
#include "engine/Geometry.h"

class Obj;
struct SkillMoveLevelRow;
struct Throw;

// Who decides a battle. The fight asks it before it changes what counts, and tells it what others have to follow; so
// nothing else in battle/ and scene/ knows whether a server takes part. This one is the client's own battle.
//
//	client's own   decides, tells nobody
//	mirrored       does not decide: the server's messages do; tells the server what the hero does
//	host           decides, tells the clients everything
class BattleAuthority {
public:
	virtual ~BattleAuthority() = default;

	// Life, floats, summons, waves and drops.
	virtual bool decides() const { return true; }
	virtual bool isShared() const { return false; } // by several runs, each with a screen of its own or none
	virtual bool deathsTakeTime() const { return true; } // to be shown, before somebody is gone
	virtual bool dropsGoToHero() const { return decides(); } // by themselves, in time

	virtual void walked(const Obj &, Vec2 /*velocity*/) {}
	virtual void stood(const Obj &) {}
	virtual void heldUp(const Obj &) {} // on its walk, by what only its own screen may show
	virtual void launched(const Obj &, const SkillMoveLevelRow &) {}
	virtual void lifeChanged(const Obj &) {}
	virtual void pushed(const Obj &, const Obj & /*by*/, Vec2 /*offset*/, double /*seconds*/) {}
	virtual void thrownUp(const Obj &, const Throw &) {}
	virtual void summoned(const Obj &, const Obj & /*by*/) {}
	virtual void tappedTo(const Obj &, int /*level*/) {} // of a skill that grows with taps
	virtual void pickedUp(const Obj & /*by*/, const Obj & /*item*/) {}
	virtual void areaCleared() {}
	virtual void left(const Obj &) {} // ran out of the scene
	virtual void jumpedIn(const Obj &, Vec2 /*from*/, Vec2 /*to*/) {}
	virtual void added(const Obj &) {} // a monster of the map, or one that was hidden in another
	virtual void revived(const Obj &) {}
	virtual void dropped(const Obj & /*item*/) {}
};
