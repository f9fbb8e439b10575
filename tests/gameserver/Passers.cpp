#include "gameserver/Passers.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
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
constexpr int STREET_LEFT = 200, STREET_RIGHT = 1400, STREET_Y = 90, STREET_WIDTH = 80, WALKS = 200;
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
		player->x = STREET_LEFT + upTo(STREET_RIGHT - STREET_LEFT);
		player->y = STREET_Y + upTo(STREET_WIDTH);
		passers.push_back({player, double(upTo(5))});
	}
}

void Passers::tick(double dt)
{
	time += dt;
	for(Passer &passer : passers)
		if(time >= passer.until)
			turn(passer);
}

void Passers::turn(Passer &passer)
{
	Player &player = *passer.player;
	if(passer.speed) {
		passer.speed = 0;
		passer.until = time + upTo(6);
		return stop(player, player.x, player.y);
	}
	const int to = STREET_LEFT + upTo(STREET_RIGHT - STREET_LEFT);
	passer.speed = to < player.x ? -WALKS : WALKS;
	passer.until = time + std::abs(to - player.x) / double(WALKS);
	walk(player, player.x, player.y, passer.speed, 0);
	player.x = to; // where it will stop
}
