#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "hud/Huds.h"
#include "net/ObjId.h"
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <utility>

class Hud;
class MainRole;
class ObjMgr;
struct Victory;

// The interface between a mode of play and the game. It covers what the mode's rows in SceneKind.cpp can't describe, so
// that a new mode changes neither Game nor a HUD. It is implemented by the mode's controller, which exists all the
// time, or by a Bout, which is created for each fight:
//
//	the<SceneFeatures>().registerMode({SceneType::stCopy}, *this);
//	the<SceneFeatures>().registerMode<RingDuel>({SceneType::stRing}, accepted); // the server's answer to a challenge
//	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::ring, {SceneType::stRing}, [] { RingUI::showDlg(); });
class SceneFeature {
public:
	virtual ~SceneFeature() = default;

	virtual void onHeroEntered() {}
	// Called when the hero enters, after his values were reset: the mode can change them.
	virtual void adjustHeroAttributes(MainRole & /*hero*/) {}
	virtual void preloadFighters(ObjMgr & /*preloads*/) {} // preloads the attack effects of opponents and teammates
	virtual void addHudPanels(Hud & /*hud*/) {}
	virtual void onWaveStarted() {}
	virtual void onNextAreaEntered() {}
	virtual ObjId getTeamLeader() { return {}; } // the player who receives what is picked up for the whole team
	virtual TimeLimit getTimeLimit() { return {}; } // time limit for winning, counted from the start of the fight
	// Whether this map follows another one of the same barrier (campaign level). Then followers, values and time limit
	// are kept.
	virtual bool continuesPreviousMap() { return false; }
	// Whether the hero keeps his values from the previous map.
	virtual bool keepsHeroAttributes() { return continuesPreviousMap(); }
	virtual bool showsReadySign() { return true; } // shows a sign before the fight, if the SceneKind has one
	virtual bool isLastMap() { return false; } // clearing this map wins the battle, since no other map follows
	// This client decides the battle in spite of SceneKind::serverDecides, for duels against robots.
	virtual bool isBattleDecidedByClient() { return false; }
	virtual void onLastAreaCleared() {}
	virtual void onHeroDied() {} // called before the usual defeat, which doesn't follow if SceneKind::ownDefeat is set
	// Returns true if the mode asks the player itself. Otherwise the usual question appears.
	virtual bool askWhetherToLeave() { return false; }

	// The functions below are called by the common result screens, which DungeonResultUI::showDlg opens after a victory
	// and BattleOutcome::showDefeat after a defeat.

	virtual Victory getVictoryRewards();
	virtual void onVictoryScreenSeen() {} // the player has seen the result, so the mode may report it to the server
	virtual void leaveAfterResult(); // called when the player closes the result; usually returns to town
	virtual bool showsAdviceAfterDefeat() { return true; } // whether the defeat screen suggests ways to become stronger
};

// Modes that reopen their screen when the player returns to town. If several do, their screens open one after another
// in this order.
namespace ReturnTo {
enum Place : int {
	arena = 1,
	eliteDungeon,
	teamDungeon,
	guardBarrier,
	demonResult,
	pvp,
	mars,
	team3v3,
	dungeon,
	tower,
	ring,
	campWar,
	expDungeon,
	expedition,
	rich,
	trial,
	abyss
};
}

class SceneFeatures {
public:
	SceneFeatures();
	~SceneFeatures();

	using Kinds = std::initializer_list<SceneType::Value>;
	using MakeBout = std::function<std::shared_ptr<SceneFeature>()>; // returns null if the mode has no fight waiting

	void registerMode(Kinds kinds, SceneFeature &feature);
	void registerMode(Kinds kinds, MakeBout make);
	// Creates a `Fight` for each challenge that the server has accepted, and clears `acceptedChallenge`. A player who
	// reconnects gets a new `Fight` for the same challenge.
	template <class Fight, class Accepted, class... More>
	void registerMode(Kinds kinds, std::optional<Accepted> &acceptedChallenge, More &...more)
	{
		registerMode(kinds, [&, last = std::optional<Accepted>()]() mutable -> std::shared_ptr<SceneFeature> {
			if(acceptedChallenge || !isSameFightAgain)
				last = std::exchange(acceptedChallenge, std::nullopt);
			return last ? std::make_shared<Fight>(*last, more...) : nullptr;
		});
	}
	// The mode for this type of scene. If none is registered, the result is a SceneFeature that does nothing.
	SceneFeature &getFeature(int sceneType);
	SceneFeature &getCurrentFeature();
	// The current fight if it is a `T`, else null. For messages that only concern such a fight.
	template <class T> T *getCurrentBout() const { return dynamic_cast<T *>(bout.get()); }
	// Like getCurrentBout, but keeps the fight alive, for screens that may stay open after its end.
	template <class T> std::shared_ptr<T> getSharedBout() const { return std::dynamic_pointer_cast<T>(bout); }
	void createBout(int sceneType); // call when the server lets the player into a scene of this type

	// Registers a callback for the player's return to town. With a list of kinds, it is only called if he was in such a
	// scene since his last visit to a town.
	void reopenOnReturnToTown(int order, std::function<void()> reopen)
	{
		reopenOnReturnToTown(order, {}, std::move(reopen));
	}
	void reopenOnReturnToTown(int order, Kinds fromKinds, std::function<void()> reopen);
	void onReturnedToTown();

private:
	struct Return {
		std::function<void()> reopen;
		std::set<int> from; // types of scenes from which the player returns; empty for all types
	};
	std::map<int, SceneFeature *> features; // not owned, since controllers exist as long as this object
	std::map<int, MakeBout> boutMakers;
	std::map<int, Return> returns;
	std::set<int> visited; // types of the scenes that the player has entered since his last visit to a town
	std::shared_ptr<SceneFeature> bout;
	// Scene type of the last fight; kept after a lost connection, since the player may be let in again.
	int boutType = 0;
	bool isSameFightAgain = false; // the player was let into the same kind of fight again
	Subscription disconnectSubscription;
	SceneFeature defaultFeature;
};
