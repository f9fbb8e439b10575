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
std::vector<AttrValue> attributesAtTraining(const Stable &stable, int trainLevel)
{
	std::vector<AttrValue> all;
	if(const MountRow *mount = mountOfRank(stable.rank))
		all = mount->ba_values;
	if(const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank))
		for(auto &[type, factor] : row->factor_list)
			all.push_back({type, factor * trainLevel});
	if(const MountStrengthenRow *row = rules().getStrengthenStep(stable.strengthenStep))
		all.insert(all.end(), row->attr_list.begin(), row->attr_list.end());
	return all;
}

DATA_BATTLE_ATTR currentAttributes(const Stable &stable)
{
	return makeAttributeRecord(attributesAtTraining(stable, stable.trainLevel));
}
DATA_BATTLE_ATTR attributesAtNextLevel(const Stable &stable)
{
	const bool hasNextLevel = rules().getMountTrainListByLevel(stable.trainLevel + 1);
	return makeAttributeRecord(attributesAtTraining(stable, stable.trainLevel + hasNextLevel));
}

MountState makeMountsMessage(Player &player)
{
	const auto &stable = player.data<Stable>();
	MountState record{.cur_mount = stable.lastRidden,
					  .mount_state = player.role.ga.mount_id > 0,
					  .unlocked_mounts = stable.owned,
					  .level = stable.rank,
					  .train_lv = stable.trainLevel,
					  .train_exp = stable.trainExp,
					  .strengthen_step = stable.strengthenStep,
					  .power = currentAttributes(stable).power,
					  .battle_attr = currentAttributes(stable),
					  .next_train_lv_battle_attr = attributesAtNextLevel(stable)};
	for(auto &[id, left] : stable.lent)
		// The client treats all listed mounts as owned. If an expired one were listed, it couldn't be activated again.
		if(left.seconds() > 0)
			record.timing_mounts.push_back({id, int(left.seconds())});
	return record;
}

void ride(Player &player, int mount)
{
	if(mount > 0)
		player.data<Stable>().lastRidden = mount;
	changeLook<PlayerMountChanged>(player, MOUNT, &DATA_GEN_ATTR::mount_id, mount);
}

// ---------------------------------------------------------------- training

int maxTrainLevel(const Stable &stable)
{
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	return row ? row->train_lv_limit : 0;
}

DATA_MOUNT_TRAIN_STEP trainOnce(Stable &stable)
{
	enum { PLAIN = 1, SMALL = 2, GREAT = 3 };
	const MountFodderRow &fodder = *rules().getFodder(FODDER);
	const int luck = stable.random() % 100;
	DATA_MOUNT_TRAIN_STEP step{PLAIN, fodder.add_exp};
	if(luck < fodder.big_crit_ratio)
		step = {GREAT, fodder.big_crit_exp};
	else if(luck < fodder.big_crit_ratio + fodder.small_crit_ratio)
		step = {SMALL, fodder.small_crit_exp};
	stable.trainExp += step.add_exp;
	for(const MountTrainRow *row; (row = rules().getMountTrainListByLevel(stable.trainLevel)) && row->exp_limit > 0 &&
								  stable.trainExp >= row->exp_limit && stable.trainLevel < maxTrainLevel(stable);
		stable.trainLevel++)
		stable.trainExp -= row->exp_limit;
	step.train_lv = stable.trainLevel;
	step.train_exp = stable.trainExp;
	return step;
}

// Trains up to `times` times, as long as `takePrice` can take the price from the player.
MountTrained trainRepeatedly(Player &player, int times, int refusal, bool (*takePrice)(Player &player))
{
	auto &stable = player.data<Stable>();
	MountTrained reply;
	while(times-- > 0 && stable.trainLevel < maxTrainLevel(stable) && takePrice(player)) {
		reply.train_steps.push_back(trainOnce(stable));
		reply.add_exp += reply.train_steps.back().add_exp;
	}
	if(reply.train_steps.empty())
		return {.ret = uint8_t(stable.trainLevel < maxTrainLevel(stable) ? refusal : TRAINED_OUT)};
	reply.new_train_lv = stable.trainLevel;
	reply.new_train_exp = stable.trainExp;
	reply.battle_attr = currentAttributes(stable);
	reply.next_train_lv_battle_attr = attributesAtNextLevel(stable);
	reply.exp_multi = 1;
	countDailyTaskProgress(player, FunctionIDS::Mount);
	for(const int event : {ActivityKind::mounts, ActivityKind::mountsAndDraws})
		countActivityProgress(player, event, reply.train_steps.size());
	setAttributesFrom(player, "mount", mountAttributes(player));
	return reply;
}

bool takeFodder(Player &player)
{
	return takeFromBag(player, FODDER, 1);
}

bool takeGold(Player &player)
{
	const GoodsPriceRow *price = rules().getLucky(FODDER);
	return price && pay(player, RewardType::eGold, price->currency_value);
}

// ---------------------------------------------------------------- ranks

