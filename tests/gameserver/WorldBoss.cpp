#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"
#include "net/messages/pt_52.h"

// At his hour the world boss comes to all who have gathered. People whom nobody plays fill the place.
namespace {
constexpr ObjId SCENE{5000002};
constexpr int64_t BOSS = 5200001, FIRST_STRANGER = 5210001;
constexpr size_t PLACES = 50;
constexpr double GATHERS = 300, SOON = 15, LASTS = 480, RISES_AFTER = 20, RESTS = 60; // seconds
constexpr int16_t BOSS_X = 1150, BOSS_Y = 105, FIRST_X = 260, Y = 80;

struct Grade {
	int level, monster;
	uint8_t hour, minute;
};
constexpr Grade GRADES[] = {
	{15, 42000102, 12, 0}, {30, 42000103, 18, 0}, {45, 42000101, 20, 0}, {60, 42990204, 21, 30}};

enum Refusal : uint8_t { NONE, NOT_YET, BEATEN, TOO_WEAK, FULL };
enum NoRevival : uint8_t { NO_GOLD = 1, NOT_FALLEN = 3 };
enum State : uint8_t { UP = 1, OVER };

struct Chronicle { // what remains of the fights, by grade
	std::map<int, std::vector<DATA_WORLDBOSS_RANK_DETAIL>> rankings;
	std::map<int, DATA_WORLDBOSS_RANK_DETAIL> lastHits;
	std::map<int, int> beatenOn; // which day
};
struct Rest {
	std::map<int, double> until; // by grade, on the wall clock
};

double now()
{
	return the<WallClock>().now();
}

double untilHour(const Grade &grade) // seconds
{
	return the<ActivityCalendar>().all ? SOON : the<Days>().until(grade.hour, grade.minute);
}

DATA_SCENE_USER stranger(int number, int level)
{
	static constexpr const char *FAMILY[] = {"陆", "沈", "顾", "秦", "柳", "白", "方"},
								*GIVEN[] = {"行舟", "晚照", "听雨", "三更", "小满", "问灯"};
	DATA_SCENE_USER who{.player_id = ObjId(FIRST_STRANGER + number),
						.name = std::string(FAMILY[number % std::size(FAMILY)]) + GIVEN[number % std::size(GIVEN)],
						.career = uint8_t(number % 3 + 1),
						.gender = uint8_t(number / 3 % 2 + 1),
						.lv = int16_t(level + number % 5)};
	return who;
}

class BossFight : public std::enable_shared_from_this<BossFight> {
public:
	BossFight(GameServer &server, const Grade &grade)
		: grade(grade), opens(now() + untilHour(grade)), closes(opens + LASTS), server(server),
		  battle(std::make_shared<Battle>(server, SCENE))
	{
		battle->on<SCMD12010>([this](const SCMD12010 &hit) { hits(hit); });
		battle->on<SCMD12011>([this](const SCMD12011 &death) {
			if(death.instance_type == ObjType::eRole)
				fallen[death.instance_id] = now();
			else if(death.instance_id == ObjId(BOSS))
				end(true);
		});
		battle->left = [this](Player &who) { left(who); };
		gather();
	}

	const Grade &grade;
	const double opens, closes; // on the wall clock

	bool isFull() const { return battle->everybody().size() >= PLACES; }
	int64_t lifeLeft() const { return life; }
	void enter(Player &player)
	{
		battle->join(player, {.x = FIRST_X, .y = Y});
		known[player.id] = looksOf(player);
		player.its<std::shared_ptr<BossFight>>() = shared_from_this();
	}
	bool hasFallen(const Player &player) const { return fallen.contains(player.id); }

	void goOn()
	{
		if(over)
			return;
		if(!begun && now() >= opens)
			begin();
		if(begun && now() >= closes)
			return end(false);
		for(auto &[who, since] : std::map(fallen)) {
			if(now() < since + RISES_AFTER)
				continue;
			const int64_t hp = raise(who);
			if(Player *player = played(who))
				player->push(SCMD52007{hp});
		}
		if(begun && now() >= toldAt + 1) {
			toldAt = now();
			tellHurt();
		}
	}

	int64_t raise(ObjId who) // his life from now on
	{
		fallen.erase(who);
		const int64_t hp = known[who].battle_attr ? known[who].battle_attr->hpLim : played(who)->role.ba.hpLim;
		battle->tell(CCMD12012{who, hp, hp});
		battle->pushAll(SCMD12012{ObjType::eRole, who, hp, hp});
		if(begun && !played(who))
			battle->wake(who, skills[known[who].career]);
		return hp;
	}

