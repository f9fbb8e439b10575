#pragma once
#include "engine/Geometry.h"
#include "engine/Signal.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_12.h"
#include "server/BattleHost.h"
#include <set>

constexpr double SIGN = 1.5; // seconds for which clients show "开战" before the fight begins

// For a battle that the client decides. The callback runs once the player has loaded the scene.
struct Alone {
	std::function<void()> ready;
};

// A battle that the server decides. It runs in a BattleHost of its own, which receives the actions of the players and
// sends the results to all of them. It lasts as long as a player is in it. The code that starts a battle adds the
// players and decides when it is over:
//
//	const auto duel = std::make_shared<Battle>(player.server, ObjId(5000013));
//	duel->join(player, {.x = 300, .y = 60});
//	duel->on<SCMD12011>([](const SCMD12011 &death) { ... });
class Battle : public std::enable_shared_from_this<Battle> {
public:
	struct Entry {
		int16_t x = 0, y = 0;
		double life = 1; // factor for the player's full life
		std::optional<int64_t> hp = {}; // remaining life from an earlier fight
	};
	struct Foes { // factors for the monsters' values in the tables
		double life = 1, attack = 1;
	};
	Battle(GameServer &server, ObjId scene, Foes foes = {1, 1});

	void join(Player &player, Entry at);
	void join(const DATA_SCENE_USER &robot); // adds a bot, which stands still until wake() is called
	void wake(ObjId robot, const std::vector<DATA_SKILL_INFO> &skills) { tell(CCMD12605{robot, skills}); }
	void leave(Player &player);
	// Hides the other players from one player, or shows them again. Returns the players to show.
	std::vector<DATA_SCENE_USER> hideOthers(const Player &from, bool hide);
	std::function<void(Player &)> left; // called after a player has left, if set
	std::function<void(Player &, int skill)> struck; // called when a player uses a skill, if set
	void pause(bool on) { tell(CCMD12606{.flag = on}); }
	bool isComplete() const { return loading.empty(); }
	const std::vector<Player *> &everybody() const { return players; }
	static Battle *of(Player &player); // null if the player is in no battle
	int64_t lifeOf(ObjId who); // 0 if nobody with this id is in the battle
	Entry whereTheyFight(Entry at); // moves the position into the current area, for players who join late

	// Messages between the game server and the battle's host. Listeners also get the messages that the host sends to
	// the players.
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

	// Sends a player's action to the host, and a message that shows this action to the other players.
	template <ClientMessage M, ServerMessage Seen> void passOn(const Player &by, M act, const Seen &seen)
	{
		if constexpr(requires { act.instance_id = by.id; })
			act.instance_id = by.id;
		tell(act);
		pushAll(seen, &by);
	}
	void isReady(Player &player);
	void runOn(); // moves all players on, if the current area is cleared
	void goOn(); // simulates the battle up to the current time

	const ObjId scene;
	ObjId heir; // gets the drops that no player picks up; 0 for nobody
	void shareOut(); // gives all remaining drops to every player, since each client collects all of them
	void letFall(const DATA_REWARD_ITEM &what, Vec2 at);

private:
	void strengthen(Foes foes);
	void tell(const Schema &schema, const void *message);
	void deliver(const std::string &frame);
	void tellOfSlowDeaths();
	void pushNewcomer(const DATA_SCENE_USER &who);
	SCMD12600 snapshot();
	void refresh(ObjId who, const DATA_REWARD_ITEM &by); // restores life or force from a drop that was picked up
	void tellWhenComplete();

	std::vector<std::string> said; // frames from the host that weren't delivered yet
	std::map<ObjId, SCMD12011> lifeless; // fighters without life, until the host reports who killed them
	std::unique_ptr<BattleHost> host;
	std::unordered_map<uint16_t, std::function<void(std::string_view body)>> listeners;
	std::vector<Player *> players;
	std::map<ObjId, DATA_REWARD_ITEM> drops; // drops that nobody has picked up yet
	std::set<ObjId> seeNobody; // players who have hidden the others
	std::set<Player *> loading, waiting; // players who still load the scene; players who wait for them
	bool areaCleared = false;
	double time;
	Subscription newcomers; // notifies about monsters that join the host's scene
};

// Called in each tick: updates the player's duel or match while the player is in its battle, then releases it.
template <class Fight> void goOnWith(Player &player)
{
	auto &his = player.its<std::shared_ptr<Fight>>();
	if(his && Battle::of(player))
		std::shared_ptr<Fight>(his)->goOn(); // the copy keeps the fight alive if the player leaves during the call
	else
		his = nullptr;
}
