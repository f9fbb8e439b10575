/*
 * Lists the design tables in the order in which GameCfg loads them and finds a table by its name.
 * An entry holds a function instead of the table itself, so a table is first touched when a caller
 * runs entry.table(). GameCfg either runs through the list at once or takes one entry per timer
 * tick, and every row counts as a step of the progress, even one that is repeated or has no table.
 * LOAD_LIST_SIZE must match the number of rows: too many don't compile, and too few leave empty
 * entries at the end.
 */
#include "config/LoadList.h"
#include "config/Registry.h"
#include "config/tables/AbyssCfg.h"
#include "config/tables/ActivityCfg.h"
#include "config/tables/AlertCfg.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/AttFormCfg.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/BossAudioCfg.h"
#include "config/tables/CampCfg.h"
#include "config/tables/CampWarCfg.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/DrawCfg.h"
#include "config/tables/DropItemTpltCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/DungeonFailCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/ExerciseCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/ExpeditionCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/GuardBarrierCfg.h"
#include "config/tables/GuildBattleCfg.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/HandbookCfg.h"
#include "config/tables/HuntCfg.h"
#include "config/tables/MallCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/PlayingMethodCfg.h"
#include "config/tables/PortalCfg.h"
#include "config/tables/PvpCfg.h"
#include "config/tables/QTECfg.h"
#include "config/tables/RechargeCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RewardCfg.h"
#include "config/tables/RingCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "config/tables/StoryCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/TalentCfg.h"
#include "config/tables/TargetCfg.h"
#include "config/tables/TaskCfg.h"
#include "config/tables/Team3v3Cfg.h"
#include "config/tables/TipsCfg.h"
#include "config/tables/TitleCfg.h"
#include "config/tables/TowerCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "config/tables/UserPromptsCfg.h"
#include "config/tables/VipCfg.h"
#include "config/tables/WeaponCfg.h"
#include "config/tables/WingCfg.h"
#include "engine/Runtime.h"
#include <span>

namespace {
// Gives each table class a function of the same type, so that the addresses of these functions fit
// into one array although the classes differ. Naming table<SceneCfg> in a row doesn't call it.
template <class Made> DesignTable &table()
{
	// The conversion to the base class DesignTable needs the full definition of `Made`. A new row
	// therefore also needs the include of its table's header above.
	return the<Made>();
}
}

// clang-format off
const LoadEntry LOAD_LIST[LOAD_LIST_SIZE] = {
	{"SceneCfg", table<SceneCfg>},
	{"StateMutexCfg", table<StateMutexCfg>},
	{"PortalCfg", table<PortalCfg>},
	{"NpcCfg", table<NpcCfg>},
	{"StoryCfg", table<StoryCfg>},
	{"TaskCfg", table<TaskCfg>},
	{"DungeonCfg", table<DungeonCfg>},
	{"BarrierCfg", table<BarrierCfg>},
	{"ChapterCfg", table<ChapterCfg>},
	{"WeaponCfg", table<WeaponCfg>},
	{"RoleTpltCfg", table<RoleTpltCfg>},
	{"AttFormCfg", table<AttFormCfg>},
	{"ExpCfg", table<ExpCfg>},
	{"ComposeCfg", table<ComposeCfg>},
	{"DropItemTpltCfg", table<DropItemTpltCfg>},
	{"ChangeWeaponCfg", table<ChangeWeaponCfg>},
	{"MountCfg", table<MountCfg>},
	{"ParkourCfg", table<ParkourCfg>},
	{"HuntCfg", table<HuntCfg>},
	{"PvpCfg", table<PvpCfg>},
	{"Team3v3Cfg", table<Team3v3Cfg>},
	{"GuildBattleCfg", table<GuildBattleCfg>},
	{"GuardBarrierCfg", table<GuardBarrierCfg>},
	{"Registry", table<Registry>},
	{"BossAudioCfg", table<BossAudioCfg>},
	{"PlayingMethodCfg", table<PlayingMethodCfg>},
	{"MultiCopyCfg", table<MultiCopyCfg>},
	{"RewardCfg", table<RewardCfg>},
	{"CampCfg", table<CampCfg>},
	{"QTECfg", table<QTECfg>},
	{"TargetCfg", table<TargetCfg>},
	{"ActivityCfg", table<ActivityCfg>},
	{"GuildCfg", table<GuildCfg>},
	{"TargetCfg", table<TargetCfg>}, // already loaded above; loading it again changes nothing
	{"VipCfg", table<VipCfg>},
	{"ArenaCfg", table<ArenaCfg>},
	{"RingCfg", table<RingCfg>},
	{"CampWarCfg", table<CampWarCfg>},
	{"UserPromptsCfg", table<UserPromptsCfg>},
	{"DemonCfg", table<DemonCfg>},
	{"EquipPartCfg", table<EquipPartCfg>},
	{"SacredWeaponCfg", table<SacredWeaponCfg>},
	{"TowerCfg", table<TowerCfg>},
	{"DrawCfg", table<DrawCfg>},
	{"MallCfg", table<MallCfg>},
	{"WingCfg", table<WingCfg>},
	{"BarrierSeriesCfg", table<BarrierSeriesCfg>},
	{"RechargeCfg", table<RechargeCfg>},
	{"AbyssCfg", table<AbyssCfg>},
	{"MonsterCfg", table<MonsterCfg>},
	{"SkillCfg", table<SkillCfg>},
	{"GoodsCfg", table<GoodsCfg>},
	{"StrengthenCfg", table<StrengthenCfg>},
	{"BlockWordCfg", nullptr},
	{"AlertCfg", table<AlertCfg>},
	{"OpenFunctionCfg", table<OpenFunctionCfg>},
	{"DungeonFailCfg", table<DungeonFailCfg>},
	{"TitleCfg", table<TitleCfg>},
	{"TrialBarrierCfg", table<TrialBarrierCfg>},
	{"GeneralCfg", table<GeneralCfg>},
	{"ExpeditionCfg", table<ExpeditionCfg>},
	{"DailyTaskCfg", table<DailyTaskCfg>},
	{"ShiningWeaponCfg", table<ShiningWeaponCfg>},
	{"HandbookCfg", table<HandbookCfg>},
	{"TipsCfg", table<TipsCfg>},
};
// clang-format on

const LoadEntry *findDesignTable(std::string_view name)
{
	// These tables can be found by name but are not in LOAD_LIST. GameCfg loads ResCfg separately
	// before the list, whereas its loading functions don't load TalentCfg and ExerciseCfg. The
	// array is static because the function returns pointers to its entries, which must stay valid
	// after the return.
	static constexpr LoadEntry OTHERS[] = {
		{"ResCfg", table<ResCfg>}, {"TalentCfg", table<TalentCfg>}, {"ExerciseCfg", table<ExerciseCfg>}};
	// The spans let one loop go through two arrays of different length without copying them, and
	// `entry` is a reference, so the result points into the array itself. Names must match
	// exactly, including upper and lower case. TargetCfg occurs twice, and the first row is
	// returned, which has the same function as the second. Entries without a table are passed
	// over, so a caller can run entry->table() on any result that isn't null.
	for(auto tables : std::initializer_list<std::span<const LoadEntry>>{LOAD_LIST, OTHERS})
		for(const LoadEntry &entry : tables)
			if(entry.name == name && entry.table)
				return &entry;
	// Reached for an unknown name, but also for BlockWordCfg, which is listed without a table.
	// Callers must therefore expect null even for a name that appears in LOAD_LIST.
	return nullptr;
}
