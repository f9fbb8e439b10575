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

// Everything that stands in a scene, by its id, and the ground on which it stands. The game has one, the<Scene>();
// a screen that shows skills makes its own, and so does a test.
class Scene {
public:
	Scene();
	~Scene();

	Areas areas;
	std::shared_ptr<BattleAuthority> authority; // never null
	BattleShow *show = nullptr; // for whom it is drawn; a host has none
	Signal<const BattleEvent &> events; // of all who stand in it
	bool paused = false, playsStory = false; // nobody acts; nobody is hit
	// What people do who stand there: in a barrier heroes keep their guard up; in a loop, which passes below them,
	// everybody runs on. Whoever changes it lets them `standNow()`.
	bool onGuard = false, runsOn = false;
	// Monsters of other areas sleep, unless the ground moves or a server wakes them.
	bool awakeEverywhere = false;
	// The part of the map on the screen. Nobody looks at a host's: it stays where the map begins.
	Rect sight{0, 0, DESIGN_RESOLUTION.width, DESIGN_RESOLUTION.height};

	// One frame of the fight: everybody acts once, by id up or down, and who has ended goes. Anybody may come,
	// go or pause the game meanwhile.
	void step(double dt);
	// In the fight's time. What decides and has to wait waits here, never in an engine timer or action.
	void later(double seconds, std::function<void()> call);

	// Who has no id gets a free one. An id that is taken goes to the newcomer, since the server may have given it.
	void objJoinScene(std::shared_ptr<Obj> obj);
	void objLeaveScene(Obj &obj);
	void clear(); // and what waits
	void sweep(); // once a frame: who left lives until then, since somebody may just be acting on it

	// For somebody who joins later: the monsters of a map have theirs in the order of its list, on host and clients
	// alike.
	ObjId reserveId(ObjType::Value type);

	MainRole *hero() const; // the player's, if he stands here: a host has none
	Obj *findObj(ObjId id) const;
	std::vector<Obj *> getObjs() const; // a copy, by id
	std::vector<Obj *> findObjsByType(ObjType::Value type) const;
	std::vector<Obj *> enemiesOf(const Obj &obj) const; // who live, where the fight is
	std::vector<Obj *> getAreaObjsByType(ObjType::Value type) const;
	// The monsters that have to fall before the current area is cleared, also those still on their way in; not those
	// that come back, or whose time is over.
	std::vector<Monster *> getAreaMonsters(bool living = false) const;
	int areaMonsterNum() const { return int(getAreaMonsters().size()); }
	void startMonAI(); // of those who fight; a server sees to it in its battles
	void stopMonAI();
	void freezeAllMons(bool onlyRevive = false);
	void clearAllReviveMons(float from); // they run off, away from there
	std::vector<Obj *> getAttackObjsByArea(const Obj &attacker, const Rect &rect, TargetFilters filters) const;

private:
	friend class Obj;
	std::vector<Monster *> monsters() const; // who are made as such, not a test's bodies
	std::vector<Monster *> livingKind() const; // without chests and barriers
	bool sleeps(const Obj &obj) const;
	void reviveMonsters();
	void put(std::shared_ptr<Obj> obj);
	void renumber(Obj &obj, ObjId to);

	std::set<ObjId> reserved;
	std::map<ObjId, std::shared_ptr<Obj>> objs;
	std::vector<std::shared_ptr<Obj>> left;
	double time = 0;
	uint32_t frames = 0;
	std::multimap<double, std::function<void()>> delayed; // by their time
	int lastMonster = 10000, lastOther = 11001;
};
