/*
 * Answers the requests for the handbook and for training. The handbook is computed from the
 * player's data and the tables at every request, as pairs of a reached and a highest value. For
 * training, the time of the last claim is stored instead of a growing sum: the gains are worked
 * out from it when the client asks, and a claim moves it to the present.
 */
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
// ---------------------------------------------------------------- the handbook

int highestTrainLevel()
{
	int highest = 0;
	// Ranks are tried from 1 until the table has no row, so a gap in the table would end the
	// search early.
	for(int rank = 1; const MountUpgradeRow *row = table<MountCfg>().getUpgradeInfoByLevel(rank); rank++)
		highest = std::max(highest, row->train_lv_limit);
	return highest;
}

int highestStrengthenStep()
{
	int step = 0;
	while(table<StrengthenCfg>().get_base_strengthen_cost(step + 1))
		step++;
	return step;
}

// Each row of the handbook shows what the player has reached, and the most that is possible.
enum HandbookRow : uint8_t { EQUIPMENT = 1, JADE_STONES, SACRED_WEAPONS, GENERALS, MOUNTS, FORMATIONS, GLOW };

void addEquipmentRows(Player &player, HandbookProgress &progress)
{
	constexpr int PARTS = 8, HOLES_PER_PART = 4;
	int steps = 0, stones = 0;
	for(auto &[part, item] : player.data<Wardrobe>().worn) {
		if(!item.equip_info)
			continue;
		steps += item.equip_info->strengthen_step;
		// A hole without a stone has base_goods_id 0.
		for(auto &hole : item.equip_info->hole_infos)
			if(hole.base_goods_id)
				stones++;
	}
	// A part can't count for more steps than the player has levels. At level 30, with a table that
	// goes further, the most for all 8 parts is 240.
	const int maxSteps = std::min(player.role.ga.lv, highestStrengthenStep());
	progress.info.push_back({EQUIPMENT, steps, PARTS * maxSteps});
	progress.info.push_back({JADE_STONES, stones, PARTS * HOLES_PER_PART});
}

// Counts each awakened weapon, its stars and its levels.
void addSacredWeaponRow(Player &player, HandbookProgress &progress)
{
	const auto &weapons = table<SacredWeaponCfg>();
	int steps = 0, maxSteps = 0;
	// The 1 stands for owning the weapon, so one with 2 stars and level 5 adds 8.
	for(auto &[id, weapon] : player.data<SacredWeapons>().all)
		steps += 1 + weapon.star + weapon.level;
	for(auto &[id, row] : weapons.all())
		maxSteps += 1 + weapons.getMaxStar(id) + weapons.getMaxLevel(id);
	progress.info.push_back({SACRED_WEAPONS, steps, maxSteps});
}

void addGeneralRow(Player &player, HandbookProgress &progress)
{
	int levels = 0;
	for(auto &[id, general] : player.data<Generals>().owned)
		levels += general.lv;
	// The maximum grows with the player: with 10 generals in the table and a player of level 30,
	// it is 300.
	progress.info.push_back({GENERALS, levels, table<GeneralCfg>().get_general_count() * player.role.ga.lv});
}

void addFormationRow(Player &player, HandbookProgress &progress)
{
	constexpr int STEPS_PER_LEVEL = 8, LEVELS = 9;
	const auto &formations = player.data<Formations>().byId;
	int steps = 0;
	// Levels and steps both start at 1, so a new formation adds 0, and one at level 3 and step 5
	// adds 2 * 8 + 4 = 20.
	for(auto &[id, formation] : formations)
		steps += (formation.lv - 1) * STEPS_PER_LEVEL + formation.step - 1;
	progress.info.push_back({FORMATIONS, steps, int(formations.size()) * LEVELS * STEPS_PER_LEVEL});
}

HandbookProgress makeHandbookProgress(Player &player)
{
	constexpr int MAX_GLOW = 100;
	HandbookProgress progress;
	addEquipmentRows(player, progress);
	addSacredWeaponRow(player, progress);
	addGeneralRow(player, progress);
	progress.info.push_back({MOUNTS, player.data<Stable>().trainLevel, highestTrainLevel()});
	addFormationRow(player, progress);
	progress.info.push_back({GLOW, player.data<Glow>().star, MAX_GLOW});
	return progress;
}

// ---------------------------------------------------------------- training

struct Training {
	// A new player starts with the gains of an hour, as far as the VIP limit allows. Loading a
	// saved player replaces this value.
	double lastClaim = now() - 3600; // when the player last claimed the experience
	int ticksUntilNotice = 36000;
};

// Experience grows all the time, up to a limit that depends on the VIP level.
OfflineTraining makeTrainingGains(Player &player)
{
	const int maxSeconds = table<VipCfg>().get(player.role.ga.vip)->exercise_acc_seconds;
	// The lower bound gives 0 if the clock was set back. With a limit of 7200 seconds, a player
	// who claims after 10000 seconds is paid for 7200, at the rate of the present level for the
	// whole time.
	const int seconds = std::clamp<double>(now() - player.data<Training>().lastClaim, 0, maxSeconds);
	const int expPerSecond = table<ExerciseCfg>().get(player.role.ga.lv)->exp;
	return {seconds, seconds * expPerSecond};
}

OfflineTrainingClaimed claimTrainingGains(Player &player)
{
	// The gains must be computed before lastClaim is reset, which would make them 0, and before
	// the reward, which may change the level and with it the rate.
	const int exp = makeTrainingGains(player).acc_exp;
	player.data<Training>().lastClaim = now();
	giveRewards(player, {{RewardType::eExp, exp}});
	return {0, exp};
}

// After some minutes, a notice tells the player about the gains. It is the only way to the training screen.
void sendTrainingNotice(Player &player)
{
	int &ticksUntilNotice = player.data<Training>().ticksUntilNotice;
	ticksUntilNotice--;
	// The counter runs on below 0, so the notice is pushed once per countdown. The text behind the
	// @ tells the client which dialog to open.
	if(ticksUntilNotice == 0)
		player.push(ServerNotice{1, "操练攒下了不少经验。@eventType=openDlg,desc=去领取,ui=ui/TrainingUI"});
}

// The countdown to the notice isn't saved, so it starts from the full number again after loading.
const Kept keptTraining("training",
						[](Player &player, Archive &archive) { archive(player.data<Training>().lastClaim); });

const Feature advice([](GameServer &server) {
	server.callOnPlayerTick(sendTrainingNotice);
	server.answer<RequestHandbookProgress>(
		[](Player &player, const RequestHandbookProgress &) { return makeHandbookProgress(player); });
	server.answer<RequestOfflineTraining>(
		[](Player &player, const RequestOfflineTraining &) { return makeTrainingGains(player); });
	server.answer<ClaimOfflineTraining>(
		[](Player &player, const ClaimOfflineTraining &) { return claimTrainingGains(player); });
});
}
