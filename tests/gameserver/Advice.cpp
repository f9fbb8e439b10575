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
constexpr int EQUIPMENT_PARTS = 8, HOLES_PER_PART = 4;
constexpr int STATUES = 8, FORM_LEVELS = 9, MAX_GLOW = 100;

int highestTrainLevel()
{
	int most = 0;
	for(int rank = 1; const MountUpgradeRow *row = table<MountCfg>().getUpgradeInfoByLevel(rank); rank++)
		most = std::max(most, row->train_lv_limit);
	return most;
}

int highestStrengthenStep()
{
	int step = 0;
	while(table<StrengthenCfg>().get_base_strengthen_cost(step + 1))
		step++;
	return step;
}

// The handbook's rows: strengthened equipment, stones, sacred weapons, generals, mounts, formations, glow.
HandbookProgress makeHandbookProgress(Player &player)
{
	int steps = 0, stones = 0, levels = 0, sacred = 0, mostSacred = 0, statues = 0;
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		if(item.equip_info) {
			steps += item.equip_info->strengthen_step;
			for(auto &hole : item.equip_info->hole_infos)
				stones += hole.base_goods_id > 0;
		}
	for(auto &[id, general] : player.data<Generals>().owned)
		levels += general.lv;
	for(auto &[id, row] : table<SacredWeaponCfg>().all())
		mostSacred += table<SacredWeaponCfg>().getMaxLevel(id);
	for(auto &[id, weapon] : player.data<SacredWeapons>().all)
		sacred += weapon.level;
	const auto &forms = player.data<Formations>().byId;
	for(auto &[id, form] : forms)
		statues += (form.lv - 1) * STATUES + form.step - 1;
	const int level = player.role.ga.lv, generals = table<GeneralCfg>().get_general_count();
	return {{{1, steps, EQUIPMENT_PARTS * std::min(level, highestStrengthenStep())},
			 {2, stones, EQUIPMENT_PARTS * HOLES_PER_PART},
			 {3, sacred, mostSacred},
			 {4, levels, generals * level},
			 {5, player.data<Stable>().trainLevel, highestTrainLevel()},
			 {6, statues, int(forms.size()) * FORM_LEVELS * STATUES},
			 {7, player.data<Glow>().star, MAX_GLOW}}};
}

struct Training {
	double lastTakenAt = the<WallClock>().now() - 3600; // when the player last took the experience
	int ticksUntilNotice = 36000;
};

// Experience grows all the time, up to a limit that depends on the VIP level.
OfflineTraining makeTrainingGains(Player &player)
{
	const int most = table<VipCfg>().get(player.role.ga.vip)->exercise_acc_seconds;
	const int seconds = std::clamp<double>(the<WallClock>().now() - player.data<Training>().lastTakenAt, 0, most);
	return {seconds, seconds * table<ExerciseCfg>().get(player.role.ga.lv)->exp};
}

const Kept training("training", [](Player &player, Archive &archive) { archive(player.data<Training>().lastTakenAt); });

const Feature advice([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) { // this notice is the only way to the training screen
		if(--player.data<Training>().ticksUntilNotice == 0)
			player.push(ServerNotice{1, "修炼攒下了不少经验。@eventType=openDlg,desc=去领取,ui=ui/TrainingUI"});
	});
	server.answer<RequestHandbookProgress>(
		[](Player &player, const RequestHandbookProgress &) { return makeHandbookProgress(player); });
	server.answer<RequestOfflineTraining>(
		[](Player &player, const RequestOfflineTraining &) { return makeTrainingGains(player); });
	server.answer<ClaimOfflineTraining>([](Player &player, const ClaimOfflineTraining &) {
		const int gained = makeTrainingGains(player).acc_exp;
		player.data<Training>().lastTakenAt = the<WallClock>().now();
		giveRewards(player, {{RewardType::eExp, gained}});
		return OfflineTrainingClaimed{0, gained};
	});
});
}
