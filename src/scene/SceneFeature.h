#pragma once
#include "core/Enums.h"
#include "hud/Huds.h"
#include "net/ObjId.h"
#include <functional>
#include <map>

class Hud;
class MainRole;
class ObjMgr;

// How a mode of play joins: what it does in the scenes of its kinds beyond their rows in SceneKind.cpp. Its controller
// is one and enters itself at the start, so neither the runner of the game nor a HUD knows any mode.
//
//	class TowerController : public SceneFeature
//	void TowerController::start()
//	{
//		the<SceneFeatures>().enter({SceneType::stTower}, *this);
//		the<SceneFeatures>().onReturn(ReturnTo::tower, [this] { check_return_to_tower(); });
class SceneFeature {
public:
	virtual ~SceneFeature() = default;

	virtual void strengthen(MainRole &) {} // at entry, after his values were taken afresh
	virtual void preload(ObjMgr &) {}	   // the lights and effects of opponents and team mates
	virtual void addPanels(Hud &) {}
	virtual void waveCame() {}
	virtual void inNextArea() {}
	virtual bool hidesOthers() { return false; }	  // the player doesn't want to see what they do
	virtual ObjId leader() { return {}; }			  // who gets what is picked up for all
	virtual TimeLimit timeLimit() { return {}; }	  // in which it must be won; its clock starts with the fight
	virtual bool laterMap() { return false; }		  // of the same barrier: followers, values and time stay
	virtual bool keepsValues() { return laterMap(); } // the hero's, from the map before
	virtual bool getsReady() { return true; }		  // a sign shows before the fight, if the kind has one
	virtual bool isLastMap() { return false; }		  // of the barrier: whoever clears it has won
	virtual bool decidesHere() { return false; }	  // although its row says the server: a robot's duel
	virtual void won() {}							  // no area is left
	virtual void heroDied() {}						  // the common way of defeat follows, if the kind takes it
	// Answers whether the mode sees to it itself. Otherwise the common way is taken.
	virtual bool askToLeave() { return false; }
};

// Who reopens the screen that the player left for a battle, in this order.
namespace ReturnTo {
enum Place : int {
	arena = 1,
	eliteDungeon,
	teamDungeon,
	guardBarrier,
	demonEffect,
	demonResult,
	pvp,
	mars,
	team3v3,
	dungeon,
	qiecuo,
	friends,
	tower,
	ring,
	campWar,
	expDungeon,
	expedition,
	rich,
	trial,
	packSpecial // unless the team dungeon's screen came back
};
}

class SceneFeatures {
public:
	void enter(std::initializer_list<SceneType::Value> kinds, SceneFeature &feature);
	SceneFeature &of(int sceneType); // one that does nothing beyond the common, when no mode has entered itself

	void onReturn(int place, std::function<void()> reopen) { returns[place] = std::move(reopen); }
	void returnedToTown();

private:
	std::map<int, SceneFeature *> features; // services of the same run
	std::map<int, std::function<void()>> returns;
	SceneFeature common;
};