int payForUpgrade(Player &player)
{
	const auto &stable = player.data<Stable>();
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	if(!row || row->required_goods.empty() || !mountOfRank(stable.rank + 1))
		return TOP_RANK;
	if(stable.trainLevel < row->train_lv_limit)
		return TOO_LITTLE_TRAINED;
	const GoodsNum &need = row->required_goods[0];
	if(player.data<Bag>().count(need.goods_id) < need.num)
		return NO_PILLS;
	if(!pay(player, RewardType::eCoin, row->coin))
		return NO_COINS;
	takeFromBag(player, need.goods_id, need.num);
	return 0;
}

MountUpgraded upgradeRank(Player &player)
{
	auto &stable = player.data<Stable>();
	if(const int refused = payForUpgrade(player))
		return {.ret = uint8_t(refused)};
	const int mount = mountOfRank(++stable.rank)->id;
	stable.owned.push_back(mount);
	stable.lastRidden = mount;
	if(player.role.ga.mount_id)
		ride(player, mount);
	setAttributesFrom(player, "mount", mountAttributes(player));
	return {.new_level = stable.rank,
			.open_mount_list = {mount},
			.cur_mount = mount,
			.power = currentAttributes(stable).power,
			.battle_attr = currentAttributes(stable),
			.next_train_lv_battle_attr = attributesAtNextLevel(stable)};
}

MountStrengthened strengthenMount(Player &player)
{
	auto &stable = player.data<Stable>();
	const MountStrengthenRow *row = rules().getStrengthenStep(stable.strengthenStep + 1);
	if(!row)
		return {TOP_STEP, stable.strengthenStep};
	for(auto &need : row->required_goods)
		if(player.data<Bag>().count(need.goods_id) < need.num)
			return {NO_MATERIAL, stable.strengthenStep};
	if(!pay(player, RewardType::eCoin, row->required_coin))
		return {NO_COINS_FOR_IT, stable.strengthenStep};
	for(auto &need : row->required_goods)
		takeFromBag(player, need.goods_id, need.num);
	if(int(stable.random() % 100) < row->success_ratio)
		stable.strengthenStep++;
	setAttributesFrom(player, "mount", mountAttributes(player));
	player.push(MountAttributesChanged{currentAttributes(stable).power, currentAttributes(stable)});
	return {0, stable.strengthenStep};
}

MountRidden rideMount(Player &player, int mount)
{
	const auto &stable = player.data<Stable>();
	const auto borrowed = stable.lent.find(mount);
	if(borrowed != stable.lent.end() && borrowed->second.seconds() <= 0)
		return {OVER, mount};
	if(borrowed == stable.lent.end() &&
	   std::find(stable.owned.begin(), stable.owned.end(), mount) == stable.owned.end())
		return {NOT_OWNED, mount};
	ride(player, mount);
	return {0, mount};
}

MountGoodsBought buyFodder(Player &player, const BuyMountGoods &asked)
{
	const GoodsPriceRow *price = rules().getLucky(asked.goods_id);
	if(!price || asked.num < 1 || !pay(player, price->currency_type, price->currency_value * asked.num))
		return {1};
	putIntoBag(player, asked.goods_id, asked.num);
	return {0};
}

void dismountExpired(Player &player)
{
	const auto &borrowed = player.data<Stable>().lent;
	const auto ridden = borrowed.find(player.role.ga.mount_id);
	if(isTown(player.scene) && ridden != borrowed.end() && ridden->second.seconds() <= 0)
		ride(player, 0);
}

constexpr int LENT_MOUNT = 42000805, LENT_SECONDS = 7 * 86400;
const GoodsUse summons(90073101, [](Player &player) {
	lendMount(player, LENT_MOUNT, LENT_SECONDS);
	return true;
});

const Kept stable("mounts", [](Player &player, Archive &chest) {
	auto &its = player.data<Stable>();
	chest(its.lastRidden, its.owned, its.rank, its.trainLevel, its.strengthenStep, its.trainExp, its.lent, its.random);
});

const Feature mounts([](GameServer &server) {
	server.callOnPlayerTick(dismountExpired);
	server.answer<RequestMountState>(
		[](Player &player, const RequestMountState &) { return makeMountsMessage(player); });
	server.answer<TrainMount>([](Player &player, const TrainMount &asked) {
		return trainRepeatedly(player, asked.batch_flag ? 999 : 1, NO_FODDER, takeFodder);
	});
	server.answer<TrainMountWithGold>([](Player &player, const TrainMountWithGold &asked) {
		return trainRepeatedly(player, asked.times, NO_GOLD_TO_TRAIN, takeGold);
	});
	server.answer<UpgradeMount>([](Player &player, const UpgradeMount &) { return upgradeRank(player); });
	server.answer<StrengthenMount>([](Player &player, const StrengthenMount &) { return strengthenMount(player); });
	server.answer<RideMount>([](Player &player, const RideMount &asked) { return rideMount(player, asked.mount_id); });
	server.answer<GetOffMount>([](Player &player, const GetOffMount &) { ride(player, 0); });
	server.answer<BuyMountGoods>(buyFodder);
});
}

std::vector<AttrValue> mountAttributes(Player &player)
{
	const auto &stable = player.data<Stable>();
	return attributesAtTraining(stable, stable.trainLevel);
}

void lendMount(Player &player, int mountId, double seconds)
{
	auto &until = player.data<Stable>().lent[mountId];
	until = TimeLeft(until.seconds() + seconds);
}

void sendMountList(Player &player)
{
	player.push(makeMountsMessage(player));
}
