/*
 * Lets a guild call a beast for a price and fight it together. callBeast creates a BeastHunt and
 * stores it in the guild, members join it there, and their ticks drive it from preparation to the
 * end. endHunt then ranks and rewards the fighters, adds experience to the beast and removes the
 * hunt from the guild. Players still in the cave keep the hunt alive through their own pointers
 * until it closes and they are sent to town. The experience decides the level, and so the
 * strength, rewards and price, of the next beast.
 */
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
constexpr int BEAST = 42000101; // a monster
constexpr int MIN_GUILD_LEVEL = 2;
constexpr double HUNT_PREPARE_SECONDS = 15, HUNT_SECONDS = 300, BOT_REVIVAL_SECONDS = 20,
				 SECONDS_UNTIL_CAVE_CLOSES = 30;
constexpr double BEAST_SURVIVES_SECONDS = 75; // if all hunters fight without a pause

enum BeastState : uint8_t { LOCKED, WAITING, CALLED };

int beastLevel(const Guild &guild)
{
	int level = 1;
	// The experience is a total and isn't used up by a level. If levels 2 and 3 need 500 and 1200,
	// a beast with 900 is at level 2. A missing row ends the search, so the last row is the
	// highest level.
	const GuildBossRow *nextLevel = table<GuildCfg>().getGuildBoss(level + 1);
	while(nextLevel && guild.beast.exp >= nextLevel->exp) {
		level++;
		nextLevel = table<GuildCfg>().getGuildBoss(level + 1);
	}
	return level;
}

GuildBossState makeBeastState(const Guild &guild)
{
	BeastState state = WAITING;
	// A running hunt takes precedence over the guild's level.
	if(guild.beast.hunt)
		state = CALLED;
	else if(guild.level < MIN_GUILD_LEVEL)
		state = LOCKED;
	return {.game_status = state, .boss_lv = beastLevel(guild), .boss_exp = guild.beast.exp};
}
}

// Owned by the guild while the hunt lasts, and by the players in the cave until they leave. It
// refers back to the guild weakly, as two strong references would keep both alive forever.
class BeastHunt : public std::enable_shared_from_this<BeastHunt> {
public:
	// The fight starts 15 seconds after creation and ends at 315 seconds. The level is fixed now,
	// so the experience from this victory counts for the next beast.
	BeastHunt(GameServer &server, const std::shared_ptr<Guild> &guild)
		: guild(guild), level(beastLevel(*guild)), startTime(now() + HUNT_PREPARE_SECONDS),
		  endTime(startTime + HUNT_SECONDS), raid(server, CAVE)
	{
		raid.onBossDefeated = [this] { endHunt(true); };
		raid.battle->onPlayerLeft = [this](Player &player) { onPlayerLeft(player); };
		for(Player *bot : guildBotsForFights(*guild)) {
			raid.addBot(makeSceneUser(*bot), skillsOf(*bot));
			hunterCount++;
		}
	}

	void addPlayer(Player &player)
	{
		// Read once, so that both messages name the same start.
		const int secondsUntilStart = secondsUntil(startTime);
		player.push(GuildBossFightEntered{.prepare_time = secondsUntilStart, .remain_time = secondsUntilEnd()});
		raid.addPlayer(player);
		player.data<std::shared_ptr<BeastHunt>>() = shared_from_this();
		player.push(GuildBossCountdown{secondsUntilStart, secondsUntilEnd()});
	}

	void update()
	{
		// There is no check for a finished raid, because endHunt takes the hunt out of the guild,
		// through which updateGuildBoss finds it.
		if(!raid.isRunning() && now() >= startTime)
			startFight();
		// Tested before reviving and ranking, which make no sense once the time is up. The beast
		// has won in this case.
		if(now() >= endTime) {
			endHunt(false);
			return;
		}
		raid.reviveBotsAfter(BOT_REVIVAL_SECONDS);
		if(raid.isRunning())
			raid.sendDamageRanking<GuildBossDamageRanking>();
	}

	// huntEndedAt is 0 until the end, so without the first condition the cave would count as
	// closed from the beginning.
	bool isCaveClosed() const { return raid.isOver() && now() >= huntEndedAt + SECONDS_UNTIL_CAVE_CLOSES; }

private:
	// Rounds up, so the countdown shows 1 until the last second is over.
	int secondsUntilEnd() const { return std::ceil(endTime - now()); }

	void startFight()
	{
		constexpr int BASE_LEVEL = 16, HERO_LEVELS_PER_BEAST_LEVEL = 4;
		// Beast level 1 is made for heroes of level 20, beast level 3 for those of level 28.
		const int heroLevel = BASE_LEVEL + HERO_LEVELS_PER_BEAST_LEVEL * level; // the beast is made for such heroes
		raid.startFight({BEAST, heroLevel, double(hunterCount), BEAST_SURVIVES_SECONDS});
		// A start time of 0 tells the players that the fight has begun.
		raid.battle->pushAll(GuildBossCountdown{0, secondsUntilEnd()});
	}

