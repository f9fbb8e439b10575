#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_TALENT_INFO {
	int id = 0;
	uint8_t state = 0; // 1: active, 2: can be activated, 3: not open
};

// Request the talents on one page of the talent tree. The page number is called level.
struct CCMD21001 {
	static constexpr FromClient command{21001};
	int level = 0;
};
using RequestTalents = CCMD21001;
struct SCMD21001 {
	static constexpr FromServer command{21001};
	int level = 0;
	std::vector<DATA_TALENT_INFO> talent_infos;
};
using TalentList = SCMD21001;

// Activate a talent.
struct CCMD21002 {
	static constexpr FromClient command{21002};
	int id = 0;
};
using ActivateTalent = CCMD21002;
struct SCMD21002 {
	static constexpr FromServer command{21002};
	uint8_t ret = 0;
	int id = 0;
	std::vector<DATA_TALENT_INFO> affect_list;
};
using TalentActivated = SCMD21002;

// Request the player's skills.
struct CCMD21003 {
	static constexpr FromClient command{21003};
};
using RequestSkills = CCMD21003;
struct SCMD21003 {
	static constexpr FromServer command{21003};
	std::vector<DATA_SKILL_INFO> skill_infos;
};
using SkillList = SCMD21003;

// Put a skill into one of the slots for battle.
struct CCMD21004 {
	static constexpr FromClient command{21004};
	int id = 0;
	uint8_t seq = 0; // slot for battle, from 1 to 4
};
using EquipSkill = CCMD21004;
struct SCMD21004 {
	static constexpr FromServer command{21004};
	int ret = 0;
	int id = 0;
	uint8_t seq = 0;
};
using SkillEquipped = SCMD21004;

// Take a skill out of its slot for battle.
struct CCMD21005 {
	static constexpr FromClient command{21005};
	int id = 0;
};
using UnequipSkill = CCMD21005;
struct SCMD21005 {
	static constexpr FromServer command{21005};
	int ret = 0;
	int id = 0;
};
using SkillUnequipped = SCMD21005;

// Raise a skill's level.
struct CCMD21006 {
	static constexpr FromClient command{21006};
	int id = 0;
};
using UpgradeSkill = CCMD21006;
struct SCMD21006 {
	static constexpr FromServer command{21006};
	int ret = 0;
	int id = 0;
	int level = 0;
};
using SkillUpgraded = SCMD21006;

// Learn a skill.
struct CCMD21007 {
	static constexpr FromClient command{21007};
	int id = 0;
};
using LearnSkill = CCMD21007;
struct SCMD21007 {
	static constexpr FromServer command{21007};
	uint8_t ret = 0;
	int id = 0;
	uint8_t seq = 0;
};
using SkillLearned = SCMD21007;

// Request a talent that can be activated now.
struct CCMD21008 {
	static constexpr FromClient command{21008};
};
using RequestActivatableTalent = CCMD21008;
struct SCMD21008 {
	static constexpr FromServer command{21008};
	int id = 0;
};
using ActivatableTalent = SCMD21008;

// The player can learn another skill.
struct SCMD21009 {
	static constexpr FromServer command{21009};
	int skill_id = 0;
};
using SkillLearnable = SCMD21009;
