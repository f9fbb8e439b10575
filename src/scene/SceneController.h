#pragma once
#include "core/Enums.h"
#include "engine/Timers.h"
#include "net/messages/pt_12.h"
#include <map>
#include <memory>

class Alert;
class Monster;
class Node;
class Obj;
class Role;

// Keeps the scene in step with the server: it asks to be let in, fills the scene with those whom the server names, and
// lets others come and go. What they do there comes through SceneOrders.
class SceneController {
public:
	void start();

	void enterScene(int64_t scene);
	void leaveDungeon(); // asks again when nothing happens
	void stopCheckLeaveDungeonTimer(); // no more
	void sendEnterSceneDone();
	void sendRequestNextDungeon(); // of battles that the server runs
	void sendRequestNextArea();
	void setOtherRoleVisible(bool on);
	bool hidesOthers() const { return othersHidden; } // in this scene

	// Whom the server describes. They join no scene yet; null when the tables don't know them.
	std::shared_ptr<Role> createOtherRole(const DATA_SCENE_USER &player);
	std::shared_ptr<Monster> createMon(const DATA_SCENE_MON &monster, const std::optional<DATA_MAP_AREA> &area = {},
									   const std::optional<DATA_MON_INIT_CONFIG> &start = {});
	void load_mount(Role &rider, int mountId); // 0 for none
	int heroMount() const; // on which he comes into this scene

	const DATA_SCENE_USER *getOtherRoleInfo(ObjId player) const;
	void renamed(ObjId player, const std::string &name); // somebody else, who may not stand there yet
	void wearsNow(ObjId player, int DATA_SCENE_USER::*what, int id); // so that rankings show him so, too
	// As the server last said; it may speak of somebody who isn't there yet.
	std::optional<int64_t> get_hp_info(ObjId id) const;
	void setHpInfo(ObjId id, int64_t hp) { hps[id] = hp; }
	void applyHpInfo(Obj &to); // who only comes now

private:
	void entered(const SCMD12002 &reply);
	void readyHero();
	void fill();
	void joined(const DATA_SCENE_USER &player);
	void appear(const DATA_SCENE_USER &player);
	void left(const SCMD12004 &who);
	void shown(const SCMD12026 &others);
	void startCheckLeaveDungeonTimer();
	void darken();

	std::map<ObjId, int64_t> hps;
	std::map<ObjId, DATA_SCENE_USER> others;
	// They come and go also while the scene is made ready; then it is filled with those who are left.
	std::vector<DATA_SCENE_MON> monsters;
	bool filled = false, othersHidden = false;
	Timer leaveTimer;
	std::weak_ptr<Alert> leaveAlert;
	std::weak_ptr<Node> leaveVeil;
};
