#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>

class Obj;

// Makes what stands in scenes, by its kind and its number in that kind's table. It joins no scene yet.
//
// What a scene will need is made behind the preload screen: ask for it while the scene is read, keep the id, and take
// the object by that id when its time has come. It stays until the next scene is made ready.
class ObjMgr {
public:
	using Call = std::function<void()>;

	std::shared_ptr<Obj> create(ObjType::Value kind, int id); // null when there is no such thing

	// The id that the object will have; none for players, and while a preload runs.
	ObjId requestPreload(ObjType::Value kind, int id);
	// What hits will show on every monster: a resource, and all that a skill leaves there.
	void requestMonTargetEffect(int resId) { requestedMonTargetEffect.insert(resId); }
	void requestTargetEffectsOfSkill(int skillId, int level);
	void requestArmCache(int resId, int copies = 1); // figures that will be there at once
	void requestRoleAttackLightArmCache(int career, int gender, int copies = 5);

	void startPreload(Call done); // one thing after another, so that frames go on; only the last scene's go first
	std::shared_ptr<Obj> getWithInstID(ObjId id) const; // null when it was not preloaded
	void clearPreloadWithInstID(ObjId id);
	void clearPreload(); // all that was made, and what was asked for

private:
	struct Request {
		ObjId id;
		ObjType::Value kind;
		int number;
	};
	using Steps = std::deque<Call>;

	Steps steps();
	void step(std::shared_ptr<Steps> left, int done, Call then);
	void make(const Request &request);
	void finish(const Call &then);

	std::map<ObjId, std::shared_ptr<Obj>> preloadedObj;
	std::vector<std::shared_ptr<Obj>> pendingRemove; // of the last scene
	std::vector<Request> requestedPreloadObj;
	std::set<int> requestedMonTargetEffect;
	std::map<int, int> requestedArmCache; // copies by resource
	bool preloading = false;
};
