#pragma once
#include "battle/fighter/Obj.h"
#include "core/Event.h"
#include "engine/TileMap.h"
#include "features/skill/SlotSkill.h"
#include <set>

class Role;
class RoleBrain;
struct DATA_BATTLE_ATTR;
struct MonsterRow;
struct RewardItem;
struct RoleTpltRow;

inline constexpr EventName<Role &> ON_ROLE_DEATH{"ON_ROLE_DEATH"};

// A human fighter: the hero, another player, or an AI-controlled copy of one. A role can take on a monster's body and
// then has the monster's skills.
class Role : public Obj {
public:
	explicit Role(int resId, ObjType::Value type = ObjType::eRole);

	int mCareer = 0, mGender = 0, mVip = 0;
	const MonsterRow *mMonTplt = nullptr; // the monster whose body this role has
	const RoleTpltRow &mRoleTplt() const;

	void calcPlayerProp(const DATA_BATTLE_ATTR &record); // sets the attributes of a copy of another player
	void initWithBaseMon(const MonsterRow &monster);
	void changeBody(int monsterId);
	void initSceneConfig(const TileMap::Object &placed); // reads the properties of a role that the map places

	void step(double dt) override;
	int hurtSoundNumber() const override;
	RoleBrain &ai() const; // the AI of this role, which is the same object as `brain`
	void AIStart(); // from now on, the AI controls the role
	void AIStop();
	bool isAIActive() const;

	// Skills. A slot is the event of the skill's button: EventType::eAttack, eAtkSkill1 ...
	std::optional<SlotSkill> getSkillInfoFromSlot(int slot) const;
	int getNormalAttackId() const; // 0 for none
	virtual void updateSkillCD(int slot, double seconds);
	void onSkillUsed(int slot, double coolDown); // starts the cooldown of a slot; call when its skill has begun
	double coolDownLeft(int slot) const; // seconds
	// Returns the next step of a skill that is used again in time, else its first step. Null if the skill has no steps,
	// or if the role has too little force. Skill 0 is the normal attack. Each call advances the combo, so call this
	// only once for each use of the skill.
	const SkillMoveLevelRow *checkAttackSkill(int skillId = 0, int level = 1);
	void resetCombo() { combo.step = 0; }
	std::set<int> getSkillTargetEffectsResIdTbl() const;

	void initSacredWeapon();
	void clearSacredWeapon() { mCurSacredWeaponTbl.clear(); }

	// Takes a weapon that can be used `durability` times. The previous weapon is dropped.
	void changeWeapon(int weapon, int durability);
	void dropWeapon() { changeWeapon(0, 0); }
	void collectSkillLauncher(int skillId, int level) { mCollectedSkillLauncher = {skillId, level}; }

	// Plays the victory pose before the callback. If another act interrupts the pose, it starts again.
	void victory(std::function<void()> onPoseEnded);
	void clearVictoryCB();
	bool isPlayingVictoryPose() const { return isPosing; }

	void showCollectTips(const RewardItem &reward); // shows a collected reward above the head
	void addShadowEffect();
	void removeShadowEffect();

protected:
	void initAsNewBody(const MonsterRow &monster, const Role &oldBody, Rgb nameColor);
	void onSkillMoveLaunched() override;
	void onActCompleted(const Act &act) override;
	void death() override;
	bool mayAutoContinueSkill() const override;
	// Called when the role has taken, used or dropped a weapon. `weapon` is the id of a taken weapon, else 0.
	virtual void updateChangeWeaponDurability(int /*durability*/, int /*weapon*/) {}

	struct {
		int skill = 0, step = 0;
		double until = 0; // time on the game clock until which the next attack continues the combo
	} combo;
	std::vector<SlotSkill> mCurSacredWeaponTbl; // skills of the sacred weapons; the last entry is used first
	SlotSkill mCollectedSkillLauncher; // the skill of a launcher that was just collected; 0 for none

private:
	void checkForceUpdate();
	ObjId chooseLeapTarget() const;
	void playVictoryPose();

	std::map<int, double> mSkillSlotCDEndTime;
	double forceRegeneratedAt = -1; // on the game clock
	int accForce = 0; // force regenerated since the last full point, in tenths
	bool usesNormalAttack = false; // whether the last skill is the normal attack of the career or weapon
	bool isPosing = false;
	std::function<void()> victoryCB; // called after the pose; may be empty
	std::shared_ptr<Node> mShadowEffect;
};