	void onPlayerLeft(Player &player)
	{
		// An empty cave doesn't end the hunt: the guild still holds it, and members elsewhere
		// continue to drive it.
		raid.defeated.erase(player.id);
		// The player may hold the last reference to this hunt, so keep it until the end of this function.
		const auto keepAlive = std::exchange(player.data<std::shared_ptr<BeastHunt>>(), nullptr);
	}

	void endHunt(bool isBeastDefeated)
	{
		if(raid.isOver())
			return;
		// Comes before the rewards, so that a second call returns above and nothing is paid twice.
		raid.endFight();
		huntEndedAt = now();

		std::vector<DATA_GUILDBOSS_RANK_DETAIL> ranking;
		for(auto &fighter : raid.damageRanking()) {
			// The same row is shown to the players and used for paying, so both agree.
			ranking.push_back(makeRankingRow(fighter, isBeastDefeated));
			rewardFighter(ranking.back());
		}
		sendResult(ranking);

		const auto ownGuild = guild.lock();
		// The guild may be gone by now. The fighters have their coins already, and just the
		// guild's part is skipped.
		if(!ownGuild)
			return;
		if(isBeastDefeated) {
			constexpr int EXP_PER_VICTORY = 400, EXP_PER_FIGHTER = 60;
			// A victory with 5 fighters in the ranking gives 400 + 5 * 60 = 700 experience. A
			// defeat gives none.
			ownGuild->beast.exp += EXP_PER_VICTORY + EXP_PER_FIGHTER * int(ranking.size());
		}
		// The guild may hold the last reference to this hunt, so keep it until the end of this function.
		const auto keepAlive = std::exchange(ownGuild->beast.hunt, nullptr);
		// Sent after the hunt was removed and the experience was added; otherwise the members
		// would still see the beast as called, at its old level.
		ownGuild->sendToMembers(makeBeastState(*ownGuild));
	}

	DATA_GUILDBOSS_RANK_DETAIL makeRankingRow(const Raid::DamageRank &fighter, bool isBeastDefeated) const
	{
		constexpr int GLOW_MATERIAL = 91270001, LOWEST_RANK_WITH_MATERIAL = 3;
		// Takes a victory and one of the first three ranks. Coins and contribution are paid even
		// if the beast survives. A goods_id of 0 stands for no material.
		const bool getsMaterial = isBeastDefeated && fighter.rank <= LOWEST_RANK_WITH_MATERIAL;
		DATA_GUILDBOSS_RANK_DETAIL row{.rank = fighter.rank,
									   .player_id = fighter.who->player_id,
									   .player_name = fighter.who->name,
									   .player_lv = fighter.who->lv,
									   .career = fighter.who->career,
									   .hurt = fighter.hurt,
									   .goods_id = getsMaterial ? GLOW_MATERIAL : 0};
		for(auto &reward : table<GuildCfg>().getGuildBoss(level)->rewards) {
			// Anything but coins in this table is taken as contribution to the guild.
			if(reward.type == RewardType::eCoin)
				row.coin = reward.num;
			else
				row.guild_donate = reward.num;
		}
		return row;
	}

	void rewardFighter(const DATA_GUILDBOSS_RANK_DETAIL &row) const
	{
		std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, row.coin}};
		if(row.goods_id)
			rewards.push_back({RewardType::eGoods, 1, row.goods_id});
		// Takes an id instead of a player, because a fighter may have left the cave before the
		// end.
		raid.giveOrMailRewards(row.player_id, row.rank, rewards);

		const auto ownGuild = guild.lock();
		const auto *member = ownGuild ? ownGuild->findMember(row.player_id) : nullptr;
		// Contribution belongs to the guild, so fighters who are no longer members get none, and
		// neither do bots.
		if(member && isHuman(*member->player))
			addContribution(*member->player, row.guild_donate);
	}

	void sendResult(const std::vector<DATA_GUILDBOSS_RANK_DETAIL> &ranking) const
	{
		constexpr size_t MAX_ROWS = 10;
		GuildBossResult result;
		// The list is cut to 10 rows and is the same for all. Just player_info changes from player
		// to player, so those on lower ranks still see their own result.
		result.rank_list.assign(ranking.begin(), ranking.begin() + std::min(ranking.size(), MAX_ROWS));
		for(Player *player : raid.battle->allPlayers()) {
			const auto ownRow = std::ranges::find(ranking, player->id, &DATA_GUILDBOSS_RANK_DETAIL::player_id);
			if(ownRow != ranking.end())
				result.player_info = *ownRow;
			else // the player did no damage
				result.player_info = {.player_id = player->id,
									  .player_name = player->role.ga.name,
									  .player_lv = int16_t(player->role.ga.lv),
									  .career = uint8_t(player->role.ga.career)};
			player->push(result);
		}
	}

	const std::weak_ptr<Guild> guild;
	// Selects the row of rewards and the strength of the beast.
	const int level; // of the beast
	const double startTime, endTime; // on the wall clock
	double huntEndedAt = 0;
	int hunterCount = 1; // the bots, and one player
	Raid raid;
};

