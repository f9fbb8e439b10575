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
constexpr double GETS_READY = 15, LASTS = 300, STANDS = 75, RISES_AFTER = 20, EMPTIES_AFTER = 30; // seconds

enum NoCall : uint8_t { NOT_YOU = 1, CALLED_TODAY, NO_WEALTH, GUILD_TOO_SMALL, STANDS_THERE };
enum NoEntry : uint8_t { NOT_CALLED = 1, NO_GUILD = 4 };
enum State : uint8_t { CLOSED, WAITS, CALLED };

int levelOf(const Guild &guild)
{
	int level = 1;
	for(const GuildBossRow *next; (next = table<GuildCfg>().getGuildBoss(level + 1)) && guild.beast.exp >= next->exp;)
		level++;
	return level;
}

SCMD40100 stateOf(const Guild &guild)
{
	const State state = guild.beast.hunt ? CALLED : guild.level < OPENS_AT ? CLOSED : WAITS;
	return {.game_status = state, .boss_lv = levelOf(guild), .boss_exp = guild.beast.exp};
}
}

class BeastHunt : public std::enable_shared_from_this<BeastHunt> {
public:
	BeastHunt(GameServer &server, const std::shared_ptr<Guild> &guild)
		: guild(guild), level(levelOf(*guild)), opens(now() + GETS_READY), closes(opens + LASTS), raid(server, CAVE)
	{
		raid.bossFell = [this] { end(true); };
		raid.battle->left = [this](Player &who) {
			raid.fallen.erase(who.id);
			const auto alive = std::exchange(who.its<std::shared_ptr<BeastHunt>>(), nullptr);
		};
		for(Player *member : helpersOf(*guild)) {
			raid.bring(looksOf(*member), skillsOf(*member));
			fighters++;
		}
	}

	void enter(Player &player)
	{
		const int waits = secondsUntil(opens), left = std::ceil(closes - now());
		player.push(SCMD40102{.prepare_time = waits, .remain_time = left});
		raid.enter(player);
		player.its<std::shared_ptr<BeastHunt>>() = shared_from_this();
		player.push(SCMD40104{waits, left});
	}

	void goOn()
	{
		if(!raid.isOn() && now() >= opens) {
			// The beast is made for heroes of level HERO, and STEP levels more for each of its own.
			constexpr int HERO = 16, STEP = 4;
			raid.begin({BEAST, HERO + STEP * level, double(fighters), STANDS});
			raid.battle->pushAll(SCMD40104{0, int(std::ceil(closes - now()))});
		}
		if(now() >= closes)
			return end(false);
		for(auto &[who, since] : std::map(raid.fallen))
			if(!raid.isPlayed(who) && now() >= since + RISES_AFTER)
				raid.raise(who);
		if(raid.isOn())
			raid.tellHarm<SCMD40103>();
	}

	bool isEmptied() const { return raid.isOver() && now() >= overAt + EMPTIES_AFTER; }

private:
	void end(bool beaten)
	{
		constexpr int GROWS = 400, FOR_EACH = 60; // experience of the beast for a defeat, and for each fighter
		constexpr int LIGHT = 91270001, BEST = 3;
		if(raid.isOver())
			return;
		raid.end();
		overAt = now();
		const GuildBossRow &row = *table<GuildCfg>().getGuildBoss(level);
		SCMD40105 told;
		for(auto &it : raid.harm()) {
			DATA_GUILDBOSS_RANK_DETAIL shown{.rank = it.rank,
											 .player_id = it.who->player_id,
											 .player_name = it.who->name,
											 .player_lv = it.who->lv,
											 .career = it.who->career,
											 .hurt = it.hurt,
											 .goods_id = beaten && it.rank <= BEST ? LIGHT : 0};
			for(auto &reward : row.rewards)
				(reward.type == RewardType::eCoin ? shown.coin : shown.guild_donate) = reward.num;
			told.rank_list.push_back(shown);
			reward(shown);
		}
		for(Player *player : raid.battle->everybody()) {
			told.player_info = {.player_id = player->id,
								.player_name = player->role.ga.name,
								.player_lv = int16_t(player->role.ga.lv),
								.career = uint8_t(player->role.ga.career)};
			for(auto &it : told.rank_list)
				if(it.player_id == player->id)
					told.player_info = it;
			SCMD40105 page = told;
			constexpr size_t ROWS = 10;
			page.rank_list.resize(std::min(page.rank_list.size(), ROWS));
			player->push(page);
		}
		const auto its = guild.lock();
		if(!its)
			return;
		if(beaten)
			its->beast.exp += GROWS + FOR_EACH * int(told.rank_list.size());
		const auto alive = std::exchange(its->beast.hunt, nullptr);
		its->tell(stateOf(*its));
	}

