#pragma once
#include "engine/Geometry.h"

class Obj;
struct SkillMoveLevelRow;
struct Throw;

// Decides whether this client or a server controls a battle. Code in battle/ and scene/ asks it before changing the
// state of the battle and reports events to it, so that nothing else has to know whether a server takes part.
//
//	BattleAuthority   a battle on this client only: decides, and sends no messages
//	RemoteAuthority   the server decides: reports what the hero does, and follows the server's messages
//	HostAuthority     a battle host: decides, and reports everything to the clients
class BattleAuthority {
public:
	virtual ~BattleAuthority() = default;

	// Whether this program decides about life, floats, summons, waves and drops. Otherwise a server does.
	virtual bool isBattleDecidedHere() const { return true; }
	virtual bool isBattleShared() const { return false; } // other clients or a battle host simulate the same battle
	virtual bool playsDeathAnimations() const { return true; } // if false, defeated fighters disappear at once
	virtual bool dropsFlyToHero() const { return isBattleDecidedHere(); } // dropped items fly to the hero after a while

	virtual void onWalk(const Obj &, Vec2 /*velocity*/) {}
	virtual void onStop(const Obj &) {}
	virtual void onWalkInterrupted(const Obj &) {} // for example by a hit
	virtual void onSkillMoveLaunched(const Obj &, const SkillMoveLevelRow &) {}
	virtual void onLifeChanged(const Obj &) {}
	virtual void onPushed(const Obj &, const Obj & /*by*/, Vec2 /*offset*/, double /*seconds*/) {}
	virtual void onThrownUp(const Obj &, const Throw &) {}
	virtual void onSummoned(const Obj &, const Obj & /*by*/) {}
	virtual void onItemPickedUp(const Obj & /*by*/, const Obj & /*item*/) {}
	virtual void onAreaCleared() {}
	virtual void onLeftScene(const Obj &) {} // the fighter ran out of the scene
	virtual void onJumpedIn(const Obj &, Vec2 /*from*/, Vec2 /*to*/) {}
	virtual void onMonsterAdded(const Obj &) {} // a monster of the map, or one that appears when another dies
	virtual void onRevived(const Obj &) {}
	virtual void onItemDropped(const Obj & /*item*/) {}
};
