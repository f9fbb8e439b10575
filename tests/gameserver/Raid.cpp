/*
 * Runs a fight of players and bots against one boss and turns the damage into a ranking and
 * rewards. The Battle carries out the fight and reports hits and deaths through the two handlers
 * set in the constructor. From these, Raid keeps its own account of the boss's life, each
 * fighter's damage and the times of defeat. Fighters can join before or after startFight, and bots
 * become active as soon as both have happened.
 */
#include "gameserver/Raid.h"
#include "core/Enums.h"
#include "engine/Signal.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"

Raid::Raid(GameServer &server, ObjId scene) : battle(std::make_shared<Battle>(server, scene)), server(server)
{
	// The handlers hold a pointer to this Raid, so it must stay at the same address for as long as
	// the battle can report events.
	battle->on<MonsterHurt>([this](const MonsterHurt &hit) { onHit(hit); });
	battle->on<FighterDied>([this](const FighterDied &death) { onDefeated(death); });
}

// ---------------------------------------------------------------- the fighters

void Raid::addBot(DATA_SCENE_USER bot, std::vector<DATA_SKILL_INFO> skills)
{
	// Bots are spread over this area, so that they don't hide each other.
	constexpr int LEFT = 260, WIDTH = 700, BOTTOM = 62, DEPTH = 88;
	const int botIndex = fighters.size();
	// The steps of 37 and 29 share no factor with the width and depth, so positions repeat late.
	// Fighter 20 gets x = 260 + 740 % 700 = 300 and y = 62 + 580 % 88 = 114.
	bot.x = LEFT + botIndex * 37 % WIDTH;
	bot.y = BOTTOM + botIndex * 29 % DEPTH;
	bot.mount_id = 0;
	fillAttributeRecord(bot.battle_attr.emplace(), heroAttributesAtLevel(bot.lv));

	battle->join(bot);
	// Before the start, startFight activates the bots. The skills are used here before they are
	// moved into the fighter below.
	if(begun)
		battle->activateBot(bot.player_id, skills);
	fighters[bot.player_id] = {bot, std::move(skills)};
}

void Raid::addPlayer(Player &player)
{
	// Players start at different places, so that they don't hide each other.
	constexpr int FIRST_X = 260, FIRST_Y = 80, PLACES = 4, DISTANCE_X = 48, DISTANCE_Y = 12;
	// Counted before joining: the third player gets place 2, so x = 164 and y = 104. The fifth
	// starts again at the first place.
	const int place = battle->allPlayers().size() % PLACES;
	const int x = FIRST_X - DISTANCE_X * place, y = FIRST_Y + DISTANCE_Y * place;
	defeated.erase(player.id);
	battle->join(player, {.x = int16_t(x), .y = int16_t(y)});
	// Only the looks are replaced, so a player who comes back keeps the damage done before.
	fighters[player.id].looks = makeSceneUser(player);
}

Player *Raid::playerInFight(ObjId id) const
{
	const auto it = std::ranges::find(battle->allPlayers(), id, [](Player *player) { return player->id; });
	return it == battle->allPlayers().end() ? nullptr : *it;
}

void Raid::reviveBotsAfter(double seconds)
{
	for(auto &[fighterId, defeatTime] : std::map(defeated)) // a copy, since revived fighters are removed
		if(!isHuman(fighterId) && now() >= defeatTime + seconds)
			revive(fighterId);
}

int64_t Raid::revive(ObjId fighterId)
{
	defeated.erase(fighterId);
	const Fighter &fighter = fighters[fighterId];
	const Player *player = playerInFight(fighterId);

	// The life comes from the fighter's stored attributes, which addBot always sets, or else from
	// the player's role.
	int64_t life = 0;
	if(fighter.looks.battle_attr)
		life = fighter.looks.battle_attr->hpLim;
	else if(player)
		life = player->role.ba.hpLim;
	battle->sendToHost(SetFighterLife{fighterId, life, life});
	battle->pushAll(FighterLifeChanged{ObjType::eRole, fighterId, life, life});
	if(begun && !player)
		battle->activateBot(fighterId, fighter.skills);
	return life;
}

// ---------------------------------------------------------------- the fight

