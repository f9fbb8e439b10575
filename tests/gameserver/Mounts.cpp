/*
 * Lets players ride, train, strengthen, upgrade and borrow mounts. All of the progress sits in the
 * player's Stable. Requests that cost something check and take the price, change the Stable and
 * then set the attributes from the source "mount" again. The rank determines the regular mount and
 * the limit for training, and the next rank requires that limit to be reached. Borrowed mounts are
 * listed apart from owned ones with their time left, and a tick handler ends a ride when that time
 * is over.
 */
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

// A player's mounts: riding, training, and raising their rank.
namespace {
constexpr int FODDER = 88050001;

MountCfg &rules()
{
	return table<MountCfg>();
}

// Rows with a `special_flag` don't belong to the ranks and are skipped. Null means that there is
// no such rank, which payForUpgrade uses to recognize the highest one.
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
	// The level is a parameter of its own so that the next level can be previewed without changing
	// the Stable. A missing row just leaves out its part.
	std::vector<AttrValue> attributes;
	if(const MountRow *mount = mountOfRank(stable.rank))
		attributes = mount->ba_values;
	// The factors count per training level: a factor of 3 gives 60 at level 20.
	if(const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank))
		for(auto &[type, factor] : row->factor_list)
			attributes.push_back({type, factor * trainLevel});
	if(const MountStrengthenRow *row = rules().getStrengthenStep(stable.strengthenStep))
		attributes.insert(attributes.end(), row->attr_list.begin(), row->attr_list.end());
	return attributes;
}

DATA_BATTLE_ATTR currentAttributes(const Stable &stable)
{
	return makeAttributeRecord(attributesAtTraining(stable, stable.trainLevel));
}
DATA_BATTLE_ATTR attributesAtNextLevel(const Stable &stable)
{
	// The bool adds 1 or 0, so after the last level in the table the preview equals the current
	// attributes. The limit of the rank isn't considered here.
	const bool hasNextLevel = rules().getMountTrainListByLevel(stable.trainLevel + 1);
	return makeAttributeRecord(attributesAtTraining(stable, stable.trainLevel + hasNextLevel));
}

MountState makeMountState(Player &player)
{
	const auto &stable = player.data<Stable>();
	// The last ridden mount is reported even while the player is on foot; `mount_state` tells
	// whether the player is riding.
	MountState state{.cur_mount = stable.lastRidden,
					 .mount_state = player.role.ga.mount_id > 0,
					 .unlocked_mounts = stable.owned,
					 .level = stable.rank,
					 .train_lv = stable.trainLevel,
					 .train_exp = stable.trainExp,
					 .strengthen_step = stable.strengthenStep,
					 .power = currentAttributes(stable).power,
					 .battle_attr = currentAttributes(stable),
					 .next_train_lv_battle_attr = attributesAtNextLevel(stable)};
	for(auto &[id, timeLeft] : stable.lent)
		// The client treats all listed mounts as owned. If an expired one were listed, it couldn't be activated again.
		if(timeLeft.seconds() > 0)
			state.timing_mounts.push_back({id, int(timeLeft.seconds())});
	return state;
}

// ---------------------------------------------------------------- riding

void ride(Player &player, int mountId) // 0 to dismount
{
	constexpr int MOUNT_ATTRIBUTE = 43;
	// Dismounting keeps the last ridden mount.
	if(mountId > 0)
		player.data<Stable>().lastRidden = mountId;
	changeLook<PlayerMountChanged>(player, MOUNT_ATTRIBUTE, &DATA_GEN_ATTR::mount_id, mountId);
}

MountRidden rideMount(Player &player, int mountId)
{
	enum Refusal : uint8_t { NOT_OWNED = 1, EXPIRED = 2 };

	const auto &stable = player.data<Stable>();
	const auto lentMount = stable.lent.find(mountId);
	const bool isLent = lentMount != stable.lent.end();
	// An entry among the lent mounts decides before the owned ones are looked at. Expired entries
	// stay in the map, which makes it possible to answer EXPIRED instead of NOT_OWNED.
	if(isLent && lentMount->second.seconds() <= 0)
		return {EXPIRED, mountId};
	if(!isLent && std::find(stable.owned.begin(), stable.owned.end(), mountId) == stable.owned.end())
		return {NOT_OWNED, mountId};

	ride(player, mountId);
	return {0, mountId};
}

void dismountExpired(Player &player)
{
	const auto &lentMounts = player.data<Stable>().lent;
	const auto riddenMount = lentMounts.find(player.role.ga.mount_id);
	// Outside a town the ride goes on after the time is over, and it ends at the first tick in a
	// town.
	if(isTown(player.scene) && riddenMount != lentMounts.end() && riddenMount->second.seconds() <= 0)
		ride(player, 0);
}

// ---------------------------------------------------------------- training

enum TrainRefusal : uint8_t { NO_FODDER = 1, FULLY_TRAINED = 2, NO_GOLD = 4 };
constexpr int MAX_STEPS_AT_ONCE = 999;

int maxTrainLevel(const Stable &stable)
{
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	// Without a row the limit is 0, so no training is possible.
	return row ? row->train_lv_limit : 0;
}

