#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_OTHER_GEN_ATTR {
	std::string name;
	int lv = 0;
	uint8_t career = 0;
	uint8_t gender = 0;
	std::string guild_name;
	int power = 0;
	int arena_rank = 0;
};

struct DATA_OTHER_SKILL_INFO {
	int id = 0;
	uint8_t level = 0;
	uint8_t activated = 0;
	uint8_t seq = 0;
};

struct DATA_OTHER_MOUNT_INFO {
	int16_t level = 0;
	int16_t train_lv = 0;
	DATA_BATTLE_ATTR battle_attr;
};

struct DATA_OTHER_SACREDWEAPON_INFO {
	int base_id = 0;
	int star = 0;
	int level = 0;
};

struct DATA_OTHER_GENERAL_INFO {
	int base_id = 0;
	int star_lv = 0;
	int lv = 0;
	int power = 0;
};

// Request details of another player.
struct CCMD13001 {
	static constexpr FromClient command{13001};
	ObjId player_id;
};
using RequestPlayerProfile = CCMD13001;
struct SCMD13001 {
	static constexpr FromServer command{13001};
	ObjId player_id;
	DATA_OTHER_GEN_ATTR gen_info;
	DATA_BATTLE_ATTR battle_info;
	std::vector<DATA_OTHER_SKILL_INFO> skill_info;
	DATA_OTHER_MOUNT_INFO mount_info;
	std::vector<DATA_OTHER_SACREDWEAPON_INFO> sacredWeapon_info;
	DATA_BATTLE_ATTR sacredWeapon_ba;
	std::vector<DATA_GOODS_BRIEF> equip_info;
	int wing_id = 0;
	int title_id = 0;
	int jade_stone_suite_id = 0;
	int shining_weapon = 0;
	std::vector<DATA_OTHER_GENERAL_INFO> general_info;
	DATA_BATTLE_ATTR general_ba;
};
using PlayerProfile = SCMD13001;

struct DATA_PLAYER_POWER_INFO {
	uint8_t career = 0;
	uint8_t gender = 0;
	std::string name;
	int lv = 0;
	int vip_lv = 0;
	int total_power = 0;
	int base_power = 0;
	int equip_power = 0;
	int sacred_weapon_power = 0;
	int mount_power = 0;
	int jade_stone_power = 0;
	int skill_power = 0;
	int attform_power = 0;
	int guild_skill_power = 0;
	int wing_power = 0;
	int title_power = 0;
	int general_power = 0;
};

// Compare the combat power of the player with another player's.
struct CCMD13003 {
	static constexpr FromClient command{13003};
	ObjId other_player_id;
};
using RequestPowerComparison = CCMD13003;
struct SCMD13003 {
	static constexpr FromServer command{13003};
	DATA_PLAYER_POWER_INFO my_info;
	DATA_PLAYER_POWER_INFO other_info;
};
using PowerComparison = SCMD13003;

struct DATA_HANDBOOK_INFO {
	int index = 0;
	int my_value = 0;
	int max_value = 0;
};

// Request the handbook's values, which compare the player's strength with the possible maximum.
struct CCMD13005 {
	static constexpr FromClient command{13005};
};
using RequestHandbookProgress = CCMD13005;
struct SCMD13005 {
	static constexpr FromServer command{13005};
	std::vector<DATA_HANDBOOK_INFO> info;
};
using HandbookProgress = SCMD13005;

// A payment in the store is complete.
struct SCMD13014 {
	static constexpr FromServer command{13014};
	std::string order_id;
	std::string iap_id;
	int16_t amount = 0;
	std::string currency_type;
	int16_t virtual_currency_amount = 0;
	std::string payment_type;
};
using PaymentCompleted = SCMD13014;

struct DATA_RECHARGE_ITEM {
	int amount = 0;
	uint8_t buy_flag = 0; // 0: never bought, 1: bought, 2: bought, but the next purchase gives double gold again
};

struct DATA_MONTH_CARD_ITEM {
	int amount = 0;
	uint8_t buy_flag = 0; // 1 if active
	int remain_day = 0;
};

// Request the state of recharges, month cards and VIP levels.
struct CCMD13015 {
	static constexpr FromClient command{13015};
};
using RequestRechargeState = CCMD13015;
struct SCMD13015 {
	static constexpr FromServer command{13015};
	std::vector<DATA_RECHARGE_ITEM> recharge_items;
	std::vector<DATA_MONTH_CARD_ITEM> month_card_items;
	uint8_t vip = 0;
	int vip_value = 0;
	int vip_value_limit = 0;
	uint8_t next_vip = 0;
	std::string order_id;
};
using RechargeState = SCMD13015;

// The player has received recharged gold.
struct SCMD13016 {
	static constexpr FromServer command{13016};
	int gold = 0;
	uint8_t vip = 0;
	uint8_t next_vip = 0;
	int need_gold = 0;
};
using GoldRecharged = SCMD13016;

// The player has bought a month card.
struct SCMD13017 {
	static constexpr FromServer command{13017};
	int16_t gold = 0;
	int remain_day = 0;
};
using MonthCardBought = SCMD13017;

struct DATA_ATTR_ITEM {
	uint8_t type = 0;
	std::optional<int> val;
	std::optional<std::string> val_str;
};

// Changed attributes of the player's role, in the order in which they must be applied.
struct SCMD13018 {
	static constexpr FromServer command{13018};
	std::vector<DATA_ATTR_ITEM> attrs;
};
using HeroAttributesChanged = SCMD13018;

// Game functions that are open for the player.
struct SCMD13019 {
	static constexpr FromServer command{13019};
	uint8_t flag = 0; // the list contains all open functions if 1, only newly opened functions if 2
	std::vector<int16_t> fun_id_list;
};
using FunctionsOpened = SCMD13019;

// Request the player's VIP level and the VIP rewards already taken.
struct CCMD13020 {
	static constexpr FromClient command{13020};
};
using RequestVipState = CCMD13020;
struct SCMD13020 {
	static constexpr FromServer command{13020};
	uint8_t effective_vip_lv = 0;
	uint8_t vip_lv = 0;
	int vip_value = 0;
	uint8_t trial_vip_lv = 0;
	int trial_vip_remain_time = 0;
	std::vector<uint8_t> take_reward_list; // VIP levels whose reward is already taken
};
using VipState = SCMD13020;

