#include "config/tables/GuildCfg.h"
#include "core/Enums.h"
#include "gameserver/Guilds.h"
#include "gameserver/Progress.h"
#include "gameserver/Raid.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"
#include "net/messages/pt_40.h"

// Once a day a guild may call the beast of its cave. All members can fight it. Each victory makes the next one
// stronger.
namespace {
constexpr ObjId CAVE{5000012};
constexpr int BEAST = 42000101, OPENS_AT = 2; // the monster, and the required level of the guild
constexpr double HUNT_PREPARE_SECONDS = 15, HUNT_SECONDS = 300, BEAST_STRENGTH_SECONDS = 75, HUNT_REVIVE_AFTER = 20,
				 CAVE_CLOSES_AFTER = 30;

enum NoCall : uint8_t { NOT_YOU = 1, CALLED_TODAY, NO_WEALTH, GUILD_TOO_SMALL, STANDS_THERE };
enum NoEntry : uint8_t { NOT_CALLED = 1, NO_GUILD = 4 };
enum State : uint8_t { CLOSED, WAITS, CALLED };

int beastLevel(const Guild &guild)
{
	int level = 1;
	for(const GuildBossRow *next; (next = table<GuildCfg>().getGuildBoss(level + 1)) && guild.beast.exp >= next->exp;)
		level++;
	return level;
}

GuildBossState makeBeastState(const Guild &guild)
{
	const State state = guild.beast.hunt ? CALLED : guild.level < OPENS_AT ? CLOSED : WAITS;
	return {.game_status = state, .boss_lv = beastLevel(guild), .boss_exp = guild.beast.exp};
}
}

class BeastHunt : public std::enable_shared_from_this<BeastHunt> {
public:
	BeastHunt(GameServer &server, const std::shared_ptr<Guild> &guild)
		: guild(guild), level(beastLevel(*guild)), opensAt(now() + HUNT_PREPARE_SECONDS),
		  closesAt(opensAt + HUNT_SECONDS), raid(server, CAVE)
	{
		raid.onBossDefeated = [this] { endHunt(true); };
		raid.battle->onPlayerLeft = [this](Player &player) {
			raid.defeated.erase(player.id);
			const auto alive = std::exchange(player.data<std::shared_ptr<BeastHunt>>(), nullptr);
		};
		for(Player *member : guildBotsForFights(*guild)) {
			raid.addBot(makeSceneUser(*member), skillsOf(*member));
			fighters++;
		}
	}

	void addPlayer(Player &player)
	{
		const int waits = secondsUntil(opensAt), left = std::ceil(closesAt - now());
		player.push(GuildBossFightEntered{.prepare_time = waits, .remain_time = left});
		raid.addPlayer(player);
		player.data<std::shared_ptr<BeastHunt>>() = shared_from_this();
		player.push(GuildBossCountdown{waits, left});
	}

	void update()
	{
		if(!raid.isRunning() && now() >= opensAt) {
			// The beast is made for heroes of level HERO + STEP * `level`.
			constexpr int HERO = 16, STEP = 4;
			raid.startFight({BEAST, HERO + STEP * level, double(fighters), BEAST_STRENGTH_SECONDS});
			raid.battle->pushAll(GuildBossCountdown{0, int(std::ceil(closesAt - now()))});
		}
		if(now() >= closesAt)
			return endHunt(false);
		for(auto &[who, since] : std::map(raid.defeated))
			if(!raid.isHuman(who) && now() >= since + HUNT_REVIVE_AFTER)
				raid.revive(who);
		if(raid.isRunning())
			raid.sendDamageRanking<GuildBossDamageRanking>();
	}

