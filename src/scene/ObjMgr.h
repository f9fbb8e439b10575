#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>

class Obj;

// Creates scene objects by kind and by their id in that kind's table. They don't join a scene yet.
//
// Objects that a scene will need are created behind the preload screen: request them while the map is read, keep the
// id, and fetch the object by that id when it is needed. The object is kept until the next scene loads.
class ObjMgr {
public:
	using Call = std::function<void()>;

	std::shared_ptr<Obj> create(ObjType::Value kind, int id); // null if the tables lack this id

	// Returns the id that the object will have, or 0 for players and while a preload runs.
	ObjId requestPreload(ObjType::Value kind, int id);
	// Preloads the effects that hits display on monsters: a single resource, or all effects of a skill.
	void requestHitEffectPreload(int resId) { requestedMonTargetEffect.insert(resId); }
	void requestSkillHitEffectsPreload(int skillId, int level);
	void requestArmCache(int resId, int copies = 1); // preloads figures, so that they appear at once
	void requestRoleAttackLightArmCache(int career, int gender, int copies = 5);

	// Creates the requested objects in small steps, so that frames go on; first unloads objects of the last scene.
	void startPreload(Call done);
	std::shared_ptr<Obj> getWithInstID(ObjId id) const; // null if it was not preloaded
	void clearPreloadWithInstID(ObjId id);
	void clearPreload(); // drops all preloaded objects and all requests

private:
	struct Request {
		ObjId id;
		ObjType::Value kind;
		int number;
	};
	using Steps = std::deque<Call>;

	Steps listPreloadSteps();
	void runSteps(std::shared_ptr<Steps> remaining, int doneCount, Call onDone);
	void createPreloadedObj(const Request &request);
	void finishPreload(const Call &onDone);

	std::map<ObjId, std::shared_ptr<Obj>> preloadedObj;
	std::vector<std::shared_ptr<Obj>> pendingRemove; // objects of the last scene, which the next preload destroys
	std::vector<Request> requestedPreloadObj;
	std::set<int> requestedMonTargetEffect;
	std::map<int, int> requestedArmCache; // number of copies, by resource id
	bool preloading = false;
};
