#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_ACQUIRED_WING_ITEM {
	int id = 0;
	uint8_t state = 0; // 0: not owned, 1: owned, 2: worn, 3: the player is trying the wings out
	int remain_time = 0; // seconds
	DATA_BATTLE_ATTR attr;
};

// Request the player's wings.
struct CCMD28001 {
	static constexpr FromClient command{28001};
};
using RequestWings = CCMD28001;
struct SCMD28001 {
	static constexpr FromServer command{28001};
	int cur_wing_id = 0;
	std::vector<DATA_ACQUIRED_WING_ITEM> acquired_wings;
};
using WingList = SCMD28001;

// Unused: this client neither sends nor handles this message.
struct CCMD28002 {
	static constexpr FromClient command{28002};
	int wing_id = 0;
};
struct SCMD28002 {
	static constexpr FromServer command{28002};
	uint8_t ret = 0;
	int wing_id = 0;
	int remain_time = 0;
};

// Put on a pair of wings, or take it off.
struct CCMD28003 {
	static constexpr FromClient command{28003};
	int wing_id = 0;
};
using ToggleWings = CCMD28003;
struct SCMD28003 {
	static constexpr FromServer command{28003};
	uint8_t ret = 0;
	int cur_wing_id = 0;
};
using WingsToggled = SCMD28003;

// A player has changed wings, or taken them off.
struct SCMD28004 {
	static constexpr FromServer command{28004};
	ObjId player_id;
	int cur_wing_id = 0;
};
using PlayerWingsChanged = SCMD28004;

// Start to try out a pair of wings for a limited time.
struct CCMD28005 {
	static constexpr FromClient command{28005};
};
using StartWingTrial = CCMD28005;
struct SCMD28005 {
	static constexpr FromServer command{28005};
	uint8_t ret = 0;
};
using WingTrialStarted = SCMD28005;

// Return the wings that the player is trying out.
struct CCMD28006 {
	static constexpr FromClient command{28006};
};
using FinishWingTrial = CCMD28006;
struct SCMD28006 {
	static constexpr FromServer command{28006};
	uint8_t ret = 0;
};
using WingTrialFinished = SCMD28006;

// Request whether the player can try out a pair of wings.
struct CCMD28007 {
	static constexpr FromClient command{28007};
};
using RequestWingTrialState = CCMD28007;
struct SCMD28007 {
	static constexpr FromServer command{28007};
	uint8_t tried_status = 0; // 1: offered, 2: the player is trying the wings out, 3: ended
};
using WingTrialState = SCMD28007;

// The player can try out a pair of wings now.
struct SCMD28008 {
	static constexpr FromServer command{28008};
};
using WingTrialOpen = SCMD28008;

struct DATA_TITLE_ITEM {
	int id = 0;
	uint8_t state = 0; // 1: owned, 2: worn
	int remain_time = 0; // seconds
	DATA_BATTLE_ATTR attr;
	uint8_t new_flag = 0;
};

// Request the player's titles.
struct CCMD28011 {
	static constexpr FromClient command{28011};
};
using RequestTitles = CCMD28011;
struct SCMD28011 {
	static constexpr FromServer command{28011};
	int cur_title_id = 0;
	std::vector<DATA_TITLE_ITEM> titles;
};
using TitleList = SCMD28011;

// Unused: this client neither sends nor handles this message.
struct CCMD28012 {
	static constexpr FromClient command{28012};
	int title_id = 0;
};
struct SCMD28012 {
	static constexpr FromServer command{28012};
	uint8_t ret = 0;
	int title_id = 0;
	int remain_time = 0;
};

// Choose the title that the hero shows.
struct CCMD28013 {
	static constexpr FromClient command{28013};
	int title_id = 0;
};
using ChooseTitle = CCMD28013;
struct SCMD28013 {
	static constexpr FromServer command{28013};
	uint8_t ret = 0;
	int cur_title_id = 0;
};
using TitleChosen = SCMD28013;

// A player has changed the title that the hero shows. The id is 0 for no title.
struct SCMD28014 {
	static constexpr FromServer command{28014};
	ObjId player_id;
	int cur_title_id = 0;
};
using PlayerTitleChanged = SCMD28014;

// Request the number of new titles.
struct CCMD28015 {
	static constexpr FromClient command{28015};
};
struct SCMD28015 {
	static constexpr FromServer command{28015};
	int16_t new_title_num = 0;
};
using NewTitleCount = SCMD28015;
