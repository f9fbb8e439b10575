#include "gameserver/TeamRun.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"

namespace {
constexpr double PATIENCE = 15; // the most seconds that a team waits until everybody has loaded the map

const Feature teamRuns([](GameServer &server) {
	server.go([](Player &player) {
		if(const auto run = TeamRun::of(player))
			run->goOn();
	});
});
}

std::shared_ptr<TeamRun> TeamRun::of(Player &player)
{
	return player.its<std::shared_ptr<TeamRun>>();
}

Battle::Foes foesOf(int difficulty)
{
	constexpr Battle::Foes TIMES[] = {{1, 1}, {1.7, 1.25}, {2.6, 1.5}};
	return TIMES[std::clamp<int>(difficulty, 1, std::size(TIMES)) - 1];
}

void TeamRun::enter(ObjId scene, Battle::Foes foes)
{
	maps++;
	entered = the<WallClock>().now();
	begins = 0;
	awake = false;
	const auto before = std::exchange(battle, std::make_shared<Battle>(room->leader().server, scene, foes));
	if(before)
		before->left = {};
	battle->on<SCMD12011>([this](const SCMD12011 &death) {
		if(death.instance_type == ObjType::eRole)
			isOut(death.instance_id);
	});
	battle->on<SCMD12603>([this](const SCMD12603 &) { passed(); });
	battle->left = [this](Player &who) {
		const auto alive = shared_from_this();
		left(who);
	};
	begun();
	battle->tell(CCMD12607{}); // the monsters stand still until the fight begins
	for(auto &seat : room->seats) {
		seat.ready = !seat.player->line; // for the next fight players have to get ready again, but not bots
		if(!seat.player->line) {
			out.erase(seat.player->id); // bots recover between maps
			joinAlone(*seat.player);
			continue;
		}
		if(before && Battle::of(*seat.player) != before.get())
			continue; // this player has left the run
		Battle::Entry at = place(*seat.player);
		if(before)
			at.hp = before->lifeOf(seat.player->id); // life isn't restored; a defeated player stays a ghost
		battle->join(*seat.player, at);
		seat.player->its<std::shared_ptr<TeamRun>>() = shared_from_this();
	}
}

Battle::Entry TeamRun::place(const Player &who) const
{
	constexpr int16_t FIRST_X = 200, APART = 70, Y = 70;
	const auto seat = std::ranges::find(room->seats, &who, [](auto &it) { return it.player; });
	return {.x = int16_t(FIRST_X + APART * (seat - room->seats.begin())), .y = Y};
}

// Adds a bot, as strong as one of the players in the team.
void TeamRun::joinAlone(Player &who)
{
	DATA_SCENE_USER robot = looksOf(who);
	const auto at = place(who);
	robot.x = at.x;
	robot.y = at.y;
	robot.mount_id = 0;
	robot.battle_attr = who.role.ba;
	for(auto &seat : room->seats)
		if(seat.player->line)
			robot.battle_attr = seat.player->role.ba;
	battle->join(robot);
}

void TeamRun::goOn()
{
	const double now = the<WallClock>().now();
	if(!begins && (battle->isComplete() || now >= entered + PATIENCE))
		begins = now + (showsSign() ? SIGN : 0);
	if(!begins || awake || now < begins)
		return;
	awake = true;
	battle->tell(CCMD12607{.flag = 1});
	for(auto &seat : room->seats)
		if(!seat.player->line)
			battle->wake(seat.player->id, skillsOf(*seat.player));
}

void TeamRun::isOut(ObjId who)
{
	out.insert(who);
	if(over || !std::ranges::all_of(room->seats, [this](auto &seat) { return out.contains(seat.player->id); }))
		return;
	over = true;
	lost();
}

bool TeamRun::goesOn() const
{
	return std::ranges::any_of(room->seats, [this](auto &seat) { return of(*seat.player).get() == this; });
}

void TeamRun::left(Player &who)
{
	who.its<std::shared_ptr<TeamRun>>() = nullptr;
	if(Room::of(who) == room)
		room->tellTeam(who);
	isOut(who.id);
	if(!goesOn())
		room->fightIsOver();
}