	bool isCaveClosed() const { return raid.isOver() && now() >= endedAt + CAVE_CLOSES_AFTER; }

private:
	void endHunt(bool beaten)
	{
		// A defeated beast gains GROWS points of experience, and FOR_EACH more for each fighter.
		constexpr int GROWS = 400, FOR_EACH = 60;
		constexpr int LIGHT = 91270001, BEST = 3;
		if(raid.isOver())
			return;
		raid.endFight();
		endedAt = now();
		const GuildBossRow &row = *table<GuildCfg>().getGuildBoss(level);
		GuildBossResult result;
		for(auto &it : raid.damageRanking()) {
			DATA_GUILDBOSS_RANK_DETAIL shown{.rank = it.rank,
											 .player_id = it.who->player_id,
											 .player_name = it.who->name,
											 .player_lv = it.who->lv,
											 .career = it.who->career,
											 .hurt = it.hurt,
											 .goods_id = beaten && it.rank <= BEST ? LIGHT : 0};
			for(auto &reward : row.rewards)
				(reward.type == RewardType::eCoin ? shown.coin : shown.guild_donate) = reward.num;
			result.rank_list.push_back(shown);
			rewardFighter(shown);
		}
		for(Player *player : raid.battle->allPlayers()) {
			result.player_info = {.player_id = player->id,
								  .player_name = player->role.ga.name,
								  .player_lv = int16_t(player->role.ga.lv),
								  .career = uint8_t(player->role.ga.career)};
			for(auto &it : result.rank_list)
				if(it.player_id == player->id)
					result.player_info = it;
			GuildBossResult page = result;
			constexpr size_t ROWS = 10;
			page.rank_list.resize(std::min(page.rank_list.size(), ROWS));
			player->push(page);
		}
		const auto ownGuild = guild.lock();
		if(!ownGuild)
			return;
		if(beaten)
			ownGuild->beast.exp += GROWS + FOR_EACH * int(result.rank_list.size());
		const auto alive = std::exchange(ownGuild->beast.hunt, nullptr);
		ownGuild->sendToMembers(makeBeastState(*ownGuild));
	}

	void rewardFighter(const DATA_GUILDBOSS_RANK_DETAIL &fighter) const
	{
		std::vector<DATA_REWARD_ITEM> share{{RewardType::eCoin, fighter.coin}};
		if(fighter.goods_id)
			share.push_back({RewardType::eGoods, 1, fighter.goods_id});
		raid.giveOrMailRewards(fighter.player_id, fighter.rank, share);
		const auto ownGuild = guild.lock();
		if(const auto *member = ownGuild ? ownGuild->findMember(fighter.player_id) : nullptr;
		   member && isHuman(*member->player))
			addContribution(*member->player, fighter.guild_donate);
	}

	const std::weak_ptr<Guild> guild;
	const int level;
	const double opensAt, closesAt; // on the wall clock
	double endedAt = 0;
	int fighters = 1;
	Raid raid;
};

namespace {
uint8_t callBeast(Player &player)
{
	const auto guild = Guild::of(player);
	const int post = guildPost(player);
	if(!guild || !(post == GUILD_POSITION::CHIEF || (post == GUILD_POSITION::VICE_CHIEF && guild->bossOption == 2)))
		return NOT_YOU;
	if(guild->beast.hunt)
		return STANDS_THERE;
	if(guild->level < OPENS_AT)
		return GUILD_TOO_SMALL;
	if(guild->beast.calledOn == the<Days>().dayNumber())
		return CALLED_TODAY;
	const int price = table<GuildCfg>().getGuildBoss(beastLevel(*guild))->call_consume;
	if(guild->wealth < price)
		return NO_WEALTH;
	guild->wealth -= price;
	guild->beast.calledOn = the<Days>().dayNumber();
	guild->beast.caller = player.role.ga.name;
	guild->beast.hunt = std::make_shared<BeastHunt>(player.server, guild);
	guild->sendToMembers(makeBeastState(*guild));
	return 0;
}

// If the chief is a bot, the beast is called at noon.
void callBeastAtNoon(Guild &guild)
{
	constexpr int NOON = 12;
	Player &chief = *guild.chief().player;
	if(!isHuman(chief) && the<Days>().date().tm_hour == NOON && guild.beast.calledOn != the<Days>().dayNumber())
		callBeast(chief);
}

const Feature guildBoss([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		if(const auto hunt = player.data<std::shared_ptr<BeastHunt>>(); hunt && hunt->isCaveClosed())
			enterScene(player, TOWN);
		const auto guild = Guild::of(player);
		if(!guild)
			return;
		callBeastAtNoon(*guild);
		if(const auto hunt = guild->beast.hunt)
			hunt->update();
	});
	server.answer<RequestGuildBossState>([](Player &player, const RequestGuildBossState &) { sendBeastState(player); });
	server.answer<CallGuildBoss>([](Player &player, const CallGuildBoss &) {
		const uint8_t ret = callBeast(player);
		return GuildBossCalled{ret, ret == CALLED_TODAY ? Guild::of(player)->beast.caller : player.role.ga.name};
	});
	server.answer<EnterGuildBossFight>([](Player &player, const EnterGuildBossFight &) {
		const auto guild = Guild::of(player);
		if(guild && guild->beast.hunt)
			return guild->beast.hunt->addPlayer(player);
		player.push(GuildBossFightEntered{.ret = guild ? NOT_CALLED : NO_GUILD});
	});
});
}

void sendBeastState(Player &player)
{
	const auto guild = Guild::of(player);
	player.push(guild ? makeBeastState(*guild) : GuildBossState());
}