namespace {
bool mayCallBeast(Player &player, const Guild &guild)
{
	const int post = guildPost(player);
	return post == GUILD_POSITION::CHIEF ||
		   (post == GUILD_POSITION::VICE_CHIEF && guild.bossOption == Guild::CHIEF_AND_VICE_CHIEF);
}

enum CallRefusal : uint8_t { NOT_ALLOWED = 1, ALREADY_CALLED_TODAY, WEALTH_TOO_LOW, GUILD_LEVEL_TOO_LOW, ALREADY_HERE };

// Returns a CallRefusal, or 0.
uint8_t callBeast(Player &player)
{
	// Used for requests and for chiefs that are bots. All checks come before the price is taken,
	// so a refusal changes nothing. The running hunt is tested before the day, so
	// ALREADY_CALLED_TODAY means that today's hunt is over.
	const int today = the<Days>().dayNumber();
	const auto guild = Guild::of(player);
	if(!guild || !mayCallBeast(player, *guild))
		return NOT_ALLOWED;
	if(guild->beast.hunt)
		return ALREADY_HERE;
	if(guild->level < MIN_GUILD_LEVEL)
		return GUILD_LEVEL_TOO_LOW;
	if(guild->beast.calledOn == today)
		return ALREADY_CALLED_TODAY;
	const int price = priceOfBeast(*guild);
	if(guild->wealth < price)
		return WEALTH_TOO_LOW;

	guild->wealth -= price;
	guild->beast.calledOn = today;
	// Kept for the reply to members who try again on the same day.
	guild->beast.caller = player.role.ga.name;
	// The hunt must be in place before the state is sent, as its presence is what makes the state
	// CALLED.
	guild->beast.hunt = std::make_shared<BeastHunt>(player.server, guild);
	guild->sendToMembers(makeBeastState(*guild));
	return 0;
}

// If the chief is a bot, the beast is called at noon.
void callBeastAtNoon(Guild &guild)
{
	constexpr int NOON = 12;
	Player &chief = *guild.chief().player;
	const bool wasCalledToday = guild.beast.calledOn == the<Days>().dayNumber();
	// This runs with the ticks of the members. If the call is refused, for example for lack of
	// wealth, it is tried again until the hour is over; once it succeeds, calledOn stops it.
	if(!wasCalledToday && the<Days>().date().tm_hour == NOON && !isHuman(chief))
		callBeast(chief);
}

void updateGuildBoss(Player &player)
{
	// The player's own hunt, which may be finished and no longer known to the guild. Closing the
	// cave therefore can't depend on the guild's pointer.
	const auto ownHunt = player.data<std::shared_ptr<BeastHunt>>();
	if(ownHunt && ownHunt->isCaveClosed())
		enterScene(player, TOWN);

	const auto guild = Guild::of(player);
	if(!guild)
		return;
	callBeastAtNoon(*guild);
	// The copy keeps the hunt alive while endHunt clears the guild's pointer. Members don't have
	// to be in the cave to drive it.
	if(const auto hunt = guild->beast.hunt)
		hunt->update();
}

void enterCave(Player &player, const EnterGuildBossFight &)
{
	enum Refusal : uint8_t { NOT_CALLED = 1, NO_GUILD = 4 };
	// Joining works during preparation and fight. Once the hunt has ended, the guild has no
	// pointer to it and the answer is NOT_CALLED.
	const auto guild = Guild::of(player);
	if(!guild)
		player.push(GuildBossFightEntered{.ret = NO_GUILD});
	else if(!guild->beast.hunt)
		player.push(GuildBossFightEntered{.ret = NOT_CALLED});
	else
		guild->beast.hunt->addPlayer(player);
}

const Feature guildBoss([](GameServer &server) {
	server.callOnPlayerTick(updateGuildBoss);
	server.answer<RequestGuildBossState>([](Player &player, const RequestGuildBossState &) { sendBeastState(player); });
	server.answer<CallGuildBoss>([](Player &player, const CallGuildBoss &) {
		const uint8_t refusal = callBeast(player);
		const bool calledEarlier = refusal == ALREADY_CALLED_TODAY;
		// Names the earlier caller if the beast was called before. The guild can be used unchecked
		// here, since callBeast gives that refusal to members of a guild only.
		return GuildBossCalled{refusal, calledEarlier ? Guild::of(player)->beast.caller : player.role.ga.name};
	});
	server.answer<EnterGuildBossFight>(enterCave);
});
}

void sendBeastState(Player &player)
{
	const auto guild = Guild::of(player);
	// Players without a guild get a state with default values.
	player.push(guild ? makeBeastState(*guild) : GuildBossState());
}

int priceOfBeast(const Guild &guild)
{
	// The price rises or falls with the row of the current level. A row for level 1 must exist,
	// because beastLevel starts there without looking it up.
	return table<GuildCfg>().getGuildBoss(beastLevel(guild))->call_consume;
}
