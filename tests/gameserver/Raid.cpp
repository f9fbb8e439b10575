#include "gameserver/Raid.h"
#include "core/Enums.h"
#include "engine/Signal.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"

namespace {
constexpr int16_t BOSS_X = 1150, BOSS_Y = 105, FIRST_X = 260, Y = 80;
}

Raid::Raid(GameServer &server, ObjId scene) : battle(std::make_shared<Battle>(server, scene)), server(server)
{
	battle->on<MonsterHurt>([this](const MonsterHurt &hit) { onHit(hit); });
	battle->on<FighterDied>([this](const FighterDied &death) {
		if(death.instance_type == ObjType::eRole)
			defeated[death.instance_id] = the<WallClock>().now();
		else if(death.instance_id == BOSS)
			callIfSet(onBossDefeated);
	});
}

void Raid::addBot(DATA_SCENE_USER bot, std::vector<DATA_SKILL_INFO> skills)
{
	const int place = fighters.size();
	bot.x = FIRST_X + place * 37 % 700;
	bot.y = 62 + place * 29 % 88;
	bot.mount_id = 0;
	fillAttributeRecord(bot.battle_attr.emplace(), heroAttributesAtLevel(bot.lv));
	battle->join(bot);
	if(begun)
		battle->activateBot(bot.player_id, skills);
	fighters[bot.player_id] = {bot, std::move(skills)};
}

void Raid::addPlayer(Player &player)
{
	// Players start at different places, so that they don't hide each other.
	constexpr int16_t COLUMNS = 4, APART = 48, DEEP = 12;
	const int16_t place = battle->allPlayers().size() % COLUMNS;
	defeated.erase(player.id);
	battle->join(player, {.x = int16_t(FIRST_X - APART * place), .y = int16_t(Y + DEEP * place)});
	fighters[player.id].looks = makeSceneUser(player);
}

void Raid::startFight(const Boss &boss)
{
	constexpr double DAMAGE_SHARE = 0.05; // share of a hero's life that each hit of the boss takes
	begun = true;
	const BattleAttr hero = heroAttributesAtLevel(boss.level);
	DATA_BATTLE_ATTR strength;
	fillAttributeRecord(strength, hero);
	bossLife = strength.hp = strength.hpLim = hero.total_attack * boss.heroes * boss.seconds;
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * DAMAGE_SHARE;
	const DATA_SCENE_MON mon{
		.instance_id = BOSS, .mid = boss.monster, .x = BOSS_X, .y = BOSS_Y, .battle_attr = strength};
	battle->sendToHost(AddMonsterToScene{.mon = mon});
	battle->pushAll(MonsterAddedToScene{.scene_id = battle->scene, .mon = mon});
	battle->sendToHost(SetMonstersActive{.flag = 1}); // the boss begins to act
	for(auto &[id, who] : fighters)
		if(!playerInFight(id))
			battle->activateBot(id, who.skills);
}

void Raid::endFight()
{
	over = true;
	battle->sendToHost(SetBattlePaused{.flag = 1});
}

int64_t Raid::revive(ObjId fighterId)
{
	defeated.erase(fighterId);
	const Fighter &fighter = fighters[fighterId];
	const Player *player = playerInFight(fighterId);
	const int64_t hp = fighter.looks.battle_attr ? fighter.looks.battle_attr->hpLim
					   : player					 ? player->role.ba.hpLim
												 : 0;
	battle->sendToHost(SetFighterLife{fighterId, hp, hp});
	battle->pushAll(FighterLifeChanged{ObjType::eRole, fighterId, hp, hp});
	if(begun && !player)
		battle->activateBot(fighterId, fighter.skills);
	return hp;
}

Player *Raid::playerInFight(ObjId id) const
{
	const auto it = std::ranges::find(battle->allPlayers(), id, [](Player *player) { return player->id; });
	return it == battle->allPlayers().end() ? nullptr : *it;
}

void Raid::giveOrMailRewards(ObjId fighterId, int rank, const std::vector<DATA_REWARD_ITEM> &rewards) const
{
	if(Player *present = playerInFight(fighterId))
		giveRewards(*present, rewards);
	else if(const auto absent = findPlayerById(server, fighterId); absent && ::isHuman(*absent))
		mailRewards(*absent, rank, rewards);
}

void Raid::mailRewards(Player &player, int rank, const std::vector<DATA_REWARD_ITEM> &rewards)
{
	putIntoMailBox(player, {.sender_name = "system",
							.title = "首领之战",
							.content = "这一战侠士出过力，名列第" + std::to_string(rank) + "。你的那一份在此。",
							.attachment = rewards});
}

void Raid::onHit(const MonsterHurt &hit)
{
	const auto attacker = fighters.find(hit.player_id);
	if(attacker == fighters.end() || over)
		return;
	attacker->second.hurt += std::min<int64_t>(hit.hurt, bossLife);
	bossLife = std::max<int64_t>(0, bossLife - hit.hurt);
	lastAttacker = hit.player_id;
}

std::vector<Raid::DamageRank> Raid::damageRanking() const
{
	std::vector<DamageRank> ranks;
	int64_t all = 0;
	for(auto &[id, who] : fighters)
		all += who.hurt;
	for(auto &[id, who] : fighters)
		if(who.hurt > 0)
			ranks.push_back({0, &who.looks, int(std::min<int64_t>(who.hurt, INT32_MAX)), int(who.hurt * 10000 / all)});
	std::ranges::stable_sort(ranks, std::greater(), &DamageRank::hurt);
	for(size_t i = 0; i < ranks.size(); i++)
		ranks[i].rank = i + 1;
	return ranks;
}
