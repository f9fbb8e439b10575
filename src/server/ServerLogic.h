#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include "scene/actors/Monster.h"
#include "server/HostAuthority.h"
#include "server/SceneRules.h"

class DropItem;
class Role;

inline constexpr EventName<DropItem &, Role *> ON_REMOTE_DROP_ITEM_COLLECTED{"ON_REMOTE_DROP_ITEM_COLLECTED"};
inline constexpr EventName<> ON_REMOTE_PASS_DUNGEON{"ON_REMOTE_PASS_DUNGEON"}; // all monsters of the dungeon are dead

// Runs the battle of a BattleHost: creates the scene, adds the players, and tells the clients what they can't decide
// themselves. A host keeps the same scene as long as it runs.
class ServerLogic {
public:
	void init();
	void update(double dt); // must be called every frame

	ObjId getSceneId() const { return sceneId; } // 0 until the scene is created
	int getSceneType() const; // a SceneType
	// Whether the scene is complete. Monsters that were added before aren't reported to the clients.
	bool isReady() const { return ready; }

	void collect(DropItem &item, Role *by); // `by` is null if nobody picked up the item
	DATA_SCENE_USER to_data_scene_user(Role &role) const;

private:
	template <class M> void listen(void (ServerLogic::*to)(const M &));
	void create(const CCMD12601 &asked);
	void join(const CCMD12602 &who);
	void snapshot(const CCMD12600 &asked);
	void handToAI(const CCMD12605 &who);
	void switchBrains(const CCMD12607 &on);
	void add(const CCMD12006 &who);
	void live(const CCMD12012 &life);
	void goToNextArea(const CCMD12014 &);
	void pickUp(const CCMD12025 &what);
	void beAttacked(Obj &attacker, Obj &victim, double damage);
	void monsterDied(Monster &monster);
	void checkPassed();

	ObjId sceneId;
	bool ready = false, areaPassed = false;
	std::map<ObjId, DATA_SCENE_USER> looks; // data about the appearance of all players who ever joined
	std::shared_ptr<HostAuthority> authority;
	std::unique_ptr<SceneRules> rules;
	Subscription hits, deaths;
};

DATA_SCENE_MON to_data_scene_mon(const Monster &monster);
// The monster's initial settings from the map. Empty for monsters that the map didn't place.
std::optional<DATA_MON_INIT_CONFIG> initConfigOf(const Monster &monster);

// The fighter to blame for an attack. For a bullet, this is the shooter.
struct Killer {
	ObjType::Value type;
	ObjId id;
};
Killer whoIs(const Obj &attacker);