	void reward(const DATA_GUILDBOSS_RANK_DETAIL &who) const
	{
		std::vector<DATA_REWARD_ITEM> share{{RewardType::eCoin, who.coin}};
		if(who.goods_id)
			share.push_back({RewardType::eGoods, 1, who.goods_id});
		raid.hand(who.player_id, who.rank, share);
		const auto its = guild.lock();
		if(const auto *member = its ? its->find(who.player_id) : nullptr; member && isPlayed(*member->player))
			earnContribution(*member->player, who.guild_donate);
	}

	const std::weak_ptr<Guild> guild;
	const int level;
	const double opens, closes; // on the wall clock
	double overAt = 0;
	int fighters = 1;
	Raid raid;
};

namespace {
uint8_t call(Player &player)
{
	const auto guild = Guild::of(player);
	const int post = postOf(player);
	if(!guild || !(post == GUILD_POSITION::CHIEF || (post == GUILD_POSITION::VICE_CHIEF && guild->bossOption == 2)))
		return NOT_YOU;
	if(guild->beast.hunt)
		return STANDS_THERE;
	if(guild->level < OPENS_AT)
		return GUILD_TOO_SMALL;
	if(guild->beast.calledOn == the<Days>().today())
		return CALLED_TODAY;
	const int price = table<GuildCfg>().getGuildBoss(levelOf(*guild))->call_consume;
	if(guild->wealth < price)
		return NO_WEALTH;
	guild->wealth -= price;
	guild->beast.calledOn = the<Days>().today();
	guild->beast.caller = player.role.ga.name;
	guild->beast.hunt = std::make_shared<BeastHunt>(player.server, guild);
	guild->tell(stateOf(*guild));
	return 0;
}

// If the chief is a bot, the beast is called at noon.
void callAtNoon(Guild &guild)
{
	constexpr int NOON = 12;
	Player &chief = *guild.chief().player;
	if(!isPlayed(chief) && the<Days>().date().tm_hour == NOON && guild.beast.calledOn != the<Days>().today())
		call(chief);
}

const Feature guildBoss([](GameServer &server) {
	server.go([](Player &player) {
		if(const auto hunt = player.its<std::shared_ptr<BeastHunt>>(); hunt && hunt->isEmptied())
			enterScene(player, TOWN);
		const auto guild = Guild::of(player);
		if(!guild)
			return;
		callAtNoon(*guild);
		if(const auto hunt = guild->beast.hunt)
			hunt->goOn();
	});
	server.answer<CCMD40100>([](Player &player, const CCMD40100 &) { tellBeast(player); });
	server.answer<CCMD40101>([](Player &player, const CCMD40101 &) {
		const uint8_t ret = call(player);
		return SCMD40101{ret, ret == CALLED_TODAY ? Guild::of(player)->beast.caller : player.role.ga.name};
	});
	server.answer<CCMD40102>([](Player &player, const CCMD40102 &) {
		const auto guild = Guild::of(player);
		if(guild && guild->beast.hunt)
			return guild->beast.hunt->enter(player);
		player.push(SCMD40102{.ret = guild ? NOT_CALLED : NO_GUILD});
	});
});
}

void tellBeast(Player &player)
{
	const auto guild = Guild::of(player);
	player.push(guild ? stateOf(*guild) : SCMD40100());
}
