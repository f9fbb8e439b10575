#include "gameserver/Passers.h"
#include "gameserver/Company.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_11.h"
#include <cmath>

namespace {
constexpr struct {
	const char *name;
	int career, gender;
	int mount = 0, wing = 0, title = 0, light = 0;
} PEOPLE[] = {{"纸鸢", 2, 2, 0, 7, 5},
			  {"老更夫", 1, 1, 0, 0, 10},
			  {"苏灯儿", 3, 1, 42000807, 0, 4},
			  {"顾三郎", 1, 1, 0, 23, 9, 7304}};
constexpr int STOPS[] = {640, 1020, 1440, 1540, 1920, 2030}; // x positions, between the characters who live in the town
constexpr int LANE = 146, WALKS = 200; // y position, behind these characters; walking speed
constexpr int SPEAKS_AFTER = 25; // minimum seconds between two chat messages
constexpr const char *LINES[] = {"台上今晚演哪一出？", "谁家的影子跑丢了，来茶楼领。", "收旧灯笼，破的也要，亮的加钱。",
								 "听说黑风关的牛首将军二十年没倒过。", "走慢点，影子跟不上。"};
}

Passers::Passers(GameServer &server)
{
	for(auto &person : PEOPLE) {
		const auto player = server.makeRole(ACCOUNT, person.name, person.career, person.gender);
		auto &role = player->role.ga;
		role.lv = upTo(30);
		role.mount_id = person.mount;
		role.wing_id = person.wing;
		role.title_id = person.title;
		role.shining_weapon = person.light;
		growStrong(*player);
		player->scene = TOWN;
		player->x = freeStop();
		player->y = LANE;
		passers.push_back({player, double(upTo(5))});
	}
}

void Passers::tick(double dt)
{
	time += dt;
	for(Passer &passer : passers)
		if(time >= passer.until)
			turn(passer);
	if(time < speaksAt)
		return;
	speaksAt = time + SPEAKS_AFTER + upTo(SPEAKS_AFTER);
	const auto &speaker = passers[upTo(passers.size()) - 1].player;
	speaker->server.pushAll(spoken<SCMD11001>(*speaker, LINES[upTo(std::size(LINES)) - 1]));
}

int Passers::freeStop()
{
	std::vector<int> free(std::begin(STOPS), std::end(STOPS));
	for(const Passer &passer : passers)
		std::erase(free, passer.player->x);
	return free[upTo(free.size()) - 1];
}

void Passers::turn(Passer &passer)
{
	Player &player = *passer.player;
	if(passer.speed) {
		passer.speed = 0;
		passer.until = time + upTo(6);
		return stop(player, player.x, player.y);
	}
	const int to = freeStop();
	passer.speed = to < player.x ? -WALKS : WALKS;
	passer.until = time + std::abs(to - player.x) / double(WALKS);
	walk(player, player.x, player.y, passer.speed, 0);
	player.x = to; // where the bot will stop
}
