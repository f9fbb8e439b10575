#include "gameserver/Duels.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Town.h"

namespace {
constexpr double MAX_DUEL_LOADING_SECONDS = 15; // after this time the fight begins, even if a player hasn't loaded
// BOT_OPPONENT_AFTER: seconds of search after which a bot becomes the opponent. OPPONENT_SHOWN_SECONDS: how long
// the opponent is shown before the fight.
constexpr double BOT_OPPONENT_AFTER = 4, OPPONENT_SHOWN_SECONDS = 2.5;

class Duel : public std::enable_shared_from_this<Duel> {
public:
	Duel(Player &one, Player &other, const DuelKind &kind)
		: kind(kind), fighters{&one, &other}, battle(std::make_shared<Battle>(one.server, kind.scene))
	{
	}

	void start()
	{
		const auto self = shared_from_this();
		battle->on<FighterDied>([this](const FighterDied &death) {
			if(death.instance_type == ObjType::eRole)
				endFight(death.instance_id);
		});
		battle->on<FighterLifeChanged>(
			[this](const FighterLifeChanged &life) { lifeByFighter[life.instance_id] = life.hp; });
		battle->onPlayerLeft = [this](Player &player) { endFight(player.id); };
		for(int i : {0, 1}) {
			Player &it = *fighters[i], &against = *fighters[1 - i];
			lifeByFighter[it.id] = makeDuelAttributes(it, against, kind.lifeFactor).hp;
			if(it.line && kind.introduceOpponent)
				kind.introduceOpponent(it, against, i == 0);
		}
		for(int i : {0, 1}) {
			Player &it = *fighters[i];
			const int16_t x = i == 0 ? DUEL_LEFT : DUEL_RIGHT;
			joined[i] = it.line;
			if(joined[i]) {
				battle->join(it, {.x = x, .y = DUEL_Y, .lifeFactor = kind.lifeFactor});
				it.data<std::shared_ptr<Duel>>() = self;
			} else {
				DATA_SCENE_USER robot = makeSceneUser(it);
				robot.x = x;
				robot.y = DUEL_Y;
				robot.mount_id = 0;
				robot.battle_attr = makeDuelAttributes(it, *fighters[1 - i], kind.lifeFactor);
				battle->join(robot);
			}
		}
		battle->pause(true); // no damage before both have loaded and the fight has begun
	}

	void update()
	{
		const double now = the<WallClock>().now();
		if(!fightStart && (battle->haveAllLoaded() || now >= entered + MAX_DUEL_LOADING_SECONDS))
			fightStart = now + START_SIGN_SECONDS;
		if(fightStart && !fightStarted && now >= fightStart)
			startFight();
		if(fightStarted && now >= fightStart + kind.maxSeconds)
			endFight(lifeByFighter[fighters[0]->id] < lifeByFighter[fighters[1]->id] ? fighters[0]->id
																					 : fighters[1]->id);
	}

private:
	void startFight()
	{
		fightStarted = true;
		battle->pause(false);
		for(Player *it : fighters)
			if(it->line)
				kind.onFightStarted(*it, kind.maxSeconds);
			else
				battle->activateBot(it->id, skillsOf(*it));
	}

	void endFight(ObjId loser)
	{
		if(std::exchange(ended, true))
			return;
		battle->sendToHost(SetBattlePaused{.flag = 1}); // no more damage
		for(int i : {0, 1})
			if(joined[i]) // also players who have lost the connection since
				kind.onFightEnded(*fighters[i], *fighters[1 - i], fighters[i]->id != loser);
		if(kind.onDuelOver)
			kind.onDuelOver(fighters[0]->server);
	}

	const DuelKind &kind;
	Player *const fighters[2];
	bool joined[2] = {}; // true for players, false for bots
	const std::shared_ptr<Battle> battle;
	std::map<ObjId, int64_t> lifeByFighter;
	const double entered = the<WallClock>().now();
	double fightStart = 0; // on the wall clock; 0 before both have loaded
	bool fightStarted = false, ended = false;
};

struct OpponentSearch {
	const DuelQueue *queue = nullptr;
	double since = 0; // start of the search or, if there is an opponent, the time when he was found; on the wall clock
	ObjId opponent;
	bool isFirstOfPair = false;
};

void pairOpponents(Player &one, Player &other, const DuelQueue &queue)
{
	one.data<OpponentSearch>() = {&queue, now(), other.id, true};
	queue.onOpponentFound(one, other, true);
	if(!other.line)
		return;
	other.data<OpponentSearch>() = {&queue, now(), one.id};
	queue.onOpponentFound(other, one, false);
}

void updateOpponentSearch(Player &player)
{
	const OpponentSearch search = player.data<OpponentSearch>();
	for(auto &other : player.server.onlinePlayers()) {
		const OpponentSearch &also = other->data<OpponentSearch>();
		if(other.get() != &player && also.queue == search.queue && !also.opponent)
			return pairOpponents(player, *other, *search.queue);
	}
	if(now() < search.since + BOT_OPPONENT_AFTER)
		return;
	const auto all = bots(player.server);
	pairOpponents(player, *all[int(now()) % all.size()], *search.queue);
}

void startMatchedDuel(Player &player)
{
	const OpponentSearch search = std::exchange(player.data<OpponentSearch>(), {});
	const auto opponent = findPlayerById(player.server, search.opponent);
	// The first player of the pair starts the fight, the second only if the first has left.
	if(!opponent || (!search.isFirstOfPair && opponent->line))
		return;
	opponent->data<OpponentSearch>() = {};
	search.queue->startFight(player, *opponent);
}

const Feature queues([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		const OpponentSearch &opponentSearch = player.data<OpponentSearch>();
		if(!opponentSearch.queue)
			return;
		if(!opponentSearch.opponent)
			updateOpponentSearch(player);
		else if(now() >= opponentSearch.since + OPPONENT_SHOWN_SECONDS)
			startMatchedDuel(player);
	});
	server.callOnPlayerEntered([](Player &player) { player.data<OpponentSearch>() = {}; });
});

const Feature duels([](GameServer &server) { server.callOnPlayerTick(updateFight<Duel>); });
}

void startDuel(Player &one, Player &other, const DuelKind &kind)
{
	std::make_shared<Duel>(one, other, kind)->start();
}

DATA_BATTLE_ATTR makeDuelAttributes(const Player &fighter, const Player &opponent, double lifeFactor)
{
	DATA_BATTLE_ATTR attributes = fighter.line ? fighter.role.ba : opponent.role.ba;
	attributes.hp = attributes.hpLim *= lifeFactor;
	return attributes;
}

// A player who already has an opponent keeps it, even after cancelling and searching again.
void startOpponentSearch(Player &player, const DuelQueue &queue)
{
	if(!player.data<OpponentSearch>().opponent)
		player.data<OpponentSearch>() = {&queue, now()};
}

void cancelOpponentSearch(Player &player)
{
	if(!player.data<OpponentSearch>().opponent)
		player.data<OpponentSearch>() = {};
}

bool isAnybodySearching(GameServer &server, const DuelQueue &queue)
{
	return std::ranges::any_of(server.onlinePlayers(),
							   [&](auto &it) { return it->template data<OpponentSearch>().queue == &queue; });
}
