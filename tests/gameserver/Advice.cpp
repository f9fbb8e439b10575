#include "config/tables/GeneralCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Finery.h"
#include "gameserver/Formations.h"
#include "gameserver/Generals.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_11.h"

// What the handbook measures, and experience for the time away.
namespace {
constexpr int PIECES = 8, HOLES = 4, A_SECOND = 3;
constexpr int STATUES = 8, FORM_LEVELS = 9, BRIGHTEST = 100;

int mostTraining()
{
	int most = 0;
	for(int rank = 1; const MountUpgradeRow *row = table<MountCfg>().getUpgradeInfoByLevel(rank); rank++)
		most = std::max(most, row->train_lv_limit);
	return most;
}

// By the rows of the handbook: strengthened equipment, stones, sacred weapons, generals, mounts, formations, glow.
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
	return {{{1, steps, PIECES * level},
			 {2, stones, PIECES * HOLES},
			 {3, sacred, mostSacred},
			 {4, levels, generals * level},
			 {5, player.its<Stable>().trainLevel, mostTraining()},
			 {6, statues, int(forms.size()) * FORM_LEVELS * STATUES},
			 {7, player.its<Glow>().star, BRIGHTEST}}};
}

struct Training {
	int64_t seconds = 3600;
	int untilNotice = 36000; // ticks
};

const Feature advice([](GameServer &server) {
	server.go([](Player &player) { // nothing else leads there
		if(--player.its<Training>().untilNotice == 0)
			player.push(SCMD11002{1, "修炼攒下了不少经验。@eventType=openDlg,desc=去领取,ui=ui/TrainingUI"});
	});
	server.answer<CCMD13005>([](Player &player, const CCMD13005 &) { return progress(player); });
	server.answer<CCMD13025>([](Player &player, const CCMD13025 &) {
		const int seconds = player.its<Training>().seconds;
		return SCMD13025{seconds, seconds * A_SECOND};
	});
	server.answer<CCMD13026>([](Player &player, const CCMD13026 &) {
		const int gained = std::exchange(player.its<Training>().seconds, 0) * A_SECOND;
		give(player, {{RewardType::eExp, gained}});
		return SCMD13026{0, gained};
	});
});
}
