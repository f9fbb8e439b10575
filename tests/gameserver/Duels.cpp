#include "gameserver/Duels.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Town.h"

namespace {
constexpr double MAX_DUEL_LOADING_SECONDS = 15; // after this time the fight begins, even if a player hasn't loaded
constexpr double BOT_OPPONENT_AFTER = 4; // seconds of search after which a bot becomes the opponent
constexpr double OPPONENT_SHOWN_SECONDS = 2.5; // how long the opponent is shown before the fight

// ---------------------------------------------------------------- the fight

class Duel : public std::enable_shared_from_this<Duel> {
public:
	Duel(Player &one, Player &other, const DuelKind &kind)
		: kind(kind), fighters{&one, &other}, battle(std::make_shared<Battle>(one.server, kind.scene))
	{
	}

	void start()
	{
		battle->on<FighterDied>([this](const FighterDied &death) {
			if(death.instance_type == ObjType::eRole)
				endFight(death.instance_id);
		});
		battle->on<FighterLifeChanged>(
			[this](const FighterLifeChanged &life) { lifeByFighter[life.instance_id] = life.hp; });
		battle->onPlayerLeft = [this](Player &player) { endFight(player.id); };

		for(int i : {0, 1}) {
			Player &fighter = *fighters[i], &opponent = *fighters[1 - i];
			lifeByFighter[fighter.id] = makeDuelAttributes(fighter, opponent, kind.lifeFactor).hp;
			if(fighter.line && kind.introduceOpponent)
				kind.introduceOpponent(fighter, opponent, i == 0);
		}
		for(int i : {0, 1})
			addFighter(i);
		battle->pause(true); // no damage before both have loaded and the fight has begun
	}

	void update()
	{
		const double currentTime = now();
		if(!fightStart && (battle->haveAllLoaded() || currentTime >= createdAt + MAX_DUEL_LOADING_SECONDS))
			fightStart = currentTime + START_SIGN_SECONDS;
		if(fightStart && !fightStarted && currentTime >= fightStart)
			startFight();
		if(fightStarted && currentTime >= fightStart + kind.maxSeconds)
			endFight(weakerFighter());
	}

private:
	void addFighter(int i)
	{
		Player &fighter = *fighters[i], &opponent = *fighters[1 - i];
		const int16_t x = i == 0 ? DUEL_LEFT : DUEL_RIGHT;
		isPlayer[i] = fighter.line;
		if(isPlayer[i]) {
			battle->join(fighter, {.x = x, .y = DUEL_Y, .lifeFactor = kind.lifeFactor});
			fighter.data<std::shared_ptr<Duel>>() = shared_from_this();
			return;
		}

		DATA_SCENE_USER bot = makeSceneUser(fighter);
		bot.x = x;
		bot.y = DUEL_Y;
		bot.mount_id = 0;
		bot.battle_attr = makeDuelAttributes(fighter, opponent, kind.lifeFactor);
		battle->join(bot);
	}

	void startFight()
	{
		fightStarted = true;
		battle->pause(false);
		for(Player *fighter : fighters)
			if(fighter->line)
				kind.onFightStarted(*fighter, kind.maxSeconds);
			else
				battle->activateBot(fighter->id, skillsOf(*fighter));
	}

	ObjId weakerFighter() // the one with less life left
	{
		const ObjId first = fighters[0]->id, second = fighters[1]->id;
		return lifeByFighter[first] < lifeByFighter[second] ? first : second;
	}

	void endFight(ObjId loser)
	{
		if(ended)
			return;
		ended = true;
		battle->pause(true); // no more damage

		for(int i : {0, 1})
			if(isPlayer[i]) // also players who have lost the connection since
				kind.onFightEnded(*fighters[i], *fighters[1 - i], fighters[i]->id != loser);
		if(kind.onDuelOver)
			kind.onDuelOver(fighters[0]->server);
	}

	const DuelKind &kind;
	Player *const fighters[2];
	bool isPlayer[2] = {}; // false for bots
	const std::shared_ptr<Battle> battle;
	std::map<ObjId, int64_t> lifeByFighter;
	const double createdAt = now(); // on the wall clock, like fightStart
	double fightStart = 0; // 0 before both have loaded
	bool fightStarted = false, ended = false;
};

// ---------------------------------------------------------------- matchmaking

struct OpponentSearch {
	const DuelQueue *queue = nullptr; // null without a search
	double since = 0; // start of the search, or the time when the opponent was found; on the wall clock
	ObjId opponent; // 0 until an opponent is found
	bool isFirstOfPair = false;
};

void pairOpponents(Player &one, Player &other, const DuelQueue &queue)
{
	one.data<OpponentSearch>() = {.queue = &queue, .since = now(), .opponent = other.id, .isFirstOfPair = true};
	queue.onOpponentFound(one, other, true);

	const bool isBot = !other.line;
	if(isBot)
		return;
	other.data<OpponentSearch>() = {.queue = &queue, .since = now(), .opponent = one.id};
	queue.onOpponentFound(other, one, false);
}

void findOpponent(Player &player, const OpponentSearch &search)
{
	for(auto &candidate : player.server.onlinePlayers()) {
		const auto &candidateSearch = candidate->data<OpponentSearch>();
		if(candidate.get() != &player && candidateSearch.queue == search.queue && !candidateSearch.opponent) {
			pairOpponents(player, *candidate, *search.queue);
			return;
		}
	}

	if(now() < search.since + BOT_OPPONENT_AFTER)
		return;
	const auto candidates = bots(player.server);
	pairOpponents(player, *candidates[int(now()) % candidates.size()], *search.queue);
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

void updateOpponentSearch(Player &player)
{
	const OpponentSearch search = player.data<OpponentSearch>();
	if(!search.queue)
		return;
	if(!search.opponent)
		findOpponent(player, search);
	else if(now() >= search.since + OPPONENT_SHOWN_SECONDS)
		startMatchedDuel(player);
}

void forgetOpponentSearch(Player &player)
{
	player.data<OpponentSearch>() = {};
}

const Feature duels([](GameServer &server) {
	server.callOnPlayerEntered(forgetOpponentSearch);
	server.callOnPlayerTick(updateFight<Duel>);
	server.callOnPlayerTick(updateOpponentSearch);
});
}

void startDuel(Player &one, Player &other, const DuelKind &kind)
{
	std::make_shared<Duel>(one, other, kind)->start();
}

DATA_BATTLE_ATTR makeDuelAttributes(const Player &fighter, const Player &opponent, double lifeFactor)
{
	DATA_BATTLE_ATTR attributes = fighter.line ? fighter.role.ba : opponent.role.ba;
	attributes.hpLim *= lifeFactor;
	attributes.hp = attributes.hpLim;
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
	for(auto &player : server.onlinePlayers())
		if(player->data<OpponentSearch>().queue == &queue)
			return true;
	return false;
}