	std::vector<DATA_WORLDBOSS_RANK_DETAIL> ranking() const
	{
		std::vector<DATA_WORLDBOSS_RANK_DETAIL> ranks;
		int64_t all = 0;
		for(auto &[id, its] : hurt)
			all += its;
		for(auto &[id, its] : hurt) {
			const DATA_SCENE_USER &who = known.at(id);
			ranks.push_back({.player_id = id,
							 .player_name = who.name,
							 .player_lv = who.lv,
							 .career = who.career,
							 .hurt = int(std::min<int64_t>(its, INT32_MAX)),
							 .hurt_rate = int(its * 10000 / std::max<int64_t>(all, 1))});
		}
		std::ranges::stable_sort(ranks, std::greater(), &DATA_WORLDBOSS_RANK_DETAIL::hurt);
		for(size_t i = 0; i < ranks.size(); i++)
			reward(ranks[i], i + 1);
		return ranks;
	}

private:
	Player *played(ObjId id) const
	{
		const auto it = std::ranges::find(battle->everybody(), id, [](Player *player) { return player->id; });
		return it == battle->everybody().end() ? nullptr : *it;
	}

	// The company first, then strangers; each as good as his level and the company's skills.
	void gather()
	{
		for(auto &it : company(server)) {
			skills[it->role.ga.career] = skillsOf(*it);
			people.push_back(looksOf(*it));
		}
		while(people.size() + 1 < PLACES)
			people.push_back(stranger(people.size(), grade.level));
		for(size_t i = 0; i < people.size(); i++) {
			DATA_SCENE_USER &who = people[i];
			who.x = FIRST_X + i * 37 % 700;
			who.y = 62 + i * 29 % 88;
			who.mount_id = 0;
			setStrength(who.battle_attr.emplace(), heroAtLevel(who.lv));
			known[who.player_id] = who;
			battle->join(who);
		}
	}

	void begin()
	{
		constexpr double SECONDS = 150, BLOW = 0.05; // he stands; of a hero's life that he takes
		begun = true;
		const BattleAttr hero = heroAtLevel(grade.level);
		DATA_BATTLE_ATTR strength;
		setStrength(strength, hero);
		life = strength.hp = strength.hpLim = hero.total_attack * PLACES * SECONDS;
		strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * BLOW;
		const DATA_SCENE_MON boss{
			.instance_id = ObjId(BOSS), .mid = grade.monster, .x = BOSS_X, .y = BOSS_Y, .battle_attr = strength};
		battle->tell(CCMD12006{.mon = boss});
		battle->pushAll(SCMD12006{.scene_id = SCENE, .mon = boss});
		for(auto &who : people)
			battle->wake(who.player_id, skills[who.career]);
		server.pushAll(SCMD52008{UP});
	}

	void hits(const SCMD12010 &hit)
	{
		if(!known.contains(hit.player_id) || over)
			return;
		hurt[hit.player_id] += std::min<int64_t>(hit.hurt, life);
		life = std::max<int64_t>(0, life - hit.hurt);
		lastHit = hit.player_id;
	}

	void tellHurt()
	{
		constexpr size_t TOLD = 10;
		const auto ranks = ranking();
		SCMD52005 told{.boss_hp = life};
		for(auto &it : ranks)
			if(told.rank_list.size() < TOLD)
				told.rank_list.push_back({it.rank, it.player_name, it.hurt, it.hurt_rate});
		for(Player *player : battle->everybody()) {
			const auto own = std::ranges::find(ranks, player->id, &DATA_WORLDBOSS_RANK_DETAIL::player_id);
			const bool ranked = own != ranks.end();
			told.rank = ranked ? own->rank : 0;
			told.hurt = ranked ? own->hurt : 0;
			told.hurt_rate = ranked ? own->hurt_rate : 0;
			player->push(told);
		}
	}

	void reward(DATA_WORLDBOSS_RANK_DETAIL &who, int rank) const
	{
		constexpr int FIRST = 800, LEAST = 80, STEP = 60; // coins for each level
		constexpr int WASH_STONE = 91170001, LIGHT = 91270001, BEST = 3;
		who.rank = rank;
		who.coin = grade.level * std::max(LEAST, FIRST - (rank - 1) * STEP);
		who.goods_id = rank <= BEST ? LIGHT : WASH_STONE;
	}

	void end(bool beaten)
	{
		if(std::exchange(over, true))
			return;
		tellHurt();
		battle->tell(CCMD12606{.flag = 1}); // nobody hurts anybody any more
		auto &chronicle = the<Chronicle>();
		const auto &ranks = chronicle.rankings[grade.level] = ranking();
		chronicle.lastHits[grade.level] = {};
		for(auto &it : ranks)
			if(it.player_id == lastHit && beaten)
				chronicle.lastHits[grade.level] = it;
		if(beaten)
			chronicle.beatenOn[grade.level] = the<Days>().today();
		server.pushAll(SCMD52008{OVER});
		for(Player *player : battle->everybody()) {
			SCMD52006 told{.rank_list = ranks, .last_hit_info = chronicle.lastHits[grade.level]};
			for(auto &it : ranks)
				if(it.player_id == player->id) {
					told.player_info = it;
					give(*player, {{RewardType::eCoin, it.coin}, {RewardType::eGoods, 1, it.goods_id}});
				}
			player->push(told);
		}
	}

