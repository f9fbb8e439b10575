#include "gameserver/Hunt.h"
#include "config/tables/HuntCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_13.h"

// The hunt: lets players in, sells nets and time, and checks the results that clients report.
namespace {
enum Refusal : uint8_t { NO_TIMES = 1, RESTS, TOO_LOW, POOR = 1, OVER = 3, WRONG = 1, COUNTED, NO_REST = 2 };
constexpr int SECONDS = 60, REST = 300, NET = 10, MORE_TIME = 20, END_OF_REST = 20; // the last three in gold

uint8_t &left(Player &player)
{
	return player.today<ModeTimes>().left[FunctionIDS::Hunt];
}

int restOf(const HuntRecord &his)
{
	return secondsUntil(his.rested);
}

SCMD13212 enter(Player &player, const CCMD13212 &asked)
{
	auto &his = player.its<HuntRecord>();
	const HuntGroundRow *ground = table<HuntCfg>().get(asked.ground_id);
	if(!ground || player.role.ga.lv < ground->lv)
		return {TOO_LOW};
	if(!left(player) || restOf(his))
		return {uint8_t(left(player) ? RESTS : NO_TIMES)};
	left(player)--;
	his.ground = ground->id;
	his.key = 700 + his.key % 100 + ground->id;
	his.rested = the<WallClock>().now() + REST;
	return {0, asked.ground_id, his.key};
}

// Checks whether the reported animals live on this ground and are worth the reported points.
bool isTrue(const CCMD13214 &told, int ground)
{
	int points = 0;
	for(int id : told.id_list) {
		const HuntAnimalRow *animal = table<HuntCfg>().get_animal(id);
		if(!animal || animal->ground_id != ground)
			return false;
		points += animal->point;
	}
	return points == told.points;
}

SCMD13214 finish(Player &player, const CCMD13214 &told)
{
	auto &his = player.its<HuntRecord>();
	if(!his.ground)
		return {COUNTED};
	if(told.cipher_key != his.key || !isTrue(told, his.ground))
		return {WRONG};
	give(player, rewardsOf(table<HuntCfg>().getRewardByPoint(told.points, his.ground), player.role.ga.career));
	his.ground = 0;
	his.best = std::max(his.best, told.points);
	everydayTaskDone(player, FunctionIDS::Hunt);
	return {0, told.points, left(player)};
}

uint8_t buy(Player &player, int price)
{
	return !player.its<HuntRecord>().ground ? OVER : pay(player, RewardType::eGold, price) ? 0 : POOR;
}

const Kept best("hunt", [](Player &player, Chest &archive) {
	auto &hunt = player.its<HuntRecord>();
	archive(hunt.best, hunt.rested);
});

const Feature hunt([](GameServer &server) {
	answerByDay<CCMD13211>(server, [](Player &player) {
		const auto &hunt = player.its<HuntRecord>();
		return SCMD13211{left(player), hunt.best, SECONDS, restOf(hunt)};
	});
	server.answer<CCMD13212>(enter);
	server.answer<CCMD13213>([](Player &player, const CCMD13213 &) { return SCMD13213{buy(player, NET)}; });
	server.answer<CCMD13214>(finish);
	server.answer<CCMD13215>([](Player &player, const CCMD13215 &) { return SCMD13215{buy(player, MORE_TIME)}; });
	server.answer<CCMD13216>([](Player &player, const CCMD13216 &) {
		auto &hunt = player.its<HuntRecord>();
		if(!restOf(hunt) || !pay(player, RewardType::eGold, END_OF_REST))
			return SCMD13216{uint8_t(restOf(hunt) ? POOR : NO_REST)};
		hunt.rested = 0;
		return SCMD13216{};
	});
});
}
