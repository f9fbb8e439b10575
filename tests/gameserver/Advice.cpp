#include "config/tables/ExerciseCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "gameserver/Finery.h"
#include "gameserver/Formations.h"
#include "gameserver/Generals.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_11.h"

// The progress that the handbook shows, and training, which brings experience over time.
namespace {
constexpr int PIECES = 8, HOLES = 4;
constexpr int STATUES = 8, FORM_LEVELS = 9, BRIGHTEST = 100;

int mostTraining()
{
	int most = 0;
	for(int rank = 1; const MountUpgradeRow *row = table<MountCfg>().getUpgradeInfoByLevel(rank); rank++)
		most = std::max(most, row->train_lv_limit);
	return most;
}

int mostSteps()
{
	int step = 0;
	while(table<StrengthenCfg>().get_base_strengthen_cost(step + 1))
		step++;
	return step;
}

// The handbook's rows: strengthened equipment, stones, sacred weapons, generals, mounts, formations, glow.
SCMD13005 progress(Player &player)
{
	int steps = 0, stones = 0, levels = 0, sacred = 0, mostSacred = 0, statues = 0;
	for(auto &[part, item] : player.its<Wardrobe>().worn)
		if(item.equip_info) {
			steps += item.equip_info->strengthen_step;
			for(auto &hole : item.equip_info->hole_infos)
				stones += hole.base_goods_id > 0;
		}
	for(auto &[id, general] : player.its<Generals>().won)
		levels += general.lv;
	for(auto &[id, row] : table<SacredWeaponCfg>().all())
		mostSacred += table<SacredWeaponCfg>().getMaxLevel(id);
	for(auto &[id, weapon] : player.its<SacredWeapons>().all)
		sacred += weapon.level;
	const auto &forms = player.its<Formations>().all;
	for(auto &[id, form] : forms)
		statues += (form.lv - 1) * STATUES + form.step - 1;
	const int level = player.role.ga.lv, generals = table<GeneralCfg>().get_general_count();
	return {{{1, steps, PIECES * std::min(level, mostSteps())},
			 {2, stones, PIECES * HOLES},
			 {3, sacred, mostSacred},
			 {4, levels, generals * level},
			 {5, player.its<Stable>().trainLevel, mostTraining()},
			 {6, statues, int(forms.size()) * FORM_LEVELS * STATUES},
			 {7, player.its<Glow>().star, BRIGHTEST}}};
}

struct Training {
	double since = the<WallClock>().now() - 3600; // when the player last took the experience
	int untilNotice = 36000; // ticks
};

// Experience grows all the time, up to a limit that depends on the VIP level.
SCMD13025 trained(Player &player)
{
	const int most = table<VipCfg>().get(player.role.ga.vip)->exercise_acc_seconds;
	const int seconds = std::clamp<double>(the<WallClock>().now() - player.its<Training>().since, 0, most);
	return {seconds, seconds * table<ExerciseCfg>().get(player.role.ga.lv)->exp};
}

const Kept training("training", [](Player &player, Chest &archive) { archive(player.its<Training>().since); });

const Feature advice([](GameServer &server) {
	server.go([](Player &player) { // this notice is the only way to the training screen
		if(--player.its<Training>().untilNotice == 0)
			player.push(SCMD11002{1, "修炼攒下了不少经验。@eventType=openDlg,desc=去领取,ui=ui/TrainingUI"});
	});
	server.answer<CCMD13005>([](Player &player, const CCMD13005 &) { return progress(player); });
	server.answer<CCMD13025>([](Player &player, const CCMD13025 &) { return trained(player); });
	server.answer<CCMD13026>([](Player &player, const CCMD13026 &) {
		const int gained = trained(player).acc_exp;
		player.its<Training>().since = the<WallClock>().now();
		give(player, {{RewardType::eExp, gained}});
		return SCMD13026{0, gained};
	});
});
}
