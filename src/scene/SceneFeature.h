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

// How a mode of play joins: what it does in the scenes of its kinds beyond their rows in SceneKind.cpp, so that a new
// one touches neither the runner of the game nor a HUD. It is the mode's controller, one for the whole run, or a Bout,
// a new one for each fight:
//
//	the<SceneFeatures>().enter({SceneType::stCopy}, *this);
//	the<SceneFeatures>().enter<RingDuel>({SceneType::stRing}, accepted); // the server's answer to a challenge
//	the<SceneFeatures>().onReturn(ReturnTo::ring, {SceneType::stRing}, [] { RingUI::showDlg(); });
class SceneFeature {
public:
	virtual ~SceneFeature() = default;

	virtual void entered() {} // the hero stands there
	virtual void strengthen(MainRole &) {} // at entry, after his values were taken afresh
	virtual void preload(ObjMgr &) {} // the lights and effects of opponents and team mates
	virtual void addPanels(Hud &) {}
	virtual void waveCame() {}
	virtual void inNextArea() {}
	virtual ObjId leader() { return {}; } // who gets what is picked up for all
	virtual TimeLimit timeLimit() { return {}; } // in which it must be won; its clock starts with the fight
	virtual bool laterMap() { return false; } // of the same barrier: followers, values and time stay
	virtual bool keepsValues() { return laterMap(); } // the hero's, from the map before
	virtual bool getsReady() { return true; } // a sign shows before the fight, if the kind has one
	virtual bool isLastMap() { return false; } // of the barrier: whoever clears it has won
	virtual bool decidesHere() { return false; } // although its row says the server: a robot's duel
	virtual void won() {} // no area is left
	virtual void heroDied() {} // the common way of defeat follows, if the kind takes it
	// Answers whether the mode sees to it itself. Otherwise the common way is taken.
	virtual bool askToLeave() { return false; }

	// How a fight of it ends on the common screens, which DungeonResultUI::showDlg and BattleCourse::showDefeat open.
	virtual Victory victory(); // what it has brought
	virtual void victorySeen() {} // the server may be told
	virtual void goOn(); // from there: back to town
	virtual bool advises() { return true; } // after a defeat, what would make the player stronger
};

// Who reopens the screen that the player left for a battle, in this order.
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
	using MakeBout = std::function<std::shared_ptr<SceneFeature>()>; // or null, when nothing is known of a fight

	void enter(Kinds kinds, SceneFeature &feature);
	void enter(Kinds kinds, MakeBout make);
	// A Fight of each challenge that the server has accepted, which uses it up; the same anew for whom it lets back in.
	template <class Fight, class Accepted, class... More>
	void enter(Kinds kinds, std::optional<Accepted> &accepted, More &...more)
	{
		enter(kinds, [&, last = std::optional<Accepted>()]() mutable -> std::shared_ptr<SceneFeature> {
			if(accepted || !isBack)
				last = std::exchange(accepted, std::nullopt);
			return last ? std::make_shared<Fight>(*last, more...) : nullptr;
		});
	}
	SceneFeature &of(int sceneType); // one that does nothing beyond the common, when no mode has entered itself
	SceneFeature &here(); // of the scene in which the player is
	// The fight that is on, for the messages that are meant for it: null unless it is one of these.
	template <class T> T *current() const { return dynamic_cast<T *>(bout.get()); }
	// For a screen that may outlast it.
	template <class T> std::shared_ptr<T> held() const { return std::dynamic_pointer_cast<T>(bout); }
	void letIn(int sceneType); // the server lets the player into such a scene

	// What is done whenever he is back in town; or only when he has been in a scene of these kinds since.
	void onReturn(int place, std::function<void()> reopen) { onReturn(place, {}, std::move(reopen)); }
	void onReturn(int place, Kinds from, std::function<void()> reopen);
	void returnedToTown();

private:
	struct Return {
		std::function<void()> reopen;
		std::set<int> from; // empty for any
	};
	std::map<int, SceneFeature *> features; // services of the same run
	std::map<int, MakeBout> makers;
	std::map<int, Return> returns;
	std::set<int> visited; // since the last town
	std::shared_ptr<SceneFeature> bout;
	int boutType = 0; // of the last fight, until he has left it: whose line was cut may be let in again
	bool isBack = false; // he is let into that one once more
	Subscription cut;
	SceneFeature common;
};