	void left(Player &who)
	{
		const auto alive = shared_from_this();
		who.its<std::shared_ptr<BossFight>>() = nullptr;
		who.its<Rest>().until[grade.level] = now() + RESTS;
		fallen.erase(who.id);
	}

	GameServer &server;
	const std::shared_ptr<Battle> battle;
	std::vector<DATA_SCENE_USER> people;
	std::map<int, std::vector<DATA_SKILL_INFO>> skills; // by career
	std::map<ObjId, DATA_SCENE_USER> known;
	std::map<ObjId, int64_t> hurt;
	std::map<ObjId, double> fallen; // since
	int64_t life = 0;
	ObjId lastHit;
	double toldAt = 0;
	bool begun = false, over = false;
};

std::shared_ptr<BossFight> fightOf(GameServer &server, const Grade &grade)
{
	for(auto &player : server.players())
		if(const auto fight = player->its<std::shared_ptr<BossFight>>(); fight && &fight->grade == &grade)
			return fight;
	return nullptr;
}

bool isBeaten(const Grade &grade)
{
	const auto &days = the<Chronicle>().beatenOn;
	const auto it = days.find(grade.level);
	return !the<ActivityCalendar>().all && it != days.end() && it->second == the<Days>().today();
}

uint8_t refuses(const Player &player, const Grade &grade, const BossFight *fight)
{
	if(!fight && untilHour(grade) > GATHERS)
		return isBeaten(grade) ? BEATEN : NOT_YET;
	if(player.role.ga.lv < grade.level)
		return TOO_WEAK;
	return fight && fight->isFull() ? FULL : NONE;
}

void enter(Player &player, int level)
{
	const auto grade = std::ranges::find(GRADES, level, &Grade::level);
	if(grade == std::end(GRADES))
		return player.push(SCMD52002{.ret = NOT_YET});
	auto fight = fightOf(player.server, *grade);
	if(const uint8_t why = refuses(player, *grade, fight.get()))
		return player.push(SCMD52002{.ret = why});
	if(!fight)
		fight = std::make_shared<BossFight>(player.server, *grade);
	player.push(SCMD52002{.boss_instance_id = int(BOSS),
						  .boss_hp = fight->lifeLeft(),
						  .remain_start_time = int(std::ceil(fight->opens - now())),
						  .remain_end_time = int(std::ceil(fight->closes - now()))});
	fight->enter(player);
}

const Feature worldBoss([](GameServer &server) {
	server.go([](Player &player) {
		if(const auto fight = player.its<std::shared_ptr<BossFight>>())
			fight->goOn();
	});
	server.answer<CCMD52001>([](Player &player, const CCMD52001 &) {
		SCMD52001 all;
		for(auto &grade : GRADES) {
			const double rest = player.its<Rest>().until[grade.level] - now();
			const bool comes = untilHour(grade) <= GATHERS || fightOf(player.server, grade);
			all.ui_data.push_back({uint8_t(grade.level), grade.monster, grade.hour, grade.minute,
								   comes && player.role.ga.lv >= grade.level, int16_t(std::max(0.0, rest))});
		}
		return all;
	});
	server.answer<CCMD52002>([](Player &player, const CCMD52002 &asked) { enter(player, asked.boss_lv); });
	server.answer<CCMD52003>([](Player &, const CCMD52003 &) {}); // he asks for the town besides
	server.answer<CCMD52004>([](Player &player, const CCMD52004 &) {
		const auto fight = player.its<std::shared_ptr<BossFight>>();
		if(!fight || !fight->hasFallen(player))
			return SCMD52004{NOT_FALLEN};
		if(!pay(player, RewardType::eGold, table<Registry>().get("worldboss.revive_gold", 0)))
			return SCMD52004{NO_GOLD};
		return SCMD52004{NONE, fight->raise(player.id)};
	});
	server.answer<CCMD52006>([](Player &player, const CCMD52006 &asked) {
		auto &chronicle = the<Chronicle>();
		SCMD52006 told{.rank_list = chronicle.rankings[asked.boss_lv],
					   .last_hit_info = chronicle.lastHits[asked.boss_lv]};
		for(auto &it : told.rank_list)
			if(it.player_id == player.id)
				told.player_info = it;
		return told;
	});
});
}
