#pragma once
#include "gameserver/Player.h"
#include "net/SchemaCatalogue.h"
#include <map>
#include <utility>

// A small game server for tests and play. It accepts every login, shows the players in town to each other, and answers
// any other request with a successful reply that only repeats the fields of the request. Its date and time of day come
// from the<Days>(). Each feature adds its answers in a small file of its own:
//
//	const Feature mail([](GameServer &server) {
//		server.answer<RequestMails>([](Player &player, const RequestMails &) { return MailList{...}; });
//	});
//
// An answer returns a message, an optional message or nothing. If it returns nothing, the server sends no reply, but
// the answer can push messages itself.
class GameServer {
public:
	using Setting = std::function<std::string()>;
	GameServer(std::unique_ptr<TcpListener> listener, Setting trafficKeySuffix);

	void tick();

	// Sets the answer to a message. It replaces an earlier one, so a test can make the server refuse a request.
	// Answers to clients that haven't entered the game yet take a Line instead of a Player.
	template <ClientMessage M, class Answer> void answer(Answer answer)
	{
		setHandler(M::command.number, [answer = std::move(answer)](Line &line, const void *message) mutable {
			const M &request = *static_cast<const M *>(message);
			if constexpr(std::is_invocable_v<Answer &, Line &, const M &>)
				sendReply(line, [&] { return answer(line, request); });
			else if(line.player)
				sendReply(line, [&] { return answer(*line.player, request); });
		});
	}
	template <ClientMessage M> void ignoreMessage()
	{
		setHandler(M::command.number, [](Line &, const void *) {});
	}

	// Called each time a player enters the game, after the role is sent and before the scene.
	void callOnPlayerEntered(std::function<void(Player &)> callback) { entryCallbacks.push_back(std::move(callback)); }

	// Called in each tick for every player who is online.
	void callOnPlayerTick(std::function<void(Player &)> callback) { tickCallbacks.push_back(std::move(callback)); }

	// The last message of this type that a client sent, and the number of such messages.
	template <ClientMessage M> std::optional<M> lastReceived() const
	{
		const ReceivedMessages *found = findReceived(M::command.number);
		return found ? std::optional(decode<M>(found->lastBody)) : std::nullopt;
	}
	template <ClientMessage M> int countReceived() const
	{
		const ReceivedMessages *found = findReceived(M::command.number);
		return found ? found->count : 0;
	}

	std::vector<std::shared_ptr<Player>> onlinePlayers() const;
	std::shared_ptr<Player> findPlayerByName(const std::string &name) const; // null if no player has this name
	template <ServerMessage M> void pushAll(const M &message)
	{
		for(const auto &player : onlinePlayers())
			player->push(message);
	}

	std::shared_ptr<Player> createRole(const std::string &account, const std::string &name, int career, int gender);
	// Each bot has a fixed number, so it keeps its id after a restart. Games that are still open know it by this id.
	std::shared_ptr<Player> createBot(int number, const std::string &account, const std::string &name, int career,
									  int gender);
	std::shared_ptr<Player> addRole(const std::string &account, ObjId id); // a role without data yet
	const auto &rolesByAccount() const { return accounts; }
	void enterGame(Line &line, const std::shared_ptr<Player> &player, bool hidesOthers);
	void shutDown(); // closes all connections, and accepts no new ones until restart() is called
	void restart(std::unique_ptr<TcpListener> newListener) { listener = std::move(newListener); }
	bool hasAnswer(uint16_t command) const { return handlers.contains(command); }
	const std::vector<std::shared_ptr<Player>> &rolesInAccount(const std::string &account) { return accounts[account]; }
	std::string encryptionKeySuffix() const { return trafficKeySuffix(); }
	int port() const { return listener->port(); }

	static constexpr int64_t FIRST_PLAYER_ID = 1201000; // smaller ids, from 1001 on, belong to objects in fights
	static constexpr int64_t FIRST_BOT_ID = 2201000;
	enum FirstBotNumber { FRIEND_BOTS = 0, PASSER_BOTS = 100, GUILD_BOTS = 1000 };
	int newRoleLevel = 1; // level of new roles; above 1, they skip the first dungeon and have three generals

	std::function<void(const std::string &line)> log; // called for every message, if set

private:
	std::shared_ptr<Player> createRole(ObjId id, const std::string &account, const std::string &name, int career,
									   int gender);
	struct ReceivedMessages {
		std::string lastBody;
		int count = 0;
	};

	using Handler = std::function<void(Line &, const void *message)>;

	void setHandler(uint16_t command, Handler handler);
	const ReceivedMessages *findReceived(uint16_t command) const; // null if no client has sent this message
	template <ServerMessage M> static void send(Line &line, const M &message) { line.send(message); }
	template <ServerMessage M> static void send(Line &line, const std::optional<M> &message)
	{
		if(message)
			line.send(*message);
	}
	template <class MakeReply> static void sendReply(Line &line, MakeReply makeReply)
	{
		if constexpr(std::is_void_v<decltype(makeReply())>)
			makeReply();
		else
			send(line, makeReply());
	}
	bool readMessages(Line &line);
	void onMessage(Line &line, const NetFrame &frame);
	void takeOffline(Line &line); // removes the role that is played on this line from the game

	std::unique_ptr<TcpListener> listener;
	Setting trafficKeySuffix;
	SchemaCatalogue catalogue;
	std::vector<std::unique_ptr<Line>> lines;
	std::unordered_map<uint16_t, Handler> handlers;
	std::unordered_map<uint16_t, ReceivedMessages> receivedMessages;
	std::map<std::string, std::vector<std::shared_ptr<Player>>> accounts;
	int64_t lastId = FIRST_PLAYER_ID;
	std::vector<std::function<void(Player &)>> entryCallbacks, tickCallbacks;
};

// Adds the answers in a file to every server. All instances are global constants, created before main() starts.
class Feature {
public:
	using Add = void (*)(GameServer &server);
	explicit Feature(Add add) : add(add), next(std::exchange(first, this)) {}

private:
	friend class GameServer;
	Add add;
	const Feature *next;
	static inline const Feature *first = nullptr;
};
