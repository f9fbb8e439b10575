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
	battle->on<SCMD12010>([this](const SCMD12010 &hit) { hits(hit); });
	battle->on<SCMD12011>([this](const SCMD12011 &death) {
		if(death.instance_type == ObjType::eRole)
			fallen[death.instance_id] = the<WallClock>().now();
		else if(death.instance_id == BOSS)
			callIfSet(bossFell);
	});
}

void Raid::bring(DATA_SCENE_USER who, std::vector<DATA_SKILL_INFO> skills)
{
	const int place = people.size();
	who.x = FIRST_X + place * 37 % 700;
	who.y = 62 + place * 29 % 88;
	who.mount_id = 0;
	setStrength(who.battle_attr.emplace(), heroAtLevel(who.lv));
	battle->join(who);
	if(begun)
		battle->wake(who.player_id, skills);
	people[who.player_id] = {who, std::move(skills)};
}

void Raid::enter(Player &player)
{
	constexpr int16_t PLACES = 4, APART = 48, DEEP = 12; // so that players don't hide each other
	const int16_t place = battle->everybody().size() % PLACES;
	fallen.erase(player.id);
	battle->join(player, {.x = int16_t(FIRST_X - APART * place), .y = int16_t(Y + DEEP * place)});
	people[player.id].looks = looksOf(player);
}

void Raid::begin(const Boss &boss)
{
	constexpr double BLOW = 0.05; // share of a hero's life that each hit of the boss takes
	begun = true;
	const BattleAttr hero = heroAtLevel(boss.level);
	DATA_BATTLE_ATTR strength;
	setStrength(strength, hero);
	life = strength.hp = strength.hpLim = hero.total_attack * boss.heroes * boss.seconds;
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * BLOW;
	const DATA_SCENE_MON mon{
		.instance_id = BOSS, .mid = boss.monster, .x = BOSS_X, .y = BOSS_Y, .battle_attr = strength};
	battle->tell(CCMD12006{.mon = mon});
	battle->pushAll(SCMD12006{.scene_id = battle->scene, .mon = mon});
	battle->tell(CCMD12607{.flag = 1}); // the boss begins to act
	for(auto &[id, who] : people)
		if(!played(id))
			battle->wake(id, who.skills);
}

void Raid::end()
{
	over = true;
	battle->tell(CCMD12606{.flag = 1});
}

int64_t Raid::raise(ObjId who)
{
	fallen.erase(who);
	const Fighter &fighter = people[who];
	const Player *player = played(who);
	const int64_t hp = fighter.looks.battle_attr ? fighter.looks.battle_attr->hpLim
					   : player					 ? player->role.ba.hpLim
												 : 0;
	battle->tell(CCMD12012{who, hp, hp});
	battle->pushAll(SCMD12012{ObjType::eRole, who, hp, hp});
	if(begun && !player)
		battle->wake(who, fighter.skills);
	return hp;
}

Player *Raid::played(ObjId id) const
{
	const auto it = std::ranges::find(battle->everybody(), id, [](Player *player) { return player->id; });
	return it == battle->everybody().end() ? nullptr : *it;
}

void Raid::hand(ObjId who, int rank, const std::vector<DATA_REWARD_ITEM> &share) const
{
	if(Player *there = played(who))
		give(*there, share);
	else if(const auto gone = playerOf(server, who); gone && ::isPlayed(*gone))
		post(*gone, rank, share);
}

void Raid::post(Player &to, int rank, const std::vector<DATA_REWARD_ITEM> &share)
{
	putIntoMailBox(to, {.sender_name = "system",
						.title = "首领之战",
						.content = "这一战侠士出过力，名列第" + std::to_string(rank) + "。你的那一份在此。",
						.attachment = share});
}

void Raid::hits(const SCMD12010 &hit)
{
	const auto by = people.find(hit.player_id);
	if(by == people.end() || over)
		return;
	by->second.hurt += std::min<int64_t>(hit.hurt, life);
	life = std::max<int64_t>(0, life - hit.hurt);
	lastHit = hit.player_id;
}

std::vector<Raid::Harm> Raid::harm() const
{
	std::vector<Harm> ranks;
	int64_t all = 0;
	for(auto &[id, who] : people)
		all += who.hurt;
	for(auto &[id, who] : people)
		if(who.hurt > 0)
			ranks.push_back({0, &who.looks, int(std::min<int64_t>(who.hurt, INT32_MAX)), int(who.hurt * 10000 / all)});
	std::ranges::stable_sort(ranks, std::greater(), &Harm::hurt);
	for(size_t i = 0; i < ranks.size(); i++)
		ranks[i].rank = i + 1;
	return ranks;
}