void addTrainingExperience(Stable &stable, int exp)
{
	stable.trainExp += exp;
	// One portion can bring several levels. With limits of 100 and then 50, 160 points raise the
	// level once and leave 60, which raises it again and leaves 10. At the limit of the rank,
	// surplus points stay in `trainExp` and count once a higher rank allows more.
	while(stable.trainLevel < maxTrainLevel(stable)) {
		const MountTrainRow *row = rules().getMountTrainListByLevel(stable.trainLevel);
		// A limit of 0 or less ends the loop, since it would otherwise give away levels for
		// nothing.
		if(!row || row->exp_limit <= 0 || stable.trainExp < row->exp_limit)
			return;
		stable.trainExp -= row->exp_limit;
		stable.trainLevel++;
	}
}

// One portion of fodder. With some luck it brings more experience.
DATA_MOUNT_TRAIN_STEP trainOnce(Stable &stable)
{
	enum StepKind : uint8_t { NORMAL = 1, SMALL_CRITICAL = 2, GREAT_CRITICAL = 3 };

	const MountFodderRow &fodder = *rules().getFodder(FODDER);
	// One roll decides between the three kinds. With ratios of 5 for big and 20 for small, the
	// rolls 0 to 4 are great, 5 to 24 are small and the rest are normal.
	const int roll = stable.random() % 100;
	DATA_MOUNT_TRAIN_STEP step{NORMAL, fodder.add_exp};
	if(roll < fodder.big_crit_ratio)
		step = {GREAT_CRITICAL, fodder.big_crit_exp};
	else if(roll < fodder.big_crit_ratio + fodder.small_crit_ratio)
		step = {SMALL_CRITICAL, fodder.small_crit_exp};

	addTrainingExperience(stable, step.add_exp);
	// Each step reports the level and experience right after its own portion, not those at the end
	// of the batch.
	step.train_lv = stable.trainLevel;
	step.train_exp = stable.trainExp;
	return step;
}

// Trains up to `times` times, as long as `takePrice` can take the price from the player. `unpaidRefusal` is the reply
// if the player can't pay at all.
MountTrained trainRepeatedly(Player &player, int times, TrainRefusal unpaidRefusal, bool (*takePrice)(Player &player))
{
	auto &stable = player.data<Stable>();
	MountTrained reply;
	for(int i = 0; i < times; i++) {
		// The level is checked before the price is taken, so a fully trained mount costs nothing.
		// Running out of fodder or gold midway ends the loop, and the steps made so far count.
		if(stable.trainLevel >= maxTrainLevel(stable) || !takePrice(player))
			break;
		reply.train_steps.push_back(trainOnce(stable));
		reply.add_exp += reply.train_steps.back().add_exp;
	}
	// No step was made. Below the limit, the reason is the payment, or a `times` below 1, which
	// gets the same refusal.
	if(reply.train_steps.empty())
		return {.ret = stable.trainLevel < maxTrainLevel(stable) ? unpaidRefusal : FULLY_TRAINED};

	reply.new_train_lv = stable.trainLevel;
	reply.new_train_exp = stable.trainExp;
	reply.battle_attr = currentAttributes(stable);
	reply.next_train_lv_battle_attr = attributesAtNextLevel(stable);
	reply.exp_multi = 1;

	// The daily task counts the request once, however many steps it had, while the activities
	// count each step.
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
	// Training with gold charges the shop's price for one portion of fodder and doesn't touch the
	// bag. Without a price it counts as unpaid.
	const GoodsPriceRow *price = rules().getLucky(FODDER);
	return price && pay(player, RewardType::eGold, price->currency_value);
}

MountGoodsBought buyMountGoods(Player &player, const BuyMountGoods &request)
{
	enum Refusal : uint8_t { NO_MONEY = 1 };

	const GoodsPriceRow *price = rules().getLucky(request.goods_id);
	// The number is checked before the payment, because a number below 1 would make the price zero
	// or negative. All failures share one refusal.
	if(!price || request.num < 1 || !pay(player, price->currency_type, price->currency_value * request.num))
		return {NO_MONEY};
	putIntoBag(player, request.goods_id, request.num);
	return {0};
}

// ---------------------------------------------------------------- ranks and strengthening

// Takes the price of the next rank. Returns 0, or the reason why the player can't have it.
uint8_t payForUpgrade(Player &player)
{
	enum Refusal : uint8_t { HIGHEST_RANK = 1, TRAIN_LEVEL_TOO_LOW = 2, NO_MATERIAL = 3, NO_COINS = 4 };

	const auto &stable = player.data<Stable>();
	const MountUpgradeRow *row = rules().getUpgradeInfoByLevel(stable.rank);
	// There is no next rank if the row is missing, if it asks for no goods or if no mount has that
	// rank. The later steps rely on this: required_goods[0] exists, and upgradeRank finds the new
	// mount.
	if(!row || row->required_goods.empty() || !mountOfRank(stable.rank + 1))
		return HIGHEST_RANK;
	if(stable.trainLevel < row->train_lv_limit)
		return TRAIN_LEVEL_TOO_LOW;
	const GoodsNum &material = row->required_goods[0];
	// The material is only counted here and taken after the payment. A player who lacks either
	// material or coins loses nothing.
	if(player.data<Bag>().count(material.goods_id) < material.num)
		return NO_MATERIAL;
	if(!pay(player, RewardType::eCoin, row->coin))
		return NO_COINS;
	takeFromBag(player, material.goods_id, material.num);
	return 0;
}

