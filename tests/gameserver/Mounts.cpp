#include "gameserver/Mounts.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MountCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Goods.h"
#include "gameserver/Kept.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_16.h"

namespace {
constexpr int FODDER = 88050001, MOUNT = 43;
enum Train { NO_FODDER = 1, TRAINED_OUT = 2, NO_GOLD_TO_TRAIN = 4, FAILED = 5 };
enum Upgrade { TOP_RANK = 1, TOO_LITTLE_TRAINED = 2, NO_PILLS = 3, NO_COINS = 4 };
enum Ride { NOT_OWNED = 1, OVER = 2 };
enum Strengthen { NO_MATERIAL = 1, NO_COINS_FOR_IT = 2, TOP_STEP = 3 };

MountCfg &rules()
{
	return table<MountCfg>();
}

const MountRow *mountOfRank(int rank)
{
	for(auto &[id, row] : rules().getMounts())
		if(row.special_flag == 0 && row.level == rank)
			return &row;
	return nullptr;
}

// The attributes that the player gets from the mount's rank, training and strengthening.
std::vector<AttrValue> valuesAt(const Stable &stable, int trainLevel)
{
	std::vector<AttrValue> all;
	if(const MountRow *mount = mountOfRank(stable.rank))
		all = mount->ba_values;
	if(const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank))
		for(auto &[type, factor] : row->factor_list)
			all.push_back({type, factor * trainLevel});
	if(const MountStrengthenRow *row = rules().getStrengthen(stable.step))
		all.insert(all.end(), row->attr_list.begin(), row->attr_list.end());
	return all;
}

DATA_BATTLE_ATTR now(const Stable &stable)
{
	return asRecord(valuesAt(stable, stable.trainLevel));
}
DATA_BATTLE_ATTR next(const Stable &stable)
{
	const bool rises = rules().getMountTrainListByLevel(stable.trainLevel + 1);
	return asRecord(valuesAt(stable, stable.trainLevel + rises));
}

SCMD16000 recordOf(Player &player)
{
	const auto &stable = player.its<Stable>();
	SCMD16000 record{.cur_mount = stable.current,
					 .mount_state = player.role.ga.mount_id > 0,
					 .unlocked_mounts = stable.own,
					 .level = stable.rank,
					 .train_lv = stable.trainLevel,
					 .train_exp = stable.trainExp,
					 .strengthen_step = stable.step,
					 .power = now(stable).power,
					 .battle_attr = now(stable),
					 .next_train_lv_battle_attr = next(stable)};
	for(auto &[id, left] : stable.borrowed)
		// The client treats all listed mounts as owned, so an expired one couldn't be summoned again.
		if(left.seconds() > 0)
			record.timing_mounts.push_back({id, int(left.seconds())});
	return record;
}

void ride(Player &player, int mount)
{
	if(mount > 0)
		player.its<Stable>().current = mount;
	showLook<SCMD16007>(player, MOUNT, &DATA_GEN_ATTR::mount_id, mount);
}

// ---------------------------------------------------------------- training

int mostTraining(const Stable &stable)
{
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	return row ? row->train_lv_limit : 0;
}

DATA_MOUNT_TRAIN_STEP trainOnce(Stable &stable)
{
	enum { PLAIN = 1, SMALL = 2, GREAT = 3 };
	const MountFodderRow &fodder = *rules().getFodder(FODDER);
	const int luck = stable.chance() % 100;
	DATA_MOUNT_TRAIN_STEP step{PLAIN, fodder.add_exp};
	if(luck < fodder.big_crit_ratio)
		step = {GREAT, fodder.big_crit_exp};
	else if(luck < fodder.big_crit_ratio + fodder.small_crit_ratio)
		step = {SMALL, fodder.small_crit_exp};
	stable.trainExp += step.add_exp;
	for(const MountTrainRow *row; (row = rules().getMountTrainListByLevel(stable.trainLevel)) && row->exp_limit > 0 &&
								  stable.trainExp >= row->exp_limit && stable.trainLevel < mostTraining(stable);
		stable.trainLevel++)
		stable.trainExp -= row->exp_limit;
	step.train_lv = stable.trainLevel;
	step.train_exp = stable.trainExp;
	return step;
}

// Trains up to `times` times, as long as `pays` can take the price from the player.
SCMD16002 train(Player &player, int times, int refusal, bool (*pays)(Player &player))
{
	auto &stable = player.its<Stable>();
	SCMD16002 reply;
	while(times-- > 0 && stable.trainLevel < mostTraining(stable) && pays(player)) {
		reply.train_steps.push_back(trainOnce(stable));
		reply.add_exp += reply.train_steps.back().add_exp;
	}
	if(reply.train_steps.empty())
		return {.ret = uint8_t(stable.trainLevel < mostTraining(stable) ? refusal : TRAINED_OUT)};
	reply.new_train_lv = stable.trainLevel;
	reply.new_train_exp = stable.trainExp;
	reply.battle_attr = now(stable);
	reply.next_train_lv_battle_attr = next(stable);
	reply.exp_multi = 1;
	everydayTaskDone(player, FunctionIDS::Mount);
	for(const int event : {ActivityKind::mounts, ActivityKind::mountsAndDraws})
		countForActivities(player, event, reply.train_steps.size());
	strengthen(player, "mount", mountGives(player));
	return reply;
}

bool payFodder(Player &player)
{
	return takeFromBag(player, FODDER, 1);
}