void Raid::startFight(const Boss &boss)
{
	constexpr int16_t BOSS_X = 1150, BOSS_Y = 105;
	constexpr double DAMAGE_SHARE = 0.05; // share of a hero's life that each hit of the boss takes
	begun = true;
	const BattleAttr hero = heroAttributesAtLevel(boss.level);
	DATA_BATTLE_ATTR strength;
	fillAttributeRecord(strength, hero);
	// With an attack of 200, 5 heroes and 60 seconds, the boss gets 60000 life.
	bossLife = strength.hp = strength.hpLim = hero.total_attack * boss.heroes * boss.seconds;
	// The hero's defence is added to the share of life: 100 defence and 2000 life give an attack
	// of 200.
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * DAMAGE_SHARE;

	const DATA_SCENE_MON monster{
		.instance_id = BOSS, .mid = boss.monster, .x = BOSS_X, .y = BOSS_Y, .battle_attr = strength};
	battle->sendToHost(AddMonsterToScene{.mon = monster});
	battle->pushAll(MonsterAddedToScene{.scene_id = battle->scene, .mon = monster});
	battle->sendToHost(SetMonstersActive{.flag = 1});
	for(auto &[fighterId, fighter] : fighters)
		if(!playerInFight(fighterId))
			battle->activateBot(fighterId, fighter.skills);
}

void Raid::endFight()
{
	over = true;
	battle->sendToHost(SetBattlePaused{.flag = 1});
}

void Raid::onHit(const MonsterHurt &hit)
{
	const auto attacker = fighters.find(hit.player_id);
	if(attacker == fighters.end() || over)
		return;
	// Damage beyond the remaining life isn't credited: a hit of 500 on the last 120 counts as 120.
	// This must come before bossLife is reduced.
	attacker->second.hurt += std::min<int64_t>(hit.hurt, bossLife);
	bossLife = std::max<int64_t>(0, bossLife - hit.hurt);
	lastAttacker = hit.player_id;
}

void Raid::onDefeated(const FighterDied &death)
{
	// The time of the defeat is what reviveBotsAfter waits on. The boss's death doesn't end the
	// raid by itself; that is left to onBossDefeated.
	if(death.instance_type == ObjType::eRole)
		defeated[death.instance_id] = the<WallClock>().now();
	else if(death.instance_id == BOSS)
		callIfSet(onBossDefeated);
}

std::vector<Raid::DamageRank> Raid::damageRanking() const
{
	constexpr int RATE_OF_ALL_DAMAGE = 10000;
	int64_t totalDamage = 0;
	for(auto &[fighterId, fighter] : fighters)
		totalDamage += fighter.hurt;

	std::vector<DamageRank> ranks;
	for(auto &[fighterId, fighter] : fighters) {
		if(fighter.hurt <= 0)
			continue;
		const int damage = std::min<int64_t>(fighter.hurt, INT32_MAX);
		// 3000 of 40000 damage gives 750, which is 7.5 %. The total can't be 0 here, since
		// fighters without damage were skipped.
		const int rate = fighter.hurt * RATE_OF_ALL_DAMAGE / totalDamage;
		ranks.push_back({0, &fighter.looks, damage, rate});
	}
	// Equal damage keeps the order of the fighters' ids but still gets different ranks.
	std::ranges::stable_sort(ranks, std::greater(), &DamageRank::hurt);
	for(size_t i = 0; i < ranks.size(); i++)
		ranks[i].rank = i + 1;
	return ranks;
}

// ---------------------------------------------------------------- rewards

void Raid::giveOrMailRewards(ObjId fighterId, int rank, const std::vector<DATA_REWARD_ITEM> &rewards) const
{
	if(Player *player = playerInFight(fighterId)) {
		giveRewards(*player, rewards);
		return;
	}
	const auto absentPlayer = findPlayerById(server, fighterId);
	// The global isHuman is meant, since the member of the same name is true only for players in
	// the fight. Bots get nothing.
	if(absentPlayer && ::isHuman(*absentPlayer))
		mailRewards(*absentPlayer, rank, rewards);
}

void Raid::mailRewards(Player &player, int rank, const std::vector<DATA_REWARD_ITEM> &rewards)
{
	putIntoMailBox(player, {.sender_name = "system",
							.title = "首领之战",
							.content = "这一战侠士出过力，名列第" + std::to_string(rank) + "。你的那一份在此。",
							.attachment = rewards});
}