MountUpgraded upgradeRank(Player &player)
{
	// After this call the price is gone, so nothing below may refuse any more.
	if(const uint8_t refusal = payForUpgrade(player))
		return {.ret = refusal};

	auto &stable = player.data<Stable>();
	stable.rank++;
	const int mountId = mountOfRank(stable.rank)->id;
	stable.owned.push_back(mountId);
	// The new mount becomes the last ridden one even for a player on foot. Someone who is riding
	// changes to it at once.
	stable.lastRidden = mountId;
	const bool isRiding = player.role.ga.mount_id != 0;
	if(isRiding)
		ride(player, mountId);
	setAttributesFrom(player, "mount", mountAttributes(player));
	return {.new_level = stable.rank,
			.open_mount_list = {mountId},
			.cur_mount = mountId,
			.power = currentAttributes(stable).power,
			.battle_attr = currentAttributes(stable),
			.next_train_lv_battle_attr = attributesAtNextLevel(stable)};
}

// An attempt without success changes nothing, but costs as much.
MountStrengthened strengthenMount(Player &player)
{
	enum Refusal : uint8_t { NO_MATERIAL = 1, NO_COINS = 2, HIGHEST_STEP = 3 };

	auto &stable = player.data<Stable>();
	// The row of the step to be reached holds its price and its chance.
	const MountStrengthenRow *nextStep = rules().getStrengthenStep(stable.strengthenStep + 1);
	if(!nextStep)
		return {HIGHEST_STEP, stable.strengthenStep};
	if(!hasMaterials(player, nextStep->required_goods))
		return {NO_MATERIAL, stable.strengthenStep};
	if(!pay(player, RewardType::eCoin, nextStep->required_coin))
		return {NO_COINS, stable.strengthenStep};

	takeMaterials(player, nextStep->required_goods);
	// A ratio of 40 succeeds with the rolls 0 to 39.
	if(int(stable.random() % 100) < nextStep->success_ratio)
		stable.strengthenStep++;
	setAttributesFrom(player, "mount", mountAttributes(player));
	player.push(MountAttributesChanged{currentAttributes(stable).power, currentAttributes(stable)});
	// The result is 0 after an unlucky attempt too. Only the step in the reply shows whether it
	// rose.
	return {0, stable.strengthenStep};
}

const GoodsUse mountCard(90073101, [](Player &player) {
	// Seven days are 604800 seconds. A second card adds its days to the time that is left.
	constexpr int LENT_MOUNT = 42000805, LENT_SECONDS = 7 * 86400;
	lendMount(player, LENT_MOUNT, LENT_SECONDS);
	return true;
});

const Kept keptStable("mounts", [](Player &player, Archive &archive) {
	auto &stable = player.data<Stable>();
	// The generator is kept together with the progress, so its sequence of rolls continues.
	archive(stable.lastRidden, stable.owned, stable.rank, stable.trainLevel, stable.strengthenStep, stable.trainExp,
			stable.lent, stable.random);
});

const Feature mounts([](GameServer &server) {
	server.callOnPlayerTick(dismountExpired);
	server.answer<RequestMountState>([](Player &player, const RequestMountState &) { return makeMountState(player); });
	server.answer<TrainMount>([](Player &player, const TrainMount &request) {
		// A batch ends early when the fodder runs out or the training limit is reached.
		return trainRepeatedly(player, request.batch_flag ? MAX_STEPS_AT_ONCE : 1, NO_FODDER, takeFodder);
	});
	server.answer<TrainMountWithGold>([](Player &player, const TrainMountWithGold &request) {
		return trainRepeatedly(player, request.times, NO_GOLD, takeGold);
	});
	server.answer<UpgradeMount>([](Player &player, const UpgradeMount &) { return upgradeRank(player); });
	server.answer<StrengthenMount>([](Player &player, const StrengthenMount &) { return strengthenMount(player); });
	server.answer<RideMount>(
		[](Player &player, const RideMount &request) { return rideMount(player, request.mount_id); });
	server.answer<GetOffMount>([](Player &player, const GetOffMount &) { ride(player, 0); });
	server.answer<BuyMountGoods>(buyMountGoods);
});
}

std::vector<AttrValue> mountAttributes(Player &player)
{
	const auto &stable = player.data<Stable>();
	return attributesAtTraining(stable, stable.trainLevel);
}

void lendMount(Player &player, int mountId, double seconds)
{
	// Creates the entry if the mount was never lent to this player.
	auto &timeLeft = player.data<Stable>().lent[mountId];
	// Lending again extends the time: 2 days left and 7 new ones make 9.
	timeLeft = TimeLeft(timeLeft.seconds() + seconds);
}

void sendMountList(Player &player)
{
	player.push(makeMountState(player));
}
