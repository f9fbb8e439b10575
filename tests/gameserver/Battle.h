#pragma once
#include "engine/Geometry.h"
#include "engine/Signal.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_12.h"
#include "server/BattleHost.h"
#include <set>

constexpr double START_SIGN_SECONDS = 1.5; // seconds for which clients show "开战" before the fight begins

// For a battle that the client decides. The callback runs once the player has loaded the scene.
struct ClientBattle {
	std::function<void()> onLoaded;
};

// A battle that the server decides. It runs in a BattleHost of its own, which receives the actions of the players and
// sends the results to all of them. It lasts as long as a player is in it. The code that starts a battle adds the
// players and decides when it is over:
//
//	const auto duel = std::make_shared<Battle>(player.server, ObjId(5000013));
//	duel->join(player, {.x = 300, .y = 60});
//	duel->on<FighterDied>([](const FighterDied &death) { ... });
class Battle : public std::enable_shared_from_this<Battle> {
public:
	struct Entry {
		int16_t x = 0, y = 0;
		double lifeFactor = 1; // factor for the player's full life
		std::optional<int64_t> remainingLife = {}; // remaining life from an earlier fight
	};
	struct FoeFactors { // factors for the monsters' values in the tables
		double life = 1, attack = 1;
	};
	Battle(GameServer &server, ObjId scene, FoeFactors foes = {1, 1});

	void join(Player &player, Entry entry);
	void join(const DATA_SCENE_USER &bot); // adds a bot, which stands still until activateBot() is called
	void activateBot(ObjId botId, const std::vector<DATA_SKILL_INFO> &skills)
	{
		sendToHost(HandPlayerToAI{botId, skills});
	}
	void leave(Player &player);
	// Hides the other players from one player, or shows them again. Returns the players to show.
	std::vector<DATA_SCENE_USER> setOtherPlayersHidden(const Player &viewer, bool hidden);
	std::function<void(Player &)> onPlayerLeft;
	std::function<void(Player &, int skill)> onSkillUsed;
	void pause(bool on) { sendToHost(SetBattlePaused{.flag = on}); }
	bool haveAllLoaded() const { return loadingPlayers.empty(); }
	const std::vector<Player *> &allPlayers() const { return players; }
	static Battle *of(Player &player); // null if the player is in no battle
	int64_t currentLife(ObjId fighterId); // 0 if nobody with this id is in the battle
	Entry shiftToCurrentArea(Entry entry); // moves the position into the current area, for players who join late

	// Messages between the game server and the battle's host. Listeners also get the messages that the host sends to
	// the players.
	template <ClientMessage M> void sendToHost(const M &message) { sendToHost(SchemaOf<M>::value, &message); }
	template <ServerMessage M> void on(std::function<void(const M &)> listener)
	{
		listeners[M::command.number] = [listener = std::move(listener)](std::string_view body) {
			listener(decode<M>(body));
		};
	}
	template <ServerMessage M> void pushAll(const M &message, const Player *except = nullptr)
	{
		for(Player *player : players)
			if(player != except)
				player->push(message);
	}

	// Sends a player's action to the host, and a message that shows this action to the other players.
	template <ClientMessage M, ServerMessage Seen>
	void forwardAction(const Player &player, M action, const Seen &visibleAction)
	{
		if constexpr(requires { action.instance_id = player.id; })
			action.instance_id = player.id;
		sendToHost(action);
		pushAll(visibleAction, &player);
	}
	void onPlayerLoaded(Player &player);
	void enterNextArea(); // moves all players on, if the current area is cleared
	void update(); // simulates the battle up to the current time

	const ObjId scene;
	ObjId defaultDropReceiver; // gets the drops that no player picks up; 0 for nobody
	void giveRemainingDrops(); // gives all remaining drops to every player, since each client collects all of them
	void dropReward(const DATA_REWARD_ITEM &reward, Vec2 position);

private:
	void applyFoeFactors(FoeFactors factors);
	void sendToHost(const Schema &schema, const void *message);
	void deliverFrame(const std::string &frame);
	void reportDeathsByLastingDamage();
	void showNewFighter(const DATA_SCENE_USER &fighter);
	void onItemPickedUp(const ItemPickedUp &pickUp);
	BattleSnapshot requestSnapshot();
	// Restores the fighter's life or force from a drop that was picked up.
	void restoreFromDrop(ObjId fighterId, const DATA_REWARD_ITEM &drop);
	void notifyWhenAllLoaded();

	std::vector<std::string> pendingFrames; // frames from the host that weren't delivered yet
	std::map<ObjId, FighterDied> unreportedDeaths; // fighters without life, until the host reports who killed them
	std::unique_ptr<BattleHost> host;
	std::unordered_map<uint16_t, std::function<void(std::string_view body)>> listeners;
	std::vector<Player *> players;
	std::map<ObjId, DATA_REWARD_ITEM> drops; // drops that nobody has picked up yet
	std::set<ObjId> playersHidingOthers;
	std::set<Player *> loadingPlayers, waitingPlayers; // players who still load the scene; players who wait for them
	bool areaCleared = false;
	double simulatedUntil;
	Subscription monsterSubscription; // notifies about monsters that join the host's scene
};

// Called in each tick. Updates the player's duel or match, and releases it once the player has left its battle.
template <class Fight> void updateFight(Player &player)
{
	auto &fight = player.data<std::shared_ptr<Fight>>();
	if(fight && Battle::of(player))
		std::shared_ptr<Fight>(fight)->update(); // the copy keeps the fight alive if the player leaves during the call
	else
		fight = nullptr;
}
