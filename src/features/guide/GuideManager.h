#pragma once

// The tutorial's guides by number.
namespace GuideId {
enum Value : int {
	GUIDE_MOVE_AND_ATTACK = 1,
	GUIDE_SKILL_ATTACK,
	GUIDE_GET_EQUIP,
	GUIDE_EQUIP_STRENGTHEN,
	GUIDE_DUNGEON_RESULT,
	GUIDE_DUNGEON_DRAW,
	GUIDE_SKILL,
	GUIDE_WEAPON_STRENGTHEN,
	GUIDE_ARENA,
	GUIDE_ON_MOUNT,
	GUIDE_MOUNT_TRAIN,
	GUIDE_MOUNT_UPGRADE,
	GUIDE_MOUNT_STRENGTHEN,
	GUIDE_CAMP,
	GUIDE_EATING_GAME,
	GUIDE_ATTACK_FORM,
	GUIDE_ELITE_DUNGEON,
	GUIDE_GUARD_BARRIER,
	GUIDE_PARKOUR,
	GUIDE_DAILY_TASK,
	GUIDE_HUNT,
	GUIDE_WEAPON_FORGE,
	GUIDE_WEAPON_DRAW_STONE,
	GUIDE_SACRED_WEAPON_1,
	GUIDE_SACRED_WEAPON_2,
	GUIDE_SACRED_WEAPON_3,
	GUIDE_SACRED_WEAPON_4,
	GUIDE_STONE_INLAY,
	GUIDE_DRAW,
	GUIDE_DRAW_GOLDEN,
	GUIDE_TOWER,
	GUIDE_EQUIP_UPGRADE,
	GUIDE_TRIAL_WING,
	GUIDE_EXP_DUNGEON,
	GUIDE_TRIAL_DUNGEON,
	GUIDE_LOAD_EQUIP,
	GUIDE_SKILL_2,
	GUIDE_GENERAL,
	GUIDE_SACRED_WEAPON_5,
	GUIDE_SACRED_WEAPON_6,
	GUIDE_TRIAL_DUNGEON_PIXIE,
	GUIDE_TRIAL_DUNGEON_WUSHEN,
	GUIDE_TAKE_LEVEL_REWARD,
	GUIDE_SHINING_WEAPON,
	GUIDE_TEAM_DUNGEON,
	GUIDE_PVP,
	GUIDE_WORLD_BOSS,
	GUIDE_TEAM_3V3,
	GUIDE_TRIAL_DUNGEON_QILIN,
	GUIDE_UNION,
	GUIDE_EQUIP_UPGRADE_SUBGUIDE,
	GUIDE_ATTACK_FORM_2,
	GUIDE_EXPEDITION,
	GUIDE_EXPEDITION_SUBGUIDE,
	GUIDE_SACRED_WEAPON_7,
	GUIDE_ON_MOUNT_SUBGUIDE,
	GUIDE_SKILL_ATTACK_2
};
}

// Leads the player through what is new. No guide runs yet.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};
	Info getCurGuideInfo() const { return {}; } // 0 when none runs
	void setCurGuideVisible(bool) {}
	void set_guide_skill_id(int skill) { guideSkill = skill; } // the one that the player has just learnt
	int get_guide_skill_id() const { return guideSkill; }
	void showGuide(int /*guide*/) {}
	void close_cur_guide() {}
	// What is due when the hero comes to a town; each shows its guide, if there is one.
	void check_guide_task() {}
	void check_guide_equip() {}
	void check_guide_sacred_weapon() {}
	void check_and_show_subguide() {}
	void changeGuideStep(int /*step*/) {} // of the one that runs, without showing it
	void finishStep(int /*guide*/, int /*step*/) {} // moves the guide on when it is the one that runs
	bool isCurGuideForce() const { return false; }	// the one that runs allows nothing else
	bool withIntroductionNode() const { return false; }

	// Guides that belong to tasks.
	bool is_task_start_guide(int /*guide*/) const { return false; }
	bool is_task_finish_guide(int /*guide*/) const { return false; }
	bool is_dialogue_task_guide(int /*guide*/) const { return false; }

private:
	int guideSkill = 0;
};
