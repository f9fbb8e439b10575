#include "gameserver/Duels.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Town.h"

namespace {
constexpr double SIGN = 3; // seconds that it shows at the clients

class Duel : public std::enable_shared_from_this<Duel> {
public:
	Duel(Player &one, Player &other, const DuelKind &kind)
		: kind(kind), both{&one, &other}, battle(std::make_shared<Battle>(one.server, kind.scene))
	{
	}

	void start()
	{
		const auto self = shared_from_this();
		battle->on<SCMD12011>([this](const SCMD12011 &death) {
			if(death.instance_type == ObjType::eRole)
				end(death.instance_id);
		});
		battle->on<SCMD12012>([this](const SCMD12012 &life) { lives[life.instance_id] = life.hp; });
		battle->left = [this](Player &who) { end(who.id); };
		for(int i : {0, 1}) {
			Player &it = *both[i], &against = *both[1 - i];
			lives[it.id] = it.role.ba.hp;
			if(!it.line)
				it.role.ba = against.role.ba;
			else
				kind.begins(it, against, i == 0);
		}
		for(int i : {0, 1}) {
			Player &it = *both[i];
			const int16_t x = i == 0 ? DUEL_LEFT : DUEL_RIGHT;
			if(it.line) {
				battle->join(it, {.x = x, .y = DUEL_Y});
				it.its<std::shared_ptr<Duel>>() = self;
			} else {
				DATA_SCENE_USER robot = looksOf(it);
				robot.x = x;
				robot.y = DUEL_Y;
				robot.mount_id = 0;
				robot.battle_attr = it.role.ba;
				battle->join(robot);
			}
		}
	}

	void goOn()
	{
		const double now = the<WallClock>().now();
		if(!begins && battle->isComplete())
			begins = now + SIGN;
		if(begins && !under && now >= begins)
			fight();
		if(under && now >= begins + kind.seconds)
			end(lives[both[0]->id] < lives[both[1]->id] ? both[0]->id : both[1]->id);
	}

private:
	void fight()
	{
		under = true;
		for(Player *it : both)
			if(it->line)
				kind.counts(*it, kind.seconds);
			else
				battle->wake(it->id, skillsOf(*it));
	}

	void end(ObjId loser)
	{
		if(std::exchange(over, true))
			return;
		battle->tell(CCMD12606{.flag = 1}); // nobody hurts anybody any more
		for(Player *it : both)
			if(it->line)
				kind.ends(*it, it->id != loser);
	}

	const DuelKind &kind;
	Player *const both[2];
	const std::shared_ptr<Battle> battle;
	std::map<ObjId, int64_t> lives;
	double begins = 0; // on the wall clock; 0 before all are there
	bool under = false, over = false;
};

const Feature duels([](GameServer &server) {
	server.go([](Player &player) {
		auto &duel = player.its<std::shared_ptr<Duel>>();
		if(duel && Battle::of(player))
			std::shared_ptr<Duel>(duel)->goOn();
		else
			duel = nullptr;
	});
});
}

void startDuel(Player &one, Player &other, const DuelKind &kind)
{
	std::make_shared<Duel>(one, other, kind)->start();
}
