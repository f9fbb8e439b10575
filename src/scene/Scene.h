#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include "engine/Signal.h"
#include "net/ObjId.h"
#include "scene/map/Areas.h"
#include <map>
#include <set>

class BattleAuthority;
class BattleShow;
class MainRole;
class Monster;
class Obj;
class TargetFilters;
struct BattleEvent;

// The objects of a scene by id, and the areas of its map. The game has one scene, the<Scene>(). Screens that
// demonstrate skills create their own, and so do tests.
class Scene {
public:
	Scene();
	~Scene();

	Areas areas;
	std::shared_ptr<BattleAuthority> authority; // never null
	BattleShow *show = nullptr; // displays the scene; null on a battle host
	Signal<const BattleEvent &> events; // from all objects in the scene
	bool paused = false, playsStory = false; // paused: objects don't act; playsStory: nobody can be hit
	// Idle animations of characters: `onGuard` is a fighting stance, for barriers (campaign levels); `runsInPlace` is
	// running on the spot, for loop maps that move below the characters. After a change, call `interruptAndStand()` on
	// the objects.
	bool onGuard = false, runsInPlace = false;
	// Whether monsters outside of the current area act as well. They do in all map modes except eNormal, and in scenes
	// where the server decides when an area is cleared.
	bool awakeEverywhere = false;
	// The part of the map on the screen. A battle host has no screen, so the value stays at the beginning of the map.
	Rect visibleRect{0, 0, DESIGN_RESOLUTION.width, DESIGN_RESOLUTION.height};

	// One frame of the fight: all objects act once, in ascending or descending order of their ids. Then objects that
	// are marked for removal leave. During this call, objects may join or leave, and the game may be paused.
	void step(double dt);
	// Calls `call` after some seconds of the fight's time. Use this for anything that affects the fight, never an
	// engine timer or action.
	void callLater(double seconds, std::function<void()> call);

	// An object without an id gets a free one. If another object already has the new object's id, that other object
	// gets a different id, since the new object's id may come from the server.
	void objJoinScene(std::shared_ptr<Obj> obj);
	void objLeaveScene(Obj &obj);
	void clear(); // also drops pending `callLater` calls
	// Call once a frame: destroys objects that have left the scene. Until then, running code may still use them.
	void destroyRemovedObjs();

	// Reserves an id for an object that joins later. Monsters of a map get theirs in the order of the map's list, so
	// that the ids are the same on the host and on all clients.
	ObjId reserveId(ObjType::Value type);

	MainRole *hero() const; // null if the player's hero isn't in this scene, as on a battle host
	Obj *findObj(ObjId id) const;
	std::vector<Obj *> getObjs() const; // a copy, sorted by id
	std::vector<Obj *> findObjsByType(ObjType::Value type) const;
	std::vector<Obj *> enemiesOf(const Obj &obj) const; // living enemies in the current area
	std::vector<Obj *> getAreaObjsByType(ObjType::Value type) const;
	// The monsters that have to be defeated to clear the current area, including those still on their way in. Monsters
	// that get revived or are frozen don't count.
	std::vector<Monster *> getAreaMonsters(bool onlyLiving = false) const;
	int areaMonsterNum() const { return int(getAreaMonsters().size()); }
	void startMonAI(); // starts the AI of monsters that fight, unless a server decides the battle
	void stopMonAI();
	void freezeAllMons(bool onlyRevive = false);
	void clearAllReviveMons(float fromX); // monsters that would be revived run away from this x
	std::vector<Obj *> getAttackObjsByArea(const Obj &attacker, const Rect &rect, TargetFilters filters) const;

private:
	friend class Obj;
	// Only objects of class Monster. In tests, objects of other classes may have the type eMonster, too.
	std::vector<Monster *> monsters() const;
	std::vector<Monster *> monstersExceptNonLiving() const; // without lifeless objects such as chests
	bool isInactive(const Obj &obj) const;
	void reviveMonsters();
	void insertObj(std::shared_ptr<Obj> obj);
	void changeId(Obj &obj, ObjId newId);

	std::set<ObjId> reserved;
	std::map<ObjId, std::shared_ptr<Obj>> objs;
	std::vector<std::shared_ptr<Obj>> removedObjs;
	double time = 0;
	uint32_t frames = 0;
	std::multimap<double, std::function<void()>> delayed; // the callbacks of `callLater`, by the time of their call
	int lastMonsterId, lastOtherId; // the last ids that `reserveId` has returned
};
