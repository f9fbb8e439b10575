#pragma once
#include "engine/Geometry.h"
#include "engine/Signal.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_12.h"
#include "server/BattleHost.h"
#include <set>

constexpr double SIGN = 1.5; // seconds that "开战" shows at the clients before the first blow

// A battle that a client decides: what the server does once the player has the scene before him.
struct Alone {
	std::function<void()> ready;
};

// A battle that the server decides. A host of its own runs it: it hears what the players do, and all of them hear what
// comes of it. It lasts as long as somebody is in it. Whoever begins one says who joins and when it is over:
//
//	const auto duel = std::make_shared<Battle>(player.server, ObjId(5000013));
//	duel->join(player, {.x = 300, .y = 60});
//	duel->on<SCMD12011>([](const SCMD12011 &death) { ... });
class Battle : public std::enable_shared_from_this<Battle> {
public:
	struct Entry {
		int16_t x = 0, y = 0;
		double life = 1; // times what he has elsewhere
		std::optional<int64_t> hp = {}; // that a fight before has left him
	};
	struct Foes { // times what the tables say
		double life = 1, attack = 1;
	};
	Battle(GameServer &server, ObjId scene, Foes foes = {1, 1});

	void join(Player &player, Entry at);
	void join(const DATA_SCENE_USER &robot); // it stands there until it is woken
	void wake(ObjId robot, const std::vector<DATA_SKILL_INFO> &skills) { tell(CCMD12605{robot, skills}); }
	void leave(Player &player);
	std::vector<DATA_SCENE_USER> hideOthers(const Player &from, bool hide); // whom he sees from now on
	std::function<void(Player &)> left; // is told, if it is set
	std::function<void(Player &, int skill)> struck; // too
	void pause(bool on) { tell(CCMD12606{.flag = on}); }
	bool isComplete() const { return loading.empty(); } // all have the scene before them
	const std::vector<Player *> &everybody() const { return players; }
	static Battle *of(Player &player); // null when he is in none
	int64_t lifeOf(ObjId who); // 0 for who isn't there
	Entry whereTheyFight(Entry at); // for who comes late: so far into the area that they have reached

	// What the game server itself says to the host and hears from it. It hears what the players are told, too.
	template <ClientMessage M> void tell(const M &message) { tell(SchemaOf<M>::value, &message); }
	template <ServerMessage M> void on(std::function<void(const M &)> listener)
	{
		listeners[M::command.number] = [listener = std::move(listener)](std::string_view body) {
			listener(decode<M>(body));
		};
	}
	template <ServerMessage M> void pushAll(const M &message, const Player *but = nullptr)
	{
		for(Player *player : players)
			if(player != but)
				player->push(message);
	}

	// What a player does, and how the others see it.
	template <ClientMessage M, ServerMessage Seen> void passOn(const Player &by, M act, const Seen &seen)
	{
		if constexpr(requires { act.instance_id = by.id; })
			act.instance_id = by.id;
		tell(act);
		pushAll(seen, &by);
	}
	void isReady(Player &player); // he has the scene before him
	void runOn(); // somebody goes to the next area; he takes all along
	void goOn(); // to the present moment

	const ObjId scene;
	ObjId heir; // to what nobody picks up; 0 for none
	void shareOut(); // what still lies there: each client takes all of it for its player
	void letFall(const DATA_REWARD_ITEM &what, Vec2 at);

private:
	void strengthen(Foes foes);
	void tell(const Schema &schema, const void *message);
	void deliver(const std::string &frame);
	void tellOfSlowDeaths();
	void pushNewcomer(const DATA_SCENE_USER &who);
	SCMD12600 snapshot();
	void refresh(ObjId who, const DATA_REWARD_ITEM &by); // with what he has picked up
	void tellWhenComplete();

	std::vector<std::string> said; // by the host, not yet delivered
	std::map<ObjId, SCMD12011> lifeless; // and nobody has killed them so far
	std::unique_ptr<BattleHost> host;
	std::unordered_map<uint16_t, std::function<void(std::string_view body)>> listeners;
	std::vector<Player *> players;
	std::map<ObjId, DATA_REWARD_ITEM> drops; // that lie there
	std::set<ObjId> seeNobody; // players who don't want to
	std::set<Player *> loading, waiting; // for the scene; for those who have it not before them yet
	bool areaCleared = false;
	double time;
	Subscription newcomers; // of the host's
};

// Of a duel or a match, which each who fights there has: it goes on as long as he is in its battle. For GameServer::go.
template <class Fight> void goOnWith(Player &player)
{
	auto &his = player.its<std::shared_ptr<Fight>>();
	if(his && Battle::of(player))
		std::shared_ptr<Fight>(his)->goOn(); // he may leave it meanwhile
	else
		his = nullptr;
}