// Take the reward of a VIP level.
struct CCMD13021 {
	static constexpr FromClient command{13021};
	uint8_t vip_lv = 0;
};
using ClaimVipGift = CCMD13021;
struct SCMD13021 {
	static constexpr FromServer command{13021};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using VipGiftClaimed = SCMD13021;

// The battle host, which simulates battles for the game server, reports an error.
struct SCMD13023 {
	static constexpr FromServer command{13023};
	std::string exception;
	std::string ver;
};
using BattleHostError = SCMD13023;

// Report an error in the client.
struct CCMD13024 {
	static constexpr FromClient command{13024};
	std::string exception;
	std::string client_ver;
	int last_cmd = 0;
	std::string channel;
};
using ReportClientError = CCMD13024;

// Request the time and experience collected by offline training.
struct CCMD13025 {
	static constexpr FromClient command{13025};
};
using RequestOfflineTraining = CCMD13025;
struct SCMD13025 {
	static constexpr FromServer command{13025};
	int acc_seconds = 0;
	int acc_exp = 0;
};
using OfflineTraining = SCMD13025;

// Take the experience collected by offline training.
struct CCMD13026 {
	static constexpr FromClient command{13026};
};
using ClaimOfflineTraining = CCMD13026;
struct SCMD13026 {
	static constexpr FromServer command{13026};
	uint8_t ret = 0;
	int acc_exp = 0;
};
using OfflineTrainingClaimed = SCMD13026;

// Customer service has answered a question of the player.
struct SCMD13027 {
	static constexpr FromServer command{13027};
};
using CustomerServiceAnswered = SCMD13027;

// Request how many rewards of each kind the player can take. The badges on buttons depend on these numbers.
struct CCMD13028 {
	static constexpr FromClient command{13028};
};
struct SCMD13028 {
	static constexpr FromServer command{13028};
	uint8_t online_reward_num = 0;
	int16_t login_reward_num0 = 0;
	int16_t login_reward_num = 0;
	int16_t login_draw_num = 0;
	int16_t open_act_get_gold_num = 0;
	int16_t level_reward_num = 0;
	uint8_t vip_reward_num = 0;
	int16_t arena_reward_num = 0;
	int16_t target_reward_num = 0;
	uint8_t vitality_reward_num = 0;
	uint8_t free_draw_breeze_box_num = 0;
	uint8_t free_draw_golden_box_num = 0;
	int16_t off_act_num = 0;
	uint8_t sign_in_num = 0;
};
using ClaimableRewardCounts = SCMD13028;

struct DATA_ONLINE_REWARD {
	int16_t minute = 0;
	uint8_t state = 0; // 1: not earned yet, 2: can be taken, 3: taken
};

struct DATA_LOGIN_REWARD {
	uint8_t day = 0;
	uint8_t state = 0; // 1: not earned yet, 2: can be taken, 3: taken
	uint8_t vip3_state = 0; // state of the additional reward for VIPs, with the same values
};

struct DATA_LEVEL_REWARD {
	int16_t lv = 0;
	uint8_t state = 0; // 1: not earned yet, 2: can be taken, 3: taken
	uint8_t vip3_state = 0; // state of the additional reward for VIPs, with the same values
};

// Request the state of the welfare rewards: for time spent online, for logins and for levels.
struct CCMD13029 {
	static constexpr FromClient command{13029};
};
using RequestWelfareGifts = CCMD13029;
struct SCMD13029 {
	static constexpr FromServer command{13029};
	int16_t minute_id = 0;
	int16_t remain_time = 0; // seconds until the next online reward
	std::vector<DATA_ONLINE_REWARD> online_rewards;
	int16_t acc_day = 0;
	std::vector<DATA_LOGIN_REWARD> login_rewards;
	int16_t seven_acc_day = 0;
	std::vector<DATA_LOGIN_REWARD> seven_login_rewards;
	std::vector<DATA_LEVEL_REWARD> level_rewards;
};
using WelfareGifts = SCMD13029;

// Take a reward for time spent online.
struct CCMD13030 {
	static constexpr FromClient command{13030};
	int16_t minute = 0;
};
using ClaimOnlineGift = CCMD13030;
struct SCMD13030 {
	static constexpr FromServer command{13030};
	uint8_t ret = 0;
	int16_t minute = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using OnlineGiftClaimed = SCMD13030;

// Take a reward for the number of days with a login.
struct CCMD13031 {
	static constexpr FromClient command{13031};
	uint8_t day = 0;
};
using ClaimLoginGift = CCMD13031;
struct SCMD13031 {
	static constexpr FromServer command{13031};
	uint8_t ret = 0;
	uint8_t day = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using LoginGiftClaimed = SCMD13031;

// Take a reward for reaching a level.
struct CCMD13032 {
	static constexpr FromClient command{13032};
	int16_t level = 0;
};
using ClaimLevelGift = CCMD13032;
struct SCMD13032 {
	static constexpr FromServer command{13032};
	uint8_t ret = 0;
	int16_t level = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using LevelGiftClaimed = SCMD13032;

// Use a gift code.
struct CCMD13033 {
	static constexpr FromClient command{13033};
	std::string cdkey;
};
using RedeemGiftCode = CCMD13033;
struct SCMD13033 {
	static constexpr FromServer command{13033};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using GiftCodeRedeemed = SCMD13033;

// Take all login rewards that can be taken.
struct CCMD13034 {
	static constexpr FromClient command{13034};
};
using ClaimAllLoginGifts = CCMD13034;
struct SCMD13034 {
	static constexpr FromServer command{13034};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using AllLoginGiftsClaimed = SCMD13034;

// Request whether the gifts for logging in on seven days are still offered.
struct CCMD13035 {
	static constexpr FromClient command{13035};
};
using RequestSevenDayOffer = CCMD13035;
struct SCMD13035 {
	static constexpr FromServer command{13035};
	uint8_t ret = 0; // 1 if the gifts are still offered; not an error code as in other messages
};
using SevenDayOffer = SCMD13035;

// Take one of the gifts for logging in on seven days.
struct CCMD13037 {
	static constexpr FromClient command{13037};
	uint8_t day = 0;
};
using ClaimSevenDayGift = CCMD13037;
struct SCMD13037 {
	static constexpr FromServer command{13037};
	uint8_t ret = 0;
	uint8_t day = 0;
};
using SevenDayGiftClaimed = SCMD13037;

// Request the price of stamina and its recovery time.
struct CCMD13041 {
	static constexpr FromClient command{13041};
};
using RequestStaminaTerms = CCMD13041;
struct SCMD13041 {
	static constexpr FromServer command{13041};
	uint8_t bought_times = 0;
	uint8_t remain_times = 0;
	int16_t gold = 0;
	int16_t add_ps = 0;
	int next_recovery_left_time = 0;
	int recover_all_left_time = 0;
	int recover_interval = 360; // seconds until one point of stamina is recovered
	int vip_extra_add_ps = 0;
};
using StaminaTerms = SCMD13041;

// Buy stamina.
struct CCMD13042 {
	static constexpr FromClient command{13042};
};
using BuyStamina = CCMD13042;
struct SCMD13042 {
	static constexpr FromServer command{13042};
	uint8_t ret = 0;
	uint8_t remain_times = 0;
};
using StaminaBought = SCMD13042;

// Request the state of the daily lucky draw.
struct CCMD13050 {
	static constexpr FromClient command{13050};
};
using RequestPrizeBoard = CCMD13050;
struct SCMD13050 {
	static constexpr FromServer command{13050};
	int16_t day_num = 0;
	std::vector<int16_t> total_draw; // indexes of the prizes drawn so far
	uint8_t state = 0;
};
using PrizeBoard = SCMD13050;

// Draw a prize in the daily lucky draw.
struct CCMD13051 {
	static constexpr FromClient command{13051};
};
using DrawPrize = CCMD13051;
struct SCMD13051 {
	static constexpr FromServer command{13051};
	uint8_t ret = 0;
	int16_t draw_result = 0;
	std::vector<int16_t> total_draw; // indexes of the prizes drawn so far
	uint8_t state = 0;
};
using PrizeDrawn = SCMD13051;

// Request the state of the slot lottery.
struct CCMD13054 {
	static constexpr FromClient command{13054};
};
using RequestSlotLottery = CCMD13054;
struct SCMD13054 {
	static constexpr FromServer command{13054};
	int16_t day_num = 0;
	int total_gold = 0;
	uint8_t state = 0;
};
using SlotLottery = SCMD13054;

// Spin the slot lottery.
struct CCMD13055 {
	static constexpr FromClient command{13055};
};
using DrawSlot = CCMD13055;
struct SCMD13055 {
	static constexpr FromServer command{13055};
	uint8_t ret = 0;
	int gold_number = 0;
	int total_gold = 0;
	uint8_t state = 0;
};
using SlotDrawn = SCMD13055;

// Request which entries of the ActivityCfg table the events screen shows, in display order.
struct CCMD13056 {
	static constexpr FromClient command{13056};
};
using RequestStandingOffers = CCMD13056;
struct SCMD13056 {
	static constexpr FromServer command{13056};
	std::vector<int16_t> activity_id;
};
using StandingOffers = SCMD13056;

// Tells a minor how long they have played.
struct SCMD13090 {
	static constexpr FromServer command{13090};
	int16_t type = 0; // time played, in quarters of an hour
};
using PlayTimeReached = SCMD13090;

// Report what the store knows about the player's identity.
struct CCMD13091 {
	static constexpr FromClient command{13091};
	uint8_t idcard_state = 0; // 3 minus the number that the store has reported: 0, 1 or 2
};
using ReportIdentityState = CCMD13091;

struct DATA_FORM_INFO {
	uint8_t form_id = 0;
	uint8_t lv = 0;
	int lv_add = 0;
	int lv_accadd = 0;
	uint8_t step = 0;
	int step_add = 0;
	int step_accadd = 0;
	uint8_t failure_num = 0; // percentage points that earlier failures have added to the chance of success
};

// Request the state of the attack formations.
struct CCMD13100 {
	static constexpr FromClient command{13100};
};
using RequestFormations = CCMD13100;
struct SCMD13100 {
	static constexpr FromServer command{13100};
	std::vector<DATA_FORM_INFO> forms;
};
using FormationList = SCMD13100;

// Try to complete the next step of an attack formation.
struct CCMD13101 {
	static constexpr FromClient command{13101};
	uint8_t form_id = 0;
	uint8_t type = 0;
};
using TryFormationStep = CCMD13101;
struct SCMD13101 {
	static constexpr FromServer command{13101};
	uint8_t ret = 0;
	std::optional<DATA_FORM_INFO> form;
};
using FormationStepTried = SCMD13101;

struct DATA_EATING_RANK_ITEM {
	uint8_t rank = 0;
	std::string player_name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int used_time = 0; // in hundredths of a second
};

// Whether the player can join the bun contest now.
namespace ContestStatus {
enum Value : uint8_t { GAME_STATUS_NORMAL, GAME_STATUS_NOT_IN_PERIOD, GAME_STATUS_HAD_JOINED };
}

// Request the state of the bun contest.
struct CCMD13200 {
	static constexpr FromClient command{13200};
};
using RequestBunContestState = CCMD13200;
struct SCMD13200 {
	static constexpr FromServer command{13200};
	ContestStatus::Value status{};
	std::vector<DATA_EATING_RANK_ITEM> rank_list;
};
using BunContestState = SCMD13200;

// Start a bun contest.
struct CCMD13201 {
	static constexpr FromClient command{13201};
};
using StartBunContest = CCMD13201;
struct SCMD13201 {
	static constexpr FromServer command{13201};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
};
using BunContestStarted = SCMD13201;

// Report the result of a bun contest.
struct CCMD13202 {
	static constexpr FromClient command{13202};
	int used_time = 0; // in hundredths of a second
	int addition_ps = 0;
	int cipher_key = 0;
};
using ReportBunContest = CCMD13202;
struct SCMD13202 {
	static constexpr FromServer command{13202};
	uint8_t ret = 0;
	std::vector<DATA_EATING_RANK_ITEM> rank_list;
};
using BunContestResult = SCMD13202;

// Leave the screen of the bun contest.
struct CCMD13203 {
	static constexpr FromClient command{13203};
};
using LeaveBunContest = CCMD13203;
struct SCMD13203 {
	static constexpr FromServer command{13203};
	uint8_t ret = 0;
};
using BunContestLeft = SCMD13203;

// The status of the bun contest has changed.
struct SCMD13204 {
	static constexpr FromServer command{13204};
	ContestStatus::Value status{};
};
using BunContestStatusChanged = SCMD13204;

// Request the state of the hunt.
struct CCMD13211 {
	static constexpr FromClient command{13211};
};
using RequestHuntState = CCMD13211;
struct SCMD13211 {
	static constexpr FromServer command{13211};
	uint8_t remain_times = 0;
	int max_points = 0;
	int duration = 0; // seconds
	int remain_cd = 0; // seconds
};
using HuntState = SCMD13211;

// Start a hunt on the chosen ground.
struct CCMD13212 {
	static constexpr FromClient command{13212};
	uint8_t ground_id = 0;
};
using StartHunt = CCMD13212;
struct SCMD13212 {
	static constexpr FromServer command{13212};
	uint8_t ret = 0;
	uint8_t ground_id = 0;
	int cipher_key = 0; // key that the client sends back with the result
};
using HuntStarted = SCMD13212;

// Buy a net, which stops all animals for a moment.
struct CCMD13213 {
	static constexpr FromClient command{13213};
};
using BuyHuntNet = CCMD13213;
struct SCMD13213 {
	static constexpr FromServer command{13213};
	uint8_t ret = 0;
};
using HuntNetBought = SCMD13213;

// Report the result of a hunt.
struct CCMD13214 {
	static constexpr FromClient command{13214};
	// Table rows of the animals that were shot. A row is repeated if several animals of its kind were shot.
	std::vector<int> id_list;
	int points = 0;
	int cipher_key = 0;
};
using ReportHunt = CCMD13214;
struct SCMD13214 {
	static constexpr FromServer command{13214};
	uint8_t ret = 0;
	int total_points = 0;
	uint8_t remain_times = 0;
};
using HuntReported = SCMD13214;

// Buy extra time at the end of a hunt.
struct CCMD13215 {
	static constexpr FromClient command{13215};
};
using BuyHuntTime = CCMD13215;
struct SCMD13215 {
	static constexpr FromServer command{13215};
	uint8_t ret = 0;
};
using HuntTimeBought = SCMD13215;

// Clear the cooldown of the hunt.
struct CCMD13216 {
	static constexpr FromClient command{13216};
};
using ClearHuntCooldown = CCMD13216;
struct SCMD13216 {
	static constexpr FromServer command{13216};
	uint8_t ret = 0;
};
using HuntCooldownCleared = SCMD13216;

// Request the state of the lottery: free draws, prices and the secret pool.
struct CCMD13221 {
	static constexpr FromClient command{13221};
};
using RequestLotteryState = CCMD13221;
struct SCMD13221 {
	static constexpr FromServer command{13221};
	int remain_free_draw_breeze_limit = 0;
	int remain_free_draw_breeze_time = 0; // seconds until the next free draw
	int remain_free_draw_golden_time = 0; // seconds until the next free draw
	int remain_free_draw_second_golden_time = 0; // seconds until the next free draw
	int draw_breeze_need = 0;
	int draw_breeze10_need = 0;
	int draw_golden_need = 0;
	int draw_golden10_need = 0;
	int draw_secret_need = 0;
	std::vector<DATA_REWARD_ITEM> secret_goods_info;
	int discount = 0; // current price, in percent of the full price
	int remain_draw_point = 0;
	int use_point_draw_golden = 0;
	uint8_t is_act10_active = 0;
	int use_mount_point_draw_golden = 0;
	uint8_t is_act30_active = 0;
};
using LotteryState = SCMD13221;

struct DATA_ALREADY_ACTIVE_ITEM {
	int base_sacred_weapon_id = 0;
	int stone_goods_id = 0; // goods id of the stones given instead of a weapon that the player already has
	int stone_num = 0;
};

// Draw from a pool of the lottery.
struct CCMD13222 {
	static constexpr FromClient command{13222};
	uint8_t type = 0; // 1: coin pool, 3: gold pool, 13: second gold pool; for ten draws at once: 2, 4 or 14
};
using DrawLottery = CCMD13222;
struct SCMD13222 {
	static constexpr FromServer command{13222};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> draw_result;
	std::vector<int> active_info; // rows of drawn sacred weapons that the player didn't have yet
	std::vector<DATA_ALREADY_ACTIVE_ITEM> already_active_info;
};
using LotteryDrawn = SCMD13222;

// Request the prizes of the lottery's secret pool.
struct CCMD13223 {
	static constexpr FromClient command{13223};
};
using RequestSecretLotteryPrizes = CCMD13223;
struct SCMD13223 {
	static constexpr FromServer command{13223};
	std::vector<DATA_REWARD_ITEM> main_goods;
	std::vector<DATA_REWARD_ITEM> hot_goods;
};
using SecretLotteryPrizes = SCMD13223;

// Draw from the lottery's secret pool.
struct CCMD13224 {
	static constexpr FromClient command{13224};
};
using DrawSecretLottery = CCMD13224;
struct SCMD13224 {
	static constexpr FromServer command{13224};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> drew_goods;
};
using SecretLotteryDrawn = SCMD13224;

struct DATA_VITALITY_ITEM {
	int id = 0;
	int times = 0;
};

// Request the player's vitality points and the state of their rewards.
struct CCMD13231 {
	static constexpr FromClient command{13231};
};
using RequestVitalityState = CCMD13231;
struct SCMD13231 {
	static constexpr FromServer command{13231};
	int point = 0;
	std::vector<int> reward_record;
	uint8_t reward_status = 0;
	std::vector<DATA_VITALITY_ITEM> vitality_info;
};
using VitalityState = SCMD13231;

// Take a reward for vitality points.
struct CCMD13232 {
	static constexpr FromClient command{13232};
};
struct SCMD13232 {
	static constexpr FromServer command{13232};
	uint8_t ret = 0;
};
using VitalityRewardClaimed = SCMD13232;

namespace EverydayTaskState {
enum Value : int { UNFINISHED, FINISHED, DELIVERED };
}

struct DATA_EVERYDAY_TASK_ITEM {
	int id = 0;
	int times = 0;
	EverydayTaskState::Value reward_state{};
};

// Request the everyday tasks.
struct CCMD13233 {
	static constexpr FromClient command{13233};
};
using RequestEverydayTasks = CCMD13233;
struct SCMD13233 {
	static constexpr FromServer command{13233};
	std::vector<DATA_EVERYDAY_TASK_ITEM> everyday_task_info;
};
using EverydayTaskList = SCMD13233;

// Request whether any everyday task is unfinished.
struct CCMD13234 {
	static constexpr FromClient command{13234};
};
using RequestEverydayTasksLeft = CCMD13234;
struct SCMD13234 {
	static constexpr FromServer command{13234};
	uint8_t flag = 0;
};
using EverydayTasksLeft = SCMD13234;

// Take an everyday task's reward.
struct CCMD13235 {
	static constexpr FromClient command{13235};
	int id = 0;
};
using ClaimEverydayTaskReward = CCMD13235;
struct SCMD13235 {
	static constexpr FromServer command{13235};
	int id = 0;
	uint8_t ret = 0;
};
using EverydayTaskRewardClaimed = SCMD13235;

struct DATA_SHOP_GOODS_ITEM {
	int id = 0;
	int16_t discount = 0; // current price, in percent of the full price
	int remain_seconds = 0; // -1 if the offer doesn't end
	int number = 0; // units that the player has already bought, -1 if there is no limit
};

// Request the offers of the main shop.
struct CCMD13241 {
	static constexpr FromClient command{13241};
};
using RequestMainShopGoods = CCMD13241;
struct SCMD13241 {
	static constexpr FromServer command{13241};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
};
using MainShopGoods = SCMD13241;

// Buy in the main shop.
struct CCMD13242 {
	static constexpr FromClient command{13242};
	int shop_id = 0;
	int buy_num = 0;
};
using BuyMainShopGoods = CCMD13242;
struct SCMD13242 {
	static constexpr FromServer command{13242};
	uint8_t ret = 0;
};
using MainShopGoodsBought = SCMD13242;

struct DATA_MYSTIC_SHOP_GOODS_ITEM {
	int cell_id = 0;
	int id = 0;
	int16_t discount = 0; // current price, in percent of the full price
	int buy_state = 0; // 1 if sold out
};

// Request the offers of the mystic merchant.
struct CCMD13243 {
	static constexpr FromClient command{13243};
};
using RequestMysticShopGoods = CCMD13243;
struct SCMD13243 {
	static constexpr FromServer command{13243};
	int remain_seconds = 0;
	int refresh_tools_num = 0;
	std::vector<DATA_MYSTIC_SHOP_GOODS_ITEM> shop_goods_info;
};
using MysticShopGoods = SCMD13243;

// Buy from the mystic merchant.
struct CCMD13244 {
	static constexpr FromClient command{13244};
	int cell_id = 0;
};
using BuyMysticGoods = CCMD13244;
struct SCMD13244 {
	static constexpr FromServer command{13244};
	uint8_t ret = 0;
};
using MysticGoodsBought = SCMD13244;

// Replace the offers of the mystic merchant by new ones.
struct CCMD13245 {
	static constexpr FromClient command{13245};
};
using RefreshMysticGoods = CCMD13245;
struct SCMD13245 {
	static constexpr FromServer command{13245};
	uint8_t ret = 0;
};
using MysticGoodsRefreshed = SCMD13245;

// Request the offers of the guild shop.
struct CCMD13247 {
	static constexpr FromClient command{13247};
};
using RequestGuildShopGoods = CCMD13247;
struct SCMD13247 {
	static constexpr FromServer command{13247};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
};
using GuildShopGoods = SCMD13247;

// Buy in the guild shop.
struct CCMD13248 {
	static constexpr FromClient command{13248};
	int shop_id = 0;
	int buy_num = 0;
};
using BuyGuildGoods = CCMD13248;
struct SCMD13248 {
	static constexpr FromServer command{13248};
	uint8_t ret = 0;
	int current_donate = 0;
};
using GuildGoodsBought = SCMD13248;

// Request the offers of the arena shop.
struct CCMD13250 {
	static constexpr FromClient command{13250};
};
using RequestArenaShopGoods = CCMD13250;
struct SCMD13250 {
	static constexpr FromServer command{13250};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
};
using ArenaShopGoods = SCMD13250;

// Buy in the arena shop.
struct CCMD13251 {
	static constexpr FromClient command{13251};
	int shop_id = 0;
	int buy_num = 0;
};
using BuyArenaGoods = CCMD13251;
struct SCMD13251 {
	static constexpr FromServer command{13251};
	uint8_t ret = 0;
	int arena_point = 0;
};
using ArenaGoodsBought = SCMD13251;

// Request the offers of the board game's shop.
struct CCMD13252 {
	static constexpr FromClient command{13252};
};
using RequestBoardGameShopGoods = CCMD13252;
struct SCMD13252 {
	static constexpr FromServer command{13252};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
	int rich_point = 0;
};
using BoardGameShopGoods = SCMD13252;

// Buy in the board game's shop.
struct CCMD13253 {
	static constexpr FromClient command{13253};
	int shop_id = 0;
	int buy_num = 0;
};
using BuyBoardGameGoods = CCMD13253;
struct SCMD13253 {
	static constexpr FromServer command{13253};
	uint8_t ret = 0;
	int rich_point = 0;
};
using BoardGameGoodsBought = SCMD13253;

// Request the offers of the shop of the halberd shooting event.
struct CCMD13254 {
	static constexpr FromClient command{13254};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using RequestHalberdShopGoods = CCMD13254;
struct SCMD13254 {
	static constexpr FromServer command{13254};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
	int act28_point = 0;
};
using HalberdShopGoods = SCMD13254;

// Buy in the shop of the halberd shooting event.
struct CCMD13255 {
	static constexpr FromClient command{13255};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int shop_id = 0;
	int buy_num = 0;
};
using BuyHalberdGoods = CCMD13255;
struct SCMD13255 {
	static constexpr FromServer command{13255};
	uint8_t ret = 0;
	int act28_point = 0;
};
using HalberdGoodsBought = SCMD13255;

// Request the offers of the shop for recharge points.
struct CCMD13256 {
	static constexpr FromClient command{13256};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using RequestRechargeShopGoods = CCMD13256;
struct SCMD13256 {
	static constexpr FromServer command{13256};
	std::vector<DATA_SHOP_GOODS_ITEM> shop_goods_info;
	int act51_point = 0;
};
using RechargeShopGoods = SCMD13256;

// Buy in the shop for recharge points.
struct CCMD13257 {
	static constexpr FromClient command{13257};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int shop_id = 0;
	int buy_num = 0;
};
using BuyRechargeShopGoods = CCMD13257;
struct SCMD13257 {
	static constexpr FromServer command{13257};
	uint8_t ret = 0;
	int act51_point = 0;
};
using RechargeShopGoodsBought = SCMD13257;

// Request the player's sign-ins of this week.
struct CCMD13260 {
	static constexpr FromClient command{13260};
};
using RequestWeeklySignIns = CCMD13260;
struct SCMD13260 {
	static constexpr FromServer command{13260};
	std::vector<uint8_t> sign_in_info; // one entry for each day of the week, 1 if the player has signed in
	uint8_t day_of_week = 0; // today's day of the week, from 1
	int resign_in_tools_num = 0;
};
using WeeklySignIns = SCMD13260;

// Sign in for today.
struct CCMD13261 {
	static constexpr FromClient command{13261};
};
using SignInToday = CCMD13261;
struct SCMD13261 {
	static constexpr FromServer command{13261};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using SignedInToday = SCMD13261;

// Sign in for an earlier day of this week.
struct CCMD13262 {
	static constexpr FromClient command{13262};
	uint8_t day_of_week = 0;
};
using SignInMissedDay = CCMD13262;
struct SCMD13262 {
	static constexpr FromServer command{13262};
	uint8_t day_of_week = 0;
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using MissedDaySignedIn = SCMD13262;

struct DATA_FUNCTION_REMAIN_TIMES {
	int function_id = 0;
	uint8_t remain_times = 0;
};

// Request how many times the player can still enter each game mode today.
struct CCMD13300 {
	static constexpr FromClient command{13300};
};
using RequestRemainingModeEntries = CCMD13300;
struct SCMD13300 {
	static constexpr FromServer command{13300};
	std::vector<DATA_FUNCTION_REMAIN_TIMES> fun_remain_times;
};
using RemainingModeEntries = SCMD13300;

// Request the number of unread mails.
struct CCMD13301 {
	static constexpr FromClient command{13301};
};
using RequestUnreadMailCount = CCMD13301;
struct SCMD13301 {
	static constexpr FromServer command{13301};
	int16_t num = 0;
};
using UnreadMailCount = SCMD13301;

struct DATA_EMAIL_ITEM {
	ObjId id;
	ObjId sender_id;
	std::string sender_name; // "system" if the game itself has sent the mail
	int timestamp = 0; // seconds until the mail is deleted
	std::string title;
	int status = 0; // 0 if unread
	int16_t attachment_num = 0;
	int16_t unread_attachment_num = 0; // number of attachments not taken yet
};

// Request the list of mails.
struct CCMD13302 {
	static constexpr FromClient command{13302};
};
using RequestMails = CCMD13302;
struct SCMD13302 {
	static constexpr FromServer command{13302};
	std::vector<DATA_EMAIL_ITEM> email_list;
};
using MailList = SCMD13302;

// Request the content of a mail, which marks it as read.
struct CCMD13303 {
	static constexpr FromClient command{13303};
	ObjId id;
};
using OpenMail = CCMD13303;
struct SCMD13303 {
	static constexpr FromServer command{13303};
	ObjId id;
	ObjId sender_id;
	std::string sender_name;
	int timestamp = 0; // seconds until the mail is deleted
	std::string title;
	std::string content;
	std::vector<DATA_REWARD_ITEM> attachment;
	int status = 0;
	std::vector<int> attachment_status; // 1 if already taken
};
using OpenedMail = SCMD13303;

// Unused: this client neither sends nor handles this message.
struct CCMD13304 {
	static constexpr FromClient command{13304};
	ObjId id;
};
struct SCMD13304 {
	static constexpr FromServer command{13304};
	ObjId id;
	ObjId sender_id;
	std::string sender_name;
	int timestamp = 0; // seconds until the mail is deleted
	std::string title;
	std::string content;
	std::vector<DATA_REWARD_ITEM> attachment;
	int status = 0;
	std::vector<int> attachment_status;
};

// Unused: this client neither sends nor handles this message.
struct CCMD13305 {
	static constexpr FromClient command{13305};
	ObjId id;
	int16_t index = 0;
};
struct SCMD13305 {
	static constexpr FromServer command{13305};
	uint8_t ret = 0;
};

// Take the attachments of one mail.
struct CCMD13306 {
	static constexpr FromClient command{13306};
	ObjId id;
};
using ClaimMailGift = CCMD13306;
struct SCMD13306 {
	static constexpr FromServer command{13306};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using MailGiftClaimed = SCMD13306;

// Delete one mail.
struct CCMD13307 {
	static constexpr FromClient command{13307};
	ObjId id;
};
using DeleteMail = CCMD13307;
struct SCMD13307 {
	static constexpr FromServer command{13307};
	uint8_t ret = 0;
};
using MailDeleted = SCMD13307;

// Take the attachments of all mails.
struct CCMD13308 {
	static constexpr FromClient command{13308};
};
using ClaimAllMailGifts = CCMD13308;
struct SCMD13308 {
	static constexpr FromServer command{13308};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using AllMailGiftsClaimed = SCMD13308;

// Delete all mails except those with unclaimed attachments.
struct CCMD13309 {
	static constexpr FromClient command{13309};
};
using CleanUpMailbox = CCMD13309;
struct SCMD13309 {
	static constexpr FromServer command{13309};
	uint8_t ret = 0;
};
using MailboxCleanedUp = SCMD13309;

// The player has found a demon.
struct SCMD13320 {
	static constexpr FromServer command{13320};
	ObjId demon_id;
};
using DemonFound = SCMD13320;

struct DATA_DEMON_INFO {
	ObjId demon_id;
	int demon_base_id = 0;
	ObjId player_id;
	std::string player_name;
	int64_t hp = 0;
	int64_t hp_lim = 0;
	ObjId cur_fighter_id;
	std::string cur_fighter_name;
	int fight_left_time = 0;
	int left_time = 0; // seconds until the demon escapes
	uint8_t reward_state = 0; // 1 if a reward can be taken
	uint8_t is_shared = 0; // 1 if the player who found the demon has shared it
	uint8_t is_new = 0;
};

// Request the demons that the player can fight, and the state of the demon hunt.
struct CCMD13321 {
	static constexpr FromClient command{13321};
};
using RequestDemonHuntState = CCMD13321;
struct SCMD13321 {
	static constexpr FromServer command{13321};
	uint8_t ret = 0;
	std::vector<DATA_DEMON_INFO> my_demon_infos;
	std::vector<DATA_DEMON_INFO> shared_demon_infos;
	int hero_card_num = 0;
	int hero_card_recover_left_time = 0;
	int contribution = 0;
	uint8_t rewards_times = 0;
	int call_times = 0;
	int kill_times = 0;
	int hero_card_buy_times = 0;
};
using DemonHuntState = SCMD13321;

// Request the state of one demon.
struct CCMD13322 {
	static constexpr FromClient command{13322};
	ObjId demon_id;
};
struct SCMD13322 {
	static constexpr FromServer command{13322};
	DATA_DEMON_INFO demon_info;
};
using DemonState = SCMD13322;

// Start a fight against a demon.
struct CCMD13323 {
	static constexpr FromClient command{13323};
	ObjId demon_id;
	uint8_t type = 0;
	uint8_t auto_buy = 0; // 1 to buy missing hero cards automatically
};
using StartDemonFight = CCMD13323;
struct SCMD13323 {
	static constexpr FromServer command{13323};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
	int power_times = 0; // factor for the strength of the player's hero
	int hero_card_num = 0;
};
using DemonFightStarted = SCMD13323;

// Report the result of a fight against a demon.
struct CCMD13324 {
	static constexpr FromClient command{13324};
	int cipher_key = 0;
	int64_t hp = 0;
};
using ReportDemonFight = CCMD13324;
struct SCMD13324 {
	static constexpr FromServer command{13324};
	uint8_t ret = 0;
	ObjId demon_id;
	ObjId owner_id;
	int demon_base_id = 0;
	int64_t demon_hp = 0;
	int64_t demon_hpLim = 0;
	int harm = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int contribution = 0;
	uint8_t is_shared = 0;
};
using DemonFightReported = SCMD13324;

// Share one of the player's demons with friends.
struct CCMD13325 {
	static constexpr FromClient command{13325};
	ObjId demon_id;
};
using ShareDemon = CCMD13325;
struct SCMD13325 {
	static constexpr FromServer command{13325};
	uint8_t ret = 0;
};
using DemonShared = SCMD13325;

// Unused: this client ignores this message.
struct SCMD13326 {
	static constexpr FromServer command{13326};
	ObjId demon_id;
};

// Cancel a fight against a demon. This client neither sends nor handles this message.
struct CCMD13327 {
	static constexpr FromClient command{13327};
};
struct SCMD13327 {
	static constexpr FromServer command{13327};
	uint8_t ret = 0;
};

// Buy hero cards, which a fight against a demon costs.
struct CCMD13328 {
	static constexpr FromClient command{13328};
};
using BuyHeroCard = CCMD13328;
struct SCMD13328 {
	static constexpr FromServer command{13328};
	uint8_t ret = 0;
	int hero_card_num = 0;
	int hero_card_buy_times = 0;
};
using HeroCardBought = SCMD13328;

// The player has regained a hero card.
struct SCMD13329 {
	static constexpr FromServer command{13329};
	int hero_card_num = 0;
};
using HeroCardRegained = SCMD13329;

// The server ends the fight against the demon.
struct SCMD13330 {
	static constexpr FromServer command{13330};
};
using DemonFightStopped = SCMD13330;

struct DATA_RANK_PLAYER {
	int rank = 0;
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	int power = 0;
	std::string guild_name;
	int contribution = 0; // points contributed to the demon hunt
};

// Request today's ranking by contribution to the demon hunt.
struct CCMD13331 {
	static constexpr FromClient command{13331};
};
using RequestDemonRanking = CCMD13331;
struct SCMD13331 {
	static constexpr FromServer command{13331};
	int player_rank = 0;
	std::vector<DATA_RANK_PLAYER> rank_players;
};
using DemonRanking = SCMD13331;

struct DATA_DEMON_RANK_REWARD {
	int id = 0;
	int start_rank = 0;
	int end_rank = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	std::vector<DATA_REWARD_ITEM> ext_rewards;
};

// Request the rewards for the ranking of the demon hunt.
struct CCMD13332 {
	static constexpr FromClient command{13332};
};
using RequestDemonRankRewards = CCMD13332;
struct SCMD13332 {
	static constexpr FromServer command{13332};
	std::vector<DATA_DEMON_RANK_REWARD> rewards;
};
using DemonRankRewards = SCMD13332;

struct DATA_DEMON_CONTRIBUTION_REWARD_STATE {
	uint8_t id = 0;
	uint8_t state = 0; // 1: not earned yet, 2: can be taken, 3: taken
};

// Request the states of the rewards for contributing to the demon hunt.
struct CCMD13333 {
	static constexpr FromClient command{13333};
};
using RequestDemonMeritRewards = CCMD13333;
struct SCMD13333 {
	static constexpr FromServer command{13333};
	std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> states;
};
using DemonMeritRewards = SCMD13333;

// Take all available rewards for contributing to the demon hunt.
struct CCMD13334 {
	static constexpr FromClient command{13334};
};
using ClaimDemonMeritRewards = CCMD13334;
struct SCMD13334 {
	static constexpr FromServer command{13334};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> states;
};
using DemonMeritRewardsClaimed = SCMD13334;

// Take the reward for a defeated demon.
struct CCMD13335 {
	static constexpr FromClient command{13335};
	ObjId demon_id;
};
using ClaimDemonReward = CCMD13335;
struct SCMD13335 {
	static constexpr FromServer command{13335};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using DemonRewardClaimed = SCMD13335;

// Summon a demon with gold.
struct CCMD13336 {
	static constexpr FromClient command{13336};
	uint8_t color = 0;
};
using SummonDemon = CCMD13336;
struct SCMD13336 {
	static constexpr FromServer command{13336};
	uint8_t ret = 0;
};
using DemonSummoned = SCMD13336;

// Tells who is fighting a demon now, and how many seconds are left.
struct SCMD13337 {
	static constexpr FromServer command{13337};
	ObjId demon_id;
	ObjId fighter_id;
	std::string fighter_name;
	uint8_t fight_left_time = 0;
};
using DemonFighterChanged = SCMD13337;

// Request the number of demons that can be fought.
struct CCMD13338 {
	static constexpr FromClient command{13338};
};
using RequestActiveDemonCount = CCMD13338;
struct SCMD13338 {
	static constexpr FromServer command{13338};
	uint8_t demon_num = 0;
};
using ActiveDemonCount = SCMD13338;

// Synchronise the countdown of a fight against a demon.
struct CCMD13339 {
	static constexpr FromClient command{13339};
	uint8_t time = 0;
};
using SetDemonFightTime = CCMD13339;
struct SCMD13339 {
	static constexpr FromServer command{13339};
	uint8_t time = 0;
};
using DemonFightTimeSet = SCMD13339;

// The demon hunt has opened or closed.
struct SCMD13340 {
	static constexpr FromServer command{13340};
	int time = 0; // 0: open, otherwise: closed
};
using DemonHuntAvailability = SCMD13340;

// Request yesterday's ranking by contribution to the demon hunt.
struct CCMD13341 {
	static constexpr FromClient command{13341};
};
using RequestYesterdaysDemonRanking = CCMD13341;
struct SCMD13341 {
	static constexpr FromServer command{13341};
	std::vector<DATA_RANK_PLAYER> rank_players;
};
using YesterdaysDemonRanking = SCMD13341;

// Report that the player has reached a checkpoint of the story, a tutorial or a dungeon.
struct CCMD13350 {
	static constexpr FromClient command{13350};
	int barrier_id = 0;
	std::string check_point;
};
using ReportCheckpointReached = CCMD13350;

struct DATA_LEVEL_REWARD_INFO {
	int type = 0;
	int level = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	uint8_t reward_state = 0; // 1: can be taken, 2: taken, otherwise: not reached
	int limit = 0; // number of players who can take the reward, -1 for no limit
	int already_num = 0;
};

struct DATA_ACT_RANK {
	int rank = 0;
	ObjId player_id;
	std::string player_name;
	uint8_t player_career = 0;
	int player_lv = 0;
	int point = 0;
};

struct DATA_TIME_ITEM {
	int16_t year = 0;
	uint8_t month = 0;
	uint8_t day = 0;
	uint8_t hour = 0;
	uint8_t minute = 0;
	uint8_t sec = 0;
};

struct DATA_ACT_INFO {
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0; // kind of the event: an ActivityKind
	uint8_t exist_untakereward = 0; // 1 if a reward can be taken
	std::vector<int> value; // counters whose meaning depends on the kind of event
	std::vector<DATA_LEVEL_REWARD_INFO> act_reward_infos;
	std::vector<DATA_ACT_RANK> act_rank_infos;
	// 0: open from start_time to end_time, above 1: open for this number of days, otherwise: unlimited.
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
};

// Request the current server events.
struct CCMD13400 {
	static constexpr FromClient command{13400};
};
using RequestActivities = CCMD13400;
struct SCMD13400 {
	static constexpr FromServer command{13400};
	std::vector<DATA_ACT_INFO> act_infos;
};
using ActivityList = SCMD13400;

// Take a reward of an event.
struct CCMD13401 {
	static constexpr FromClient command{13401};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	int level = 0;
};
using ClaimActivityReward = CCMD13401;
struct SCMD13401 {
	static constexpr FromServer command{13401};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	int level = 0;
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int already_num = 0;
	uint8_t has_remain_reward = 0;
};
using ActivityRewardClaimed = SCMD13401;

// Buy the fund of an event. The player pays once and gets rewards at certain levels.
struct CCMD13402 {
	static constexpr FromClient command{13402};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using BuyFund = CCMD13402;
struct SCMD13402 {
	static constexpr FromServer command{13402};
	uint8_t ret = 0;
	DATA_ACT_INFO act_info;
};
using FundBought = SCMD13402;

// Enter the scene of the box hunt.
struct CCMD13403 {
	static constexpr FromClient command{13403};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using EnterBoxHunt = CCMD13403;
struct SCMD13403 {
	static constexpr FromServer command{13403};
	uint8_t ret = 0;
	int scene_id = 0;
};
using BoxHuntEntered = SCMD13403;

// Pay gold to clear the cooldown of an event.
struct CCMD13404 {
	static constexpr FromClient command{13404};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
};
using EndActivityRest = CCMD13404;
struct SCMD13404 {
	static constexpr FromServer command{13404};
	uint8_t ret = 0;
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
};
using ActivityRestEnded = SCMD13404;

// Report the result of a box hunt.
struct CCMD13405 {
	static constexpr FromClient command{13405};
	int16_t points = 0;
	int16_t box1 = 0; // number of big boxes
	int16_t box2 = 0; // number of small boxes
};
using ReportBoxHunt = CCMD13405;

struct DATA_RANK_REWARDS_CONF {
	int start_rank = 0;
	int end_rank = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

// Request the rewards for the ranking of an event.
struct CCMD13406 {
	static constexpr FromClient command{13406};
	int16_t act_ins_id = 0;
};
using RequestActivityRankRewards = CCMD13406;
struct SCMD13406 {
	static constexpr FromServer command{13406};
	std::vector<DATA_RANK_REWARDS_CONF> rank_rewards_conf;
};
using ActivityRankRewards = SCMD13406;

// Request the state of the event that rewards small recharges.
struct CCMD13407 {
	static constexpr FromClient command{13407};
};
using RequestSmallRechargeState = CCMD13407;
struct SCMD13407 {
	static constexpr FromServer command{13407};
	uint8_t ret = 0;
	int money_need = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int times_per_day = 0;
	int remain_times = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
};
using SmallRechargeState = SCMD13407;

// Whether the event that rewards small recharges is open.
struct SCMD13408 {
	static constexpr FromServer command{13408};
	uint8_t active = 0;
};
using SmallRechargeOpen = SCMD13408;

// Whether the player can see the offer for the first recharge. This client never sends a request for it.
struct CCMD13409 {
	static constexpr FromClient command{13409};
};
struct SCMD13409 {
	static constexpr FromServer command{13409};
	uint8_t has_pay = 0;
	uint8_t reg_three_days = 0;
	uint8_t is_first_pay_activity = 0;
};
using FirstRechargeOffer = SCMD13409;

// Make an offering: let a lamp float on the river.
struct CCMD13410 {
	static constexpr FromClient command{13410};
	uint8_t fete_type = 0;
};
using FloatLamp = CCMD13410;
struct SCMD13410 {
	static constexpr FromServer command{13410};
	uint8_t ret = 0;
	uint8_t fete_type = 0;
	int remain_cd = 0;
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
};
using LampFloated = SCMD13410;

// Take the reward of the last lamp that the player put on the river.
struct CCMD13411 {
	static constexpr FromClient command{13411};
	uint8_t fete_type = 0;
};
using ClaimLampGift = CCMD13411;
struct SCMD13411 {
	static constexpr FromServer command{13411};
	uint8_t ret = 0;
	uint8_t fete_type = 0;
	int new_points = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
};
using LampGiftClaimed = SCMD13411;

// Request the ranking of an event.
struct CCMD13412 {
	static constexpr FromClient command{13412};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
};
using RequestActivityRank = CCMD13412;
struct SCMD13412 {
	static constexpr FromServer command{13412};
	int my_rank = 0; // 0 if the player isn't ranked
	int my_point = 0;
	std::vector<DATA_ACT_RANK> act_rank_infos;
	std::vector<DATA_RANK_REWARDS_CONF> rank_rewards_conf;
	int ext_condition = 0;
	std::vector<DATA_RANK_REWARDS_CONF> ext_rank_rewards_conf;
};
using ActivityRank = SCMD13412;

// Request the offers of the limited-time sale.
struct CCMD13413 {
	static constexpr FromClient command{13413};
};
using RequestLimitedSale = CCMD13413;
struct SCMD13413 {
	static constexpr FromServer command{13413};
	uint8_t ret = 0;
	int cur_charge_money = 0;
	std::vector<DATA_REWARD_ITEM> cur_charge_rewards;
	int remain_charge = 0;
	int cur_consume_gold = 0;
	std::vector<DATA_REWARD_ITEM> cur_consume_rewards;
	int remain_consume = 0;
	int remain_sec = 0; // seconds until the sale ends
};
using LimitedSale = SCMD13413;

// Replace the recharge offer of the limited-time sale by another one.
struct CCMD13414 {
	static constexpr FromClient command{13414};
};
using ChangeLimitedRecharge = CCMD13414;
struct SCMD13414 {
	static constexpr FromServer command{13414};
	int new_charge_money = 0;
	std::vector<DATA_REWARD_ITEM> new_charge_rewards;
	int remain_charge = 0;
};
using LimitedRecharge = SCMD13414;

// Buy the current offer of the limited-time sale for gold.
struct CCMD13415 {
	static constexpr FromClient command{13415};
};
using BuyLimitedOffer = CCMD13415;
struct SCMD13415 {
	static constexpr FromServer command{13415};
	uint8_t ret = 0;
	int new_consume_gold = 0;
	std::vector<DATA_REWARD_ITEM> new_consume_rewards;
	int remain_consume = 0;
};
using LimitedOfferBought = SCMD13415;

// Whether the limited-time sale is open.
struct SCMD13416 {
	static constexpr FromServer command{13416};
	uint8_t active = 0;
};
using LimitedSaleOpen = SCMD13416;

struct DATA_WISHING_INFO {
	int goods_index = 0;
	DATA_REWARD_ITEM goods_info;
	uint8_t state = 0; // 1 if already taken
};

struct DATA_WISHING_RECORD_ITEM {
	int int_day = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

// Request the state of the wishing pool.
struct CCMD13417 {
	static constexpr FromClient command{13417};
};
using RequestWishingPoolState = CCMD13417;
struct SCMD13417 {
	static constexpr FromServer command{13417};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	int tools_num = 0;
	int wishing_req = 0; // number of items that a wish costs
	int fresh_req = 0; // number of items that new prizes cost
	int wishing_remain_times = 0;
	int fresh_remain_times = 0;
	std::vector<DATA_WISHING_INFO> cur_wishing;
	std::vector<DATA_WISHING_RECORD_ITEM> wishing_record;
};
using WishingPoolState = SCMD13417;

// Make a wish at the wishing pool.
struct CCMD13418 {
	static constexpr FromClient command{13418};
	uint8_t type = 0; // 1: a single wish, 2: wishes for all remaining prizes
	uint8_t auto_buy = 0;
};
using MakeWish = CCMD13418;
struct SCMD13418 {
	static constexpr FromServer command{13418};
	uint8_t ret = 0;
	uint8_t type = 0;
	int tools_num = 0;
	std::vector<int> get_goods_index;
	std::vector<DATA_REWARD_ITEM> get_goods;
	int wishing_remain_times = 0;
	std::vector<DATA_WISHING_INFO> cur_wishing;
	std::vector<DATA_WISHING_RECORD_ITEM> wishing_record;
};
using WishMade = SCMD13418;

// Replace the prizes of the wishing pool by new ones.
struct CCMD13419 {
	static constexpr FromClient command{13419};
	uint8_t auto_buy = 0;
};
using ChangeWishes = CCMD13419;
struct SCMD13419 {
	static constexpr FromServer command{13419};
	uint8_t ret = 0;
	int tools_num = 0;
	int fresh_remain_times = 0;
	std::vector<DATA_WISHING_INFO> cur_wishing;
};
using WishesChanged = SCMD13419;

// Whether the wishing pool is open, and whether the player can make a wish.
struct SCMD13420 {
	static constexpr FromServer command{13420};
	uint8_t active = 0;
	uint8_t can_wish_by_star = 0;
};
using WishingPoolOpen = SCMD13420;

// Buy the items that wishes cost.
struct CCMD13421 {
	static constexpr FromClient command{13421};
	int buy_num = 0;
};
using BuyWishingTools = CCMD13421;
struct SCMD13421 {
	static constexpr FromServer command{13421};
	uint8_t ret = 0;
	int tools_num = 0;
};
using WishingToolsBought = SCMD13421;

struct DATA_ACT_INFO_SHORT {
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	uint8_t exist_untakereward = 0;
};

// Whether the one-yuan gift and the ten-yuan gift are open.
struct SCMD13423 {
	static constexpr FromServer command{13423};
	std::vector<DATA_ACT_INFO_SHORT> act_infos;
};
using SmallGifts = SCMD13423;

// Request the state of the one-yuan gift.
struct CCMD13424 {
	static constexpr FromClient command{13424};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using RequestOneYuanGift = CCMD13424;
struct SCMD13424 {
	static constexpr FromServer command{13424};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	std::vector<DATA_LEVEL_REWARD_INFO> act_reward_infos;
	uint8_t charge_show = 0; // 0 if the player has already bought the gift
	std::string order_id;
};
using OneYuanGift = SCMD13424;

// Request the state of the ten-yuan gift.
struct CCMD13425 {
	static constexpr FromClient command{13425};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using RequestTenYuanGift = CCMD13425;
struct SCMD13425 {
	static constexpr FromServer command{13425};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	uint8_t charge_show = 0; // 0 if the player has already bought the gift
	std::string order_id;
};
using TenYuanGift = SCMD13425;

// Submit the player's QQ number for the ten-yuan gift.
struct CCMD13426 {
	static constexpr FromClient command{13426};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	std::string qq_string;
};
using LeaveQQNumber = CCMD13426;
struct SCMD13426 {
	static constexpr FromServer command{13426};
	uint8_t ret = 0;
};
using QQNumberLeft = SCMD13426;

struct DATA_SHOOT_RECORD_ITEM {
	int index = 0;
	uint8_t sys = 0; // number of the target that the server has drawn
	uint8_t choose = 0; // number of the target that the player has chosen
	int points = 0;
};

// Request the state of the halberd shooting.
struct CCMD13427 {
	static constexpr FromClient command{13427};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
};
using RequestHalberdGameState = CCMD13427;
struct SCMD13427 {
	static constexpr FromServer command{13427};
	uint8_t ret = 0;
	uint8_t remain_free_times = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	int total_points = 0;
	int used_points = 0;
	std::vector<DATA_SHOOT_RECORD_ITEM> shoot_record;
};
using HalberdGameState = SCMD13427;

// Throw a halberd at a target.
struct CCMD13428 {
	static constexpr FromClient command{13428};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	uint8_t choose = 0; // number of the target, from 1 to 3
	uint8_t multi = 0; // factor for the price and the points: 1, 2, 4, 8 or 16
};
using GuessHalberdShot = CCMD13428;
struct SCMD13428 {
	static constexpr FromServer command{13428};
	uint8_t ret = 0;
	uint8_t remain_free_times = 0;
	int total_points = 0;
	int used_points = 0;
	std::vector<DATA_SHOOT_RECORD_ITEM> shoot_record;
};
using HalberdShot = SCMD13428;

// Whether the halberd shooting is open.
struct SCMD13429 {
	static constexpr FromServer command{13429};
	uint8_t active = 0;
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	uint8_t remain_free_times = 0;
};
using HalberdGameOpen = SCMD13429;

// Whether the prize roulette is open, and whether the player can draw.
struct SCMD13430 {
	static constexpr FromServer command{13430};
	uint8_t active = 0;
	uint8_t has_draw_chance = 0;
};
using RouletteOpen = SCMD13430;

struct DATA_ACT_DRAW_ITEM {
	int index = 0;
	DATA_REWARD_ITEM reward;
};

struct DATA_ACT_DRAW_RECORD_ITEM {
	std::string drawer_name;
	DATA_REWARD_ITEM reward;
};

// Request the state of the prize roulette.
struct CCMD13431 {
	static constexpr FromClient command{13431};
};
using RequestRouletteState = CCMD13431;
struct SCMD13431 {
	static constexpr FromServer command{13431};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	int16_t vip_draw_chance = 0;
	int16_t recharge_draw_chance = 0;
	std::vector<DATA_ACT_DRAW_ITEM> act_draw_conf;
	std::vector<DATA_ACT_DRAW_RECORD_ITEM> act_draw_record;
};
using RouletteState = SCMD13431;

// Draw a prize at the prize roulette.
struct CCMD13432 {
	static constexpr FromClient command{13432};
};
using TurnRoulette = CCMD13432;
struct SCMD13432 {
	static constexpr FromServer command{13432};
	uint8_t ret = 0;
	int16_t vip_draw_chance = 0;
	int16_t recharge_draw_chance = 0;
	DATA_ACT_DRAW_ITEM draw_result;
	std::vector<DATA_ACT_DRAW_RECORD_ITEM> act_draw_record;
};
using RouletteTurned = SCMD13432;

// Whether the lantern event is open. In this event, all players together submit lanterns for seven days to build a
// bridge.
struct SCMD13433 {
	static constexpr FromServer command{13433};
	uint8_t active = 0;
};
using DoubleSevenOpen = SCMD13433;

// Request how many lanterns the player and all players have submitted.
struct CCMD13434 {
	static constexpr FromClient command{13434};
};
using RequestDoubleSevenState = CCMD13434;
struct SCMD13434 {
	static constexpr FromServer command{13434};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	int player_req = 0;
	int all_req = 0;
	std::vector<DATA_REWARD_ITEM> player_rewards;
	std::vector<DATA_REWARD_ITEM> all_rewards;
	int player_submit = 0;
	int all_submit = 0;
};
using DoubleSevenState = SCMD13434;

// Submit a lantern.
struct CCMD13435 {
	static constexpr FromClient command{13435};
};
using SubmitLantern = CCMD13435;
struct SCMD13435 {
	static constexpr FromServer command{13435};
	uint8_t ret = 0;
	int player_submit = 0;
	int all_submit = 0;
};
using LanternSubmitted = SCMD13435;

// Take a reward of an event that has several types of rewards.
struct CCMD13436 {
	static constexpr FromClient command{13436};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	int16_t type = 0;
	int level = 0;
};
using ClaimTypedActivityReward = CCMD13436;
struct SCMD13436 {
	static constexpr FromServer command{13436};
	int act_suite_id = 0;
	int16_t act_ins_id = 0;
	int16_t act_temp_id = 0;
	int16_t type = 0;
	int level = 0;
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	uint8_t has_remain_reward = 0;
};
using TypedActivityRewardClaimed = SCMD13436;

// Trade all outdated goods for new ones.
struct CCMD13437 {
	static constexpr FromClient command{13437};
};
using TradeOldGoods = CCMD13437;
struct SCMD13437 {
	static constexpr FromServer command{13437};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> del_rewards;
	std::vector<DATA_REWARD_ITEM> add_rewards;
};
using OldGoodsTraded = SCMD13437;

// Request the goods that events add to the drops of dungeons.
struct CCMD13438 {
	static constexpr FromClient command{13438};
};
using RequestActivityDrops = CCMD13438;
struct SCMD13438 {
	static constexpr FromServer command{13438};
	std::vector<int> goods_id;
};
using ActivityDrops = SCMD13438;

// Whether the finger-guessing game is open.
struct SCMD13439 {
	static constexpr FromServer command{13439};
	uint8_t is_open = 0;
};
using FingerGuessOpen = SCMD13439;

// Enter the finger-guessing game.
struct CCMD13440 {
	static constexpr FromClient command{13440};
};
using EnterFingerGuess = CCMD13440;
struct SCMD13440 {
	static constexpr FromServer command{13440};
	uint8_t res = 0;
	uint8_t remain_times = 0;
};
using FingerGuessEntered = SCMD13440;

// Leave the finger-guessing game.
struct CCMD13441 {
	static constexpr FromClient command{13441};
};
using LeaveFingerGuess = CCMD13441;

// Search for an opponent in the finger-guessing game.
struct CCMD13442 {
	static constexpr FromClient command{13442};
};
using FindFingerGuessOpponent = CCMD13442;
struct SCMD13442 {
	static constexpr FromServer command{13442};
	uint8_t res = 0;
	uint8_t remain_times = 0;
};
using FingerGuessOpponentSought = SCMD13442;

struct DATA_FINGERGUESS_PLAYER {
	ObjId player_id;
	std::string player_name;
	uint8_t player_career = 0;
};

// The server has found an opponent for the finger-guessing game.
struct SCMD13443 {
	static constexpr FromServer command{13443};
	ObjId game_id;
	DATA_FINGERGUESS_PLAYER home_player;
	DATA_FINGERGUESS_PLAYER away_player;
	int token = 0;
};
using FingerGuessOpponentFound = SCMD13443;

// Choose a hand in the finger-guessing game.
struct CCMD13444 {
	static constexpr FromClient command{13444};
	ObjId game_id;
	int token = 0;
	uint8_t finger = 0; // 1: paper, 2: scissors, 4: rock
};
using ShowHand = CCMD13444;
struct SCMD13444 {
	static constexpr FromServer command{13444};
	uint8_t res = 0;
};
using HandShown = SCMD13444;

// Both players of the finger-guessing game have chosen a hand.
struct SCMD13445 {
	static constexpr FromServer command{13445};
	ObjId game_id;
	int new_token = 0; // 0 if the match is over
	uint8_t my_finger = 0; // 1: paper, 2: scissors, 4: rock
	uint8_t peer_finger = 0; // 1: paper, 2: scissors, 4: rock
	uint8_t my_result = 0; // 0: lost, 1: draw, 3: won
	int winner_skill = 0; // skill that the winner uses on the loser, 0 for the default
};
using HandsCompared = SCMD13445;

// Whether the multiplier roulette is open, and how many draws the player has left.
struct SCMD13447 {
	static constexpr FromServer command{13447};
	uint8_t active = 0;
	int16_t draw_chance = 0;
};
using MultiplierOpen = SCMD13447;

struct DATA_ACT_DRAW_MULTI_ITEM {
	int index = 0;
	int multi = 0; // the multiplier in hundredths, 0 for none
};

struct DATA_ACT_DRAW_MULTI_RECORD_ITEM {
	std::string drawer_name;
	int multi = 0; // the multiplier in hundredths, 0 for none
};

// Request the state of the multiplier roulette. A multiplier increases the gold from recharges.
struct CCMD13448 {
	static constexpr FromClient command{13448};
};
using RequestMultiplierState = CCMD13448;
struct SCMD13448 {
	static constexpr FromServer command{13448};
	uint8_t ret = 0;
	int day_flag = 0;
	DATA_TIME_ITEM start_time;
	DATA_TIME_ITEM end_time;
	int16_t vip_draw_chance = 0;
	int16_t recharge_draw_chance = 0;
	std::vector<DATA_ACT_DRAW_MULTI_ITEM> act_draw_conf;
	std::vector<DATA_ACT_DRAW_MULTI_RECORD_ITEM> act_draw_record;
	int cur_multi = 0; // the multiplier in hundredths, 0 for none
};
using MultiplierState = SCMD13448;

// Draw a multiplier at the multiplier roulette.
struct CCMD13449 {
	static constexpr FromClient command{13449};
};
using TurnMultiplier = CCMD13449;
struct SCMD13449 {
	static constexpr FromServer command{13449};
	uint8_t ret = 0;
	int16_t vip_draw_chance = 0;
	int16_t recharge_draw_chance = 0;
	DATA_ACT_DRAW_MULTI_ITEM draw_result;
	std::vector<DATA_ACT_DRAW_MULTI_RECORD_ITEM> act_draw_record;
};
using MultiplierTurned = SCMD13449;

// The player's multiplier for gold from recharges was used or has expired.
struct SCMD13450 {
	static constexpr FromServer command{13450};
};
using MultiplierLost = SCMD13450;

struct DATA_GENERAL_INFO {
	ObjId id;
	int base_id = 0; // row of the general in the design table
	int upgrade_exp = 0;
	int lv = 0;
	int star_lv = 0;
	std::vector<int> active_skill;
	std::vector<int> inactive_skill;
	uint8_t fight = 0; // 1 if the general fights beside the player
	uint8_t follow = 0;
	DATA_BATTLE_ATTR ba;
	int power = 0;
	int add_power = 0; // combat power that the general adds to the player's
};

// Request the player's generals.
struct CCMD13500 {
	static constexpr FromClient command{13500};
};
using RequestGenerals = CCMD13500;
struct SCMD13500 {
	static constexpr FromServer command{13500};
	std::vector<DATA_GENERAL_INFO> infos;
	int total_add_power = 0;
	DATA_BATTLE_ATTR total_add_ba;
};
using GeneralList = SCMD13500;

// Request the general who fights beside the player.
struct CCMD13501 {
	static constexpr FromClient command{13501};
};
using RequestFightingGeneral = CCMD13501;
struct SCMD13501 {
	static constexpr FromServer command{13501};
	std::optional<DATA_GENERAL_INFO> info;
};
using FightingGeneral = SCMD13501;

// Feed experience items to a general.
struct CCMD13502 {
	static constexpr FromClient command{13502};
	ObjId general_id;
	std::vector<DATA_REWARD_ITEM> materials;
};
using FeedGeneral = CCMD13502;
struct SCMD13502 {
	static constexpr FromServer command{13502};
	uint8_t ret = 0;
	DATA_GENERAL_INFO new_info;
	int total_add_power = 0;
	DATA_BATTLE_ATTR total_add_ba;
};
using GeneralFed = SCMD13502;

// Raise a general's star level.
struct CCMD13503 {
	static constexpr FromClient command{13503};
	ObjId general_id;
};
using UpgradeGeneralStar = CCMD13503;
struct SCMD13503 {
	static constexpr FromServer command{13503};
	uint8_t ret = 0;
	DATA_GENERAL_INFO new_info;
	int total_add_power = 0;
	DATA_BATTLE_ATTR total_add_ba;
};
using GeneralStarUpgraded = SCMD13503;

// Send a general into battle or call him back.
struct CCMD13504 {
	static constexpr FromClient command{13504};
	ObjId general_id;
	uint8_t type = 0; // 1: into battle, 0: back
};
using SetFightingGeneral = CCMD13504;
struct SCMD13504 {
	static constexpr FromServer command{13504};
	uint8_t ret = 0;
	uint8_t type = 0;
	int base_general_id = 0;
};
using FightingGeneralSet = SCMD13504;

// Recruit a general.
struct CCMD13505 {
	static constexpr FromClient command{13505};
	int base_general_id = 0;
};
using RecruitGeneral = CCMD13505;
struct SCMD13505 {
	static constexpr FromServer command{13505};
	uint8_t ret = 0;
	DATA_GENERAL_INFO new_info;
	int total_add_power = 0;
	DATA_BATTLE_ATTR total_add_ba;
};
using GeneralRecruited = SCMD13505;

namespace RedPacketState {
enum Value : uint8_t {
	REDPACKET_STATE_GRABABLE = 1,
	REDPACKET_STATE_GRABBED,
	REDPACKET_STATE_EXPIRED,
	REDPACKET_STATE_NOT_GRAB
};
}

struct DATA_RED_PACKET {
	ObjId id;
	ObjId sender_id;
	std::string sender_name;
	int money = 0;
	int num_limit = 0; // number of shares into which the gold is divided
	std::string max_money_receiver;
	int max_money = 0;
	int my_money = 0;
	int left_num = 0;
	RedPacketState::Value state{};
	int timestamp = 0; // Unix time
	int left_time = 0; // seconds
};

// Request the guild's red packets, which contain gold for its members.
struct CCMD13510 {
	static constexpr FromClient command{13510};
};
using RequestRedPackets = CCMD13510;
struct SCMD13510 {
	static constexpr FromServer command{13510};
	std::vector<DATA_RED_PACKET> red_packets;
	uint8_t remain_times = 0;
	uint8_t max_times = 0;
	int guild_member_num = 0;
};
using RedPacketList = SCMD13510;

// A red packet was sent or has changed.
struct SCMD13511 {
	static constexpr FromServer command{13511};
	DATA_RED_PACKET red_packet;
};
using RedPacketNews = SCMD13511;

// Send a red packet to the guild.
struct CCMD13512 {
	static constexpr FromClient command{13512};
	int money = 0;
	int num = 0;
};
using SendRedPacket = CCMD13512;
struct SCMD13512 {
	static constexpr FromServer command{13512};
	uint8_t ret = 0;
};
using RedPacketSent = SCMD13512;

// Take a share of a red packet.
struct CCMD13513 {
	static constexpr FromClient command{13513};
	ObjId red_packet_id;
};
using ClaimRedPacketShare = CCMD13513;
struct SCMD13513 {
	static constexpr FromServer command{13513};
	uint8_t ret = 0;
	ObjId red_packet_id;
	int money = 0;
};
using RedPacketShareClaimed = SCMD13513;

// The number of red packets from which the player can take a share.
struct SCMD13514 {
	static constexpr FromServer command{13514};
	int num = 0;
};
using AvailableRedPacketCount = SCMD13514;

struct DATA_REDPACKET_DETAIL_ITEM {
	std::string name;
	int gold = 0;
	int timestamp = 0; // Unix time
};

// Request the players who took shares of a red packet, and their amounts.
struct CCMD13515 {
	static constexpr FromClient command{13515};
	ObjId red_packet_id;
};
using RequestRedPacketShares = CCMD13515;
struct SCMD13515 {
	static constexpr FromServer command{13515};
	ObjId red_packet_id;
	std::vector<DATA_REDPACKET_DETAIL_ITEM> detail_items;
};
using RedPacketShares = SCMD13515;

// Report that a new player has reached a certain step, for statistics.
struct CCMD13990 {
	static constexpr FromClient command{13990};
	int event = 0; // a LogEventType
};
using ReportNewPlayerStep = CCMD13990;

struct DATA_MINOR_TARGET {
	int16_t id = 0;
	uint8_t reward_state = 0;
};

struct DATA_MAJOR_TARGET {
	uint8_t type = 0;
	uint8_t phase = 0;
	uint8_t reward_state = 0;
	std::vector<DATA_MINOR_TARGET> minor_targets;
};

// Unused: this client neither sends nor handles this message.
struct CCMD13991 {
	static constexpr FromClient command{13991};
};
struct SCMD13991 {
	static constexpr FromServer command{13991};
	std::vector<DATA_MAJOR_TARGET> major_targets;
};

// Unused: this client neither sends nor handles this message.
struct CCMD13992 {
	static constexpr FromClient command{13992};
	int16_t id = 0;
};
using ClaimMinorTargetReward = CCMD13992;
struct SCMD13992 {
	static constexpr FromServer command{13992};
	uint8_t ret = 0;
	int16_t id = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using MinorTargetRewardClaimed = SCMD13992;

// Unused: this client neither sends nor handles this message.
struct CCMD13993 {
	static constexpr FromClient command{13993};
	uint8_t type = 0;
	uint8_t phase = 0;
};
struct SCMD13993 {
	static constexpr FromServer command{13993};
	uint8_t ret = 0;
	uint8_t type = 0;
	uint8_t phase = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

struct DATA_TARGET {
	uint8_t type = 0;
	uint8_t phase = 0;
	uint8_t reward_state = 0; // 2 if the reward can be taken
};

// Request the player's growth targets.
struct CCMD13994 {
	static constexpr FromClient command{13994};
};
using RequestGrowthTargets = CCMD13994;
struct SCMD13994 {
	static constexpr FromServer command{13994};
	std::vector<DATA_TARGET> targets;
};
using GrowthTargets = SCMD13994;

// Take the reward of a growth target.
struct CCMD13995 {
	static constexpr FromClient command{13995};
	uint8_t type = 0;
};
using ClaimGrowthTargetReward = CCMD13995;
struct SCMD13995 {
	static constexpr FromServer command{13995};
	uint8_t ret = 0;
	uint8_t type = 0;
	uint8_t phase = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using GrowthTargetRewardClaimed = SCMD13995;

// Request the first players of the arena, power and level rankings.
struct CCMD13998 {
	static constexpr FromClient command{13998};
};
using RequestRankingChampions = CCMD13998;
struct SCMD13998 {
	static constexpr FromServer command{13998};
	DATA_RANK_PLAYER arena_info;
	DATA_RANK_PLAYER power_info;
	DATA_RANK_PLAYER level_info;
};
using RankingChampions = SCMD13998;

struct DATA_RANK_DATA {
	uint8_t type = 0;
	int player_rank = 0;
	std::vector<DATA_RANK_PLAYER> rank_players;
};

// Request all rankings.
struct CCMD13999 {
	static constexpr FromClient command{13999};
};
using RequestAllRankings = CCMD13999;
struct SCMD13999 {
	static constexpr FromServer command{13999};
	std::vector<DATA_RANK_DATA> data_list; // in this order: arena, power, level, ring, demon hunt
};
using AllRankings = SCMD13999;
