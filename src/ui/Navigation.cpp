/*
 * Maps function ids to screens and icon names, and opens a screen if the player may go there.
 * goToFunction first refuses during a fight, then checks that the function is open, and only then
 * closes dialogs and passes the id to openFunctionScreen. That function treats the union and the
 * camp war separately and looks up the others in a table. An id must therefore pass
 * canGoToFunction as well as have a screen.
 */
#include "ui/Navigation.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/campwar/CampWarController.h"
#include "features/role/RoleController.h"
#include "scene/SceneEntry.h"
#include "ui/FloatingMsg.h"
#include "ui/UIMgr.h"

namespace {
constexpr int DUNGEON_MAP = 1, CAMP_BANK = 9998, RECHARGE = 9999;

// The screen that each function opens. A tab given here overrides the caller's argument.
constexpr struct {
	int function;
	const char *screen;
	std::optional<int> tab = {};
} FUNCTION_SCREENS[] = {
	{-1, "DungeonEntryUI"},
	{0, "DungeonEntryUI"},
	{DUNGEON_MAP, "DungeonEntryUI"},
	{CAMP_BANK, "CampBankUI"},
	{RECHARGE, "RechargeUI"},
	{FunctionIDS::EliteDungeon, "EliteDungeonUI"},
	{FunctionIDS::TeamDungeon, "MultiCopyUI"},
	{FunctionIDS::Parkour, "ParkourEntrance"},
	{FunctionIDS::GuardBarrier, "GuardBarrierEntry"},
	{FunctionIDS::Tower, "TowerUI"},
	{FunctionIDS::Arena, "ArenaUI"},
	{FunctionIDS::EatingGame, "EatingGameUI"},
	{FunctionIDS::WorldBoss, "WorldBossUI"},
	{FunctionIDS::DailyTask, "DailyTaskUI"},
	{FunctionIDS::Hunt, "HuntEntrance"},
	{FunctionIDS::Pvp, "PvpEntry"},
	{FunctionIDS::Team3v3, "Team3v3Entry"},
	{FunctionIDS::GuildBattle, "GuildBattleEntry"},
	{FunctionIDS::Strengthen, "EquipUI"},
	{FunctionIDS::StrengthenInlay, "EquipUI", 3},
	{FunctionIDS::StrengthenDecompose, "EquipUI", 4},
	{FunctionIDS::StrengthenUpgradeQuality, "EquipUI", 5},
	{FunctionIDS::StrengthenWash, "EquipUI", 6},
	{FunctionIDS::SacredWeapon, "SacredWeaponUI"},
	{FunctionIDS::AttForm, "AttackFormUI"},
	{FunctionIDS::Friend, "FriendUI"},
	{FunctionIDS::Demon, "DemonUI"},
	{FunctionIDS::Camp, "CampUI"},
	{FunctionIDS::Mount, "ZuoqiUI"},
	{FunctionIDS::Skill, "TalentAndSkillUI"},
	{FunctionIDS::Wing, "WingUI"},
	{FunctionIDS::TrialBarrier, "TrialBarrierUI"},
	{FunctionIDS::ExpDungeon, "ExpDungeonUI"},
	{FunctionIDS::Draw, "DrawUI"},
	{FunctionIDS::DrawGolden, "DrawUI"},
	{FunctionIDS::MysticMall, "MysticMallUI"},
	{FunctionIDS::Mall, "MallUI"},
	{FunctionIDS::Email, "MailUI"},
	{FunctionIDS::Rank, "RankUI"},
	{FunctionIDS::Ring, "RingUI"},
	{FunctionIDS::Title, "TitleUI"},
	{FunctionIDS::Activities, "ShowActivities"},
	{FunctionIDS::General, "GeneralUI"},
	{FunctionIDS::Expedition, "ExpeditionUI"},
	{FunctionIDS::ShiningWeapon, "ShiningWeaponUI"},
	{FunctionIDS::Task, "TaskUI"},
	{FunctionIDS::Abyss, "AbyssEntryUI"},
	{FunctionIDS::Mars, "MarsUI"},
};

constexpr struct {
	int function;
	const char *word;
} ICONS[] = {
	{0, "juese"}, // the character's screen
	{FunctionIDS::AttForm, "pozheng"},
	{FunctionIDS::ExpDungeon, "jingyanfuben"},
	{FunctionIDS::Draw, "choujiang"},
	{FunctionIDS::General, "mingjiang"},
	{FunctionIDS::Mount, "zuoqi"},
	{FunctionIDS::Mall, "1_shangcheng"},
	{FunctionIDS::SacredWeapon, "shenbing"},
	{FunctionIDS::ShiningWeapon, "1_wuqizhuling"},
	{FunctionIDS::Skill, "jineng"},
	{FunctionIDS::Strengthen, "duanzao"},
	{FunctionIDS::StrengthenInlay, "yushi"},
	{FunctionIDS::StrengthenWash, "xilian"},
	{FunctionIDS::StrengthenUpgradeQuality, "shengjie"},
	{FunctionIDS::Title, "chenghao"},
	{FunctionIDS::Wing, "chibang"},
};

void tellWhyNotOpen(std::optional<int> function)
{
	// No function, a function without a row and one whose open_lv is 0 all end in the general
	// message, as there is no level to name.
	const OpenFunctionRow *row = function ? the<OpenFunctionCfg>().get(*function) : nullptr;
	const bool opensByLevel = row && row->open_lv > 0;
	if(opensByLevel)
		showFailMsg(text("common.function_open_by_lv", row->name, row->open_lv));
	else
		showFailMsg(text("common.function_not_open"));
}

void openCampWar()
{
	if(!the<CampWarController>().is_function_open())
		return showFailMsg(text("common.function_not_open"));
	// The camp's screen is opened first and the war's page after it; the result of the second call
	// is ignored.
	the<Screens>().show("CampUI");
	the<Screens>().showIfRegistered("CampWarUI", {.number = CampWarPage::rob});
}

// False for a function that has no screen.
bool openFunctionScreen(int function, const ScreenArg &arg)
{
	auto &screens = the<Screens>();
	// The union and the camp war come before the table because their screens depend on the
	// player's guild or on whether the war is open.
	if(function == FunctionIDS::Union) {
		const char *screen = the<RoleController>().get_guild_id() ? "UnionUI" : "UnionListUI";
		return screens.showIfRegistered(screen, arg);
	}
	if(function == FunctionIDS::CampWar) {
		openCampWar();
		return true;
	}

	// The first matching row decides. The result is also false if the row's screen isn't
	// registered.
	for(auto &row : FUNCTION_SCREENS)
		if(row.function == function) {
			// The caller's argument is const, so a fixed tab is written into a copy:
			// StrengthenInlay always opens EquipUI with number 3, whatever was passed.
			ScreenArg screenArg = arg;
			if(row.tab)
				screenArg.number = row.tab;
			return screens.showIfRegistered(row.screen, screenArg);
		}
	return false;
}
}

bool canGoToFunction(int function)
{
	// These ids pass without asking the RoleController: -1, 0, 1, 9998 and 9999 are accepted at
	// any time, while 2 is looked up.
	return function <= DUNGEON_MAP || function == CAMP_BANK || function == RECHARGE ||
		   the<RoleController>().is_function_open(function);
}

void goToFunction(std::optional<int> function, const ScreenArg &arg, bool closesDialogs)
{
	if(the<SceneEntry>().isInFight()) // these screens open only in town
		return showFailMsg(text("chat.have_been_in_dungeon"));
	// The empty optional must be tested first, since the second check dereferences it.
	if(!function || !canGoToFunction(*function))
		return tellWhyNotOpen(function);

	// Comes after the checks, so a refusal leaves the dialogs open, and before the new screen,
	// which would otherwise be closed too.
	if(closesDialogs)
		the<UIMgr>().closeAllDlg();
	// Only the log records this failure; the player sees no message.
	if(!openFunctionScreen(*function, arg))
		cclog("can't go to function");
}

const char *getFunctionIconName(int function)
{
	// The words are string literals, so callers may keep the pointer and must not free it.
	for(auto &icon : ICONS)
		if(icon.function == function)
			return icon.word;
	return "duanzao";
}
