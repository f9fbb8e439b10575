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
	GUIDE_SKILL_ATTACK_2,

	// A new player's first tasks: how each is taken and then handed in, in turns; and those that are only a talk.
	GUIDE_DO_TASK_43000101 = 100,
	GUIDE_SUBMIT_TASK_43000115 = 117,
	GUIDE_DIALOGUE_TASK_43000102 = 200,
	GUIDE_DIALOGUE_TASK_43000117 = 207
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
	void check_task_guide_visible(const char * /*layout*/) {} // a screen came that a task's guide may point into
	void changeGuideStep(int /*step*/) {} // of the one that runs, without showing it
	void finishStep(int /*guide*/, int /*step*/) {} // moves the guide on when it is the one that runs
	bool isCurGuideForce() const { return false; }	// the one that runs allows nothing else
	bool withIntroductionNode() const { return false; }

	// Guides that belong to tasks.
	static bool is_task_start_guide(int guide) { return isOfTaken(guide) && guide % 2 == 0; }
	static bool is_task_finish_guide(int guide) { return isOfTaken(guide) && guide % 2; }
	static bool is_dialogue_task_guide(int guide)
	{
		return guide >= GuideId::GUIDE_DIALOGUE_TASK_43000102 && guide <= GuideId::GUIDE_DIALOGUE_TASK_43000117;
	}
	static bool is_task_guide(int guide) { return isOfTaken(guide) || is_dialogue_task_guide(guide); }
	// Moves the one that runs on when it is of this kind.
	void finishGeneralTaskStartGuideStep(int step) { finishIf(is_task_start_guide, step); }
	void finishGeneralTaskFinishGuideStep(int step) { finishIf(is_task_finish_guide, step); }
	void finishDialogueTaskGuideStep(int step) { finishIf(is_dialogue_task_guide, step); }
	void resetTaskGuide() // to the step that the task has reached
	{
		if(!is_task_guide(getCurGuideInfo().guide))
			return;
		close_cur_guide();
		check_guide_task();
	}

private:
	static bool isOfTaken(int guide)
	{
		return guide >= GuideId::GUIDE_DO_TASK_43000101 && guide <= GuideId::GUIDE_SUBMIT_TASK_43000115;
	}
	void finishIf(bool (*kind)(int), int step)
	{
		if(const int guide = getCurGuideInfo().guide; kind(guide))
			finishStep(guide, step);
	}

	int guideSkill = 0;
};
