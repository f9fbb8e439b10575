#include "gameserver/Duels.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Town.h"

namespace {
constexpr double LOADS = 15; // seconds for which a player waits until the other has loaded
constexpr double PATIENCE = 4, REVEAL = 2.5; // seconds until a bot becomes the opponent, and then until the fight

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
			lives[it.id] = strengthIn(it, against, kind.life).hp;
			if(it.line && kind.begins)
				kind.begins(it, against, i == 0);
		}
		for(int i : {0, 1}) {
			Player &it = *both[i];
			const int16_t x = i == 0 ? DUEL_LEFT : DUEL_RIGHT;
			came[i] = it.line;
			if(came[i]) {
				battle->join(it, {.x = x, .y = DUEL_Y, .life = kind.life});
				it.its<std::shared_ptr<Duel>>() = self;
			} else {
				DATA_SCENE_USER robot = looksOf(it);
				robot.x = x;
				robot.y = DUEL_Y;
				robot.mount_id = 0;
				robot.battle_attr = strengthIn(it, *both[1 - i], kind.life);
				battle->join(robot);
			}
		}
		battle->pause(true); // no damage before both have loaded and the fight has begun
	}

	void goOn()
	{
		const double now = the<WallClock>().now();
		if(!begins && (battle->isComplete() || now >= entered + LOADS))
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
		battle->pause(false);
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
		battle->tell(CCMD12606{.flag = 1}); // no more damage
		for(int i : {0, 1})
			if(came[i]) // also players who have lost the connection since
				kind.ends(*both[i], *both[1 - i], both[i]->id != loser);
		if(kind.over)
			kind.over(both[0]->server);
	}

	const DuelKind &kind;
	Player *const both[2];
	bool came[2] = {}; // true for players, false for bots
	const std::shared_ptr<Battle> battle;
	std::map<ObjId, int64_t> lives;
	const double entered = the<WallClock>().now();
	double begins = 0; // on the wall clock; 0 before both have loaded
	bool under = false, over = false;
};

struct Search {
	const DuelQueue *queue = nullptr;
	double since = 0; // when the search began or the opponent was found, on the wall clock
	ObjId opponent;
	bool first = false; // the first player of the pair
};

void bringTogether(Player &one, Player &other, const DuelQueue &queue)
{
	one.its<Search>() = {&queue, now(), other.id, true};
	queue.found(one, other, true);
	if(!other.line)
		return;
	other.its<Search>() = {&queue, now(), one.id};
	queue.found(other, one, false);
}

void search(Player &player)
{
	const Search his = player.its<Search>();
	for(auto &other : player.server.players()) {
		const Search &also = other->its<Search>();
		if(other.get() != &player && also.queue == his.queue && !also.opponent)
			return bringTogether(player, *other, *his.queue);
	}
	if(now() < his.since + PATIENCE)
		return;
	const auto all = company(player.server);
	bringTogether(player, *all[int(now()) % all.size()], *his.queue);
}

void begin(Player &player)
{
	const Search his = std::exchange(player.its<Search>(), {});
	const auto opponent = playerOf(player.server, his.opponent);
	// The first player of the pair starts the fight, the second only if the first has left.
	if(!opponent || (!his.first && opponent->line))
		return;
	opponent->its<Search>() = {};
	his.queue->start(player, *opponent);
}

const Feature queues([](GameServer &server) {
	server.go([](Player &player) {
		const Search &opponentSearch = player.its<Search>();
		if(!opponentSearch.queue)
			return;
		if(!opponentSearch.opponent)
			search(player);
		else if(now() >= opponentSearch.since + REVEAL)
			begin(player);
	});
	server.greet([](Player &player) { player.its<Search>() = {}; });
});

const Feature duels([](GameServer &server) { server.go(goOnWith<Duel>); });
}

void startDuel(Player &one, Player &other, const DuelKind &kind)
{
	std::make_shared<Duel>(one, other, kind)->start();
}

DATA_BATTLE_ATTR strengthIn(const Player &who, const Player &against, double life)
{
	DATA_BATTLE_ATTR strength = who.line ? who.role.ba : against.role.ba;
	strength.hp = strength.hpLim *= life;
	return strength;
}

// A player who already has an opponent keeps it, even after cancelling and searching again.
void lookForOpponent(Player &player, const DuelQueue &queue)
{
	if(!player.its<Search>().opponent)
		player.its<Search>() = {&queue, now()};
}

void stopLooking(Player &player)
{
	if(!player.its<Search>().opponent)
		player.its<Search>() = {};
}

bool anybodyLooks(GameServer &server, const DuelQueue &queue)
{
	return std::ranges::any_of(server.players(), [&](auto &it) { return it->template its<Search>().queue == &queue; });
}