bool payGold(Player &player)
{
	const GoodsPriceRow *price = rules().getLucky(FODDER);
	return price && pay(player, RewardType::eGold, price->currency_value);
}

// ---------------------------------------------------------------- ranks

int upgradeRefusal(Player &player)
{
	const auto &stable = player.its<Stable>();
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	if(!row || row->required_goods.empty() || !mountOfRank(stable.rank + 1))
		return TOP_RANK;
	if(stable.trainLevel < row->train_lv_limit)
		return TOO_LITTLE_TRAINED;
	const GoodsNum &need = row->required_goods[0];
	if(player.its<Bag>().count(need.goods_id) < need.num)
		return NO_PILLS;
	if(!pay(player, RewardType::eCoin, row->coin))
		return NO_COINS;
	takeFromBag(player, need.goods_id, need.num);
	return 0;
}

SCMD16003 upgrade(Player &player)
{
	auto &stable = player.its<Stable>();
	if(const int refused = upgradeRefusal(player))
		return {.ret = uint8_t(refused)};
	const int mount = mountOfRank(++stable.rank)->id;
	stable.own.push_back(mount);
	stable.current = mount;
	if(player.role.ga.mount_id)
		ride(player, mount);
	strengthen(player, "mount", mountGives(player));
	return {.new_level = stable.rank,
			.open_mount_list = {mount},
			.cur_mount = mount,
			.power = now(stable).power,
			.battle_attr = now(stable),
			.next_train_lv_battle_attr = next(stable)};
}

SCMD16004 strengthenMount(Player &player)
{
	auto &stable = player.its<Stable>();
	const MountStrengthenRow *row = rules().getStrengthen(stable.step + 1);
	if(!row)
		return {TOP_STEP, stable.step};
	for(auto &need : row->required_goods)
		if(player.its<Bag>().count(need.goods_id) < need.num)
			return {NO_MATERIAL, stable.step};
	if(!pay(player, RewardType::eCoin, row->required_coin))
		return {NO_COINS_FOR_IT, stable.step};
	for(auto &need : row->required_goods)
		takeFromBag(player, need.goods_id, need.num);
	if(int(stable.chance() % 100) < row->success_ratio)
		stable.step++;
	strengthen(player, "mount", mountGives(player));
	player.push(SCMD16001{now(stable).power, now(stable)});
	return {0, stable.step};
}

SCMD16005 mountUp(Player &player, int mount)
{
	const auto &stable = player.its<Stable>();
	const auto borrowed = stable.borrowed.find(mount);
	if(borrowed != stable.borrowed.end() && borrowed->second.seconds() <= 0)
		return {OVER, mount};
	if(borrowed == stable.borrowed.end() && std::find(stable.own.begin(), stable.own.end(), mount) == stable.own.end())
		return {NOT_OWNED, mount};
	ride(player, mount);
	return {0, mount};
}

SCMD16009 buy(Player &player, const CCMD16009 &asked)
{
	const GoodsPriceRow *price = rules().getLucky(asked.goods_id);
	if(!price || asked.num < 1 || !pay(player, price->currency_type, price->currency_value * asked.num))
		return {1};
	putIntoBag(player, asked.goods_id, asked.num);
	return {0};
}

void getOffWhatIsOver(Player &player)
{
	const auto &borrowed = player.its<Stable>().borrowed;
	const auto ridden = borrowed.find(player.role.ga.mount_id);
	if(isTown(player.scene) && ridden != borrowed.end() && ridden->second.seconds() <= 0)
		ride(player, 0);
}

constexpr int LENT = 42000805, LENT_SECONDS = 7 * 86400;
const GoodsUse summons(90073101, [](Player &player) {
	lendMount(player, LENT, LENT_SECONDS);
	return true;
});

const Kept stable("mounts", [](Player &player, Chest &chest) {
	auto &its = player.its<Stable>();
	chest(its.current, its.own, its.rank, its.trainLevel, its.step, its.trainExp, its.borrowed, its.chance);
});

const Feature mounts([](GameServer &server) {
	server.go(getOffWhatIsOver);
	server.answer<CCMD16000>([](Player &player, const CCMD16000 &) { return recordOf(player); });
	server.answer<CCMD16002>([](Player &player, const CCMD16002 &asked) {
		return train(player, asked.batch_flag ? 999 : 1, NO_FODDER, payFodder);
	});
	server.answer<CCMD16010>(
		[](Player &player, const CCMD16010 &asked) { return train(player, asked.times, NO_GOLD_TO_TRAIN, payGold); });
	server.answer<CCMD16003>([](Player &player, const CCMD16003 &) { return upgrade(player); });
	server.answer<CCMD16004>([](Player &player, const CCMD16004 &) { return strengthenMount(player); });
	server.answer<CCMD16005>([](Player &player, const CCMD16005 &asked) { return mountUp(player, asked.mount_id); });
	server.answer<CCMD16006>([](Player &player, const CCMD16006 &) { ride(player, 0); });
	server.answer<CCMD16009>(buy);
});
}

std::vector<AttrValue> mountGives(Player &player)
{
	const auto &stable = player.its<Stable>();
	return valuesAt(stable, stable.trainLevel);
}

void lendMount(Player &player, int mount, double seconds)
{
	auto &until = player.its<Stable>().borrowed[mount];
	until = TimeLeft(until.seconds() + seconds);
}

void tellMounts(Player &player)
{
	player.push(recordOf(player));
}
