/*
 * Creates a few bots in the town and lets them alternate between standing at a stop and walking to
 * another one. Each tick advances a common clock, against which the time of each bot's next change
 * and of the next chat message is checked. A bot's x is its destination while it walks, so that
 * stops are reserved as soon as a bot sets out.
 */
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
constexpr int WALK_Y = 146, WALK_SPEED = 200; // WALK_Y: behind the characters who live in the town
constexpr int MIN_CHAT_PAUSE = 25; // minimum seconds between two chat messages
constexpr const char *CHAT_LINES[] = {"台上今晚演哪一出？", "谁家的影子跑丢了，来茶楼领。",
									  "收旧灯笼，破的也要，亮的加钱。", "听说黑风关的牛首将军二十年没倒过。",
									  "走慢点，影子跟不上。"};
}

Passers::Passers(GameServer &server)
{
	for(auto &person : PEOPLE) {
		const int number = GameServer::PASSER_BOTS + passers.size();
		const auto player = server.createBot(number, ACCOUNT, person.name, person.career, person.gender);
		auto &role = player->role.ga;
		role.lv = randomUpTo(30);
		role.mount_id = person.mount;
		role.wing_id = person.wing;
		role.title_id = person.title;
		role.shining_weapon = person.light;
		recalculateAttributes(*player);
		player->scene = TOWN;
		player->x = findFreeStop();
		player->y = WALK_Y;
		passers.push_back({player, double(randomUpTo(5))});
	}
}

void Passers::tick(double dt)
{
	time += dt;
	for(Passer &passer : passers)
		if(time >= passer.nextChangeTime)
			startOrStopWalking(passer);
	if(time < nextChatTime)
		return;
	// The pause is 26 to 50 seconds.
	nextChatTime = time + MIN_CHAT_PAUSE + randomUpTo(MIN_CHAT_PAUSE);
	const auto &speaker = passers[randomUpTo(passers.size()) - 1].player;
	speaker->server.pushAll(makeChatMessage<WorldChat>(*speaker, CHAT_LINES[randomUpTo(std::size(CHAT_LINES)) - 1]));
}

int Passers::findFreeStop()
{
	std::vector<int> free(std::begin(STOPS), std::end(STOPS));
	for(const Passer &passer : passers)
		std::erase(free, passer.player->x);
	// Six stops for four bots leave at least two free. A bot's own stop is excluded as well, so a
	// walk never has length 0.
	return free[randomUpTo(free.size()) - 1];
}

void Passers::startOrStopWalking(Passer &passer)
{
	Player &player = *passer.player;
	if(passer.speed) {
		passer.speed = 0;
		passer.nextChangeTime = time + randomUpTo(6);
		return stop(player, player.x, player.y);
	}
	const int to = findFreeStop();
	passer.speed = to < player.x ? -WALK_SPEED : WALK_SPEED;
	// From 640 to 1440 the walk takes 800 / 200 = 4 seconds.
	passer.nextChangeTime = time + std::abs(to - player.x) / double(WALK_SPEED);
	// Must come before x changes, since the walk starts at the old position.
	walk(player, player.x, player.y, passer.speed, 0);
	player.x = to; // where the bot will stop
}
