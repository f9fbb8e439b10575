#pragma once
#include "gameserver/Player.h"
#include "net/Catalogue.h"
#include <map>
#include <utility>

// A thin game server for tests and play. It lets everybody in, shows the players of a town to each other, and answers
// every other request with an empty, successful reply, which only repeats what was asked. What it does by day and hour
// goes by the<Days>(). A feature adds what its flow needs in one small file:
//
//	const Feature mail([](GameServer &server) {
//		server.answer<CCMD13302>([](Player &player, const CCMD13302 &) { return SCMD13302{...}; });
//	});
//
// A reply is a message, an optional one, or nothing: then the server stays silent or the answer pushes what it likes.
class GameServer {
public:
	using Setting = std::function<std::string()>;
	GameServer(std::unique_ptr<TcpListener> listener, Setting trafficKeySuffix);

	void tick();

	// A later answer replaces an earlier one, so a test can order a refusal. Session answers take the Line.
	template <ClientMessage M, class Answer> void answer(Answer answer)
	{
		handle(M::command.number, [answer = std::move(answer)](Line &line, const void *message) mutable {
			const M &asked = *static_cast<const M *>(message);
			if constexpr(std::is_invocable_v<Answer &, Line &, const M &>)
				reply(line, [&] { return answer(line, asked); });
			else if(line.player)
				reply(line, [&] { return answer(*line.player, asked); });
		});
	}
	template <ClientMessage M> void ignore()
	{
		handle(M::command.number, [](Line &, const void *) {});
	}

	// What a player is told each time that he enters the game, after his role and before his scene.
	void greet(std::function<void(Player &)> with) { greetings.push_back(std::move(with)); }

	// What goes on by itself: called in each tick, for everybody who plays.
	void go(std::function<void(Player &)> on) { courses.push_back(std::move(on)); }

	// What the clients sent last under this number, and how often.
	template <ClientMessage M> std::optional<M> last() const
	{
		const Heard *found = heardOf(M::command.number);
		return found ? std::optional(decode<M>(found->body)) : std::nullopt;
	}
	template <ClientMessage M> int count() const
	{
		const Heard *found = heardOf(M::command.number);
		return found ? found->times : 0;
	}

	// Everybody who plays just now.
	std::vector<std::shared_ptr<Player>> players() const;
	std::shared_ptr<Player> player(const std::string &name) const; // null when nobody has the name
	template <ServerMessage M> void pushAll(const M &message)
	{
		for(const auto &player : players())
			player->push(message);
	}

	std::shared_ptr<Player> makeRole(const std::string &account, const std::string &name, int career, int gender);
	std::shared_ptr<Player> addRole(const std::string &account, ObjId id); // one without a record yet
	const auto &allRoles() const { return accounts; } // by account
	void enter(Line &line, const std::shared_ptr<Player> &player, bool hidesOthers);
	void die(); // cuts all lines and answers nobody, until it has a listener again
	void revive(std::unique_ptr<TcpListener> with) { listener = std::move(with); }
	bool hasAnswer(uint16_t command) const { return answers.contains(command); } // of a feature
	const std::vector<std::shared_ptr<Player>> &rolesOf(const std::string &account) { return accounts[account]; }
	std::string keySuffix() const { return trafficKeySuffix(); }
	int port() const { return listener->port(); }

	static constexpr int64_t FIRST_ID = 1201000; // of a player; a fight numbers from 1001 on what it has itself
	int firstLevel = 1; // of new roles; above 1 they have their first adventures behind them, and three generals

	std::function<void(const std::string &line)> log; // of every message, unless unset

private:
	struct Heard {
		std::string body;
		int times = 0;
	};

	using Handler = std::function<void(Line &, const void *message)>;

	void handle(uint16_t command, Handler handler);
	const Heard *heardOf(uint16_t command) const; // null when it never came
	template <ServerMessage M> static void send(Line &line, const M &message) { line.send(message); }
	template <ServerMessage M> static void send(Line &line, const std::optional<M> &message)
	{
		if(message)
			line.send(*message);
	}
	template <class Call> static void reply(Line &line, Call call)
	{
		if constexpr(std::is_void_v<decltype(call())>)
			call();
		else
			send(line, call());
	}
	bool listen(Line &line);
	void received(Line &line, const NetFrame &frame);
	void left(Line &line);

	std::unique_ptr<TcpListener> listener;
	Setting trafficKeySuffix;
	Catalogue catalogue;
	std::vector<std::unique_ptr<Line>> lines;
	std::unordered_map<uint16_t, Handler> answers;
	std::unordered_map<uint16_t, Heard> heard;
	std::map<std::string, std::vector<std::shared_ptr<Player>>> accounts;
	int64_t lastId = FIRST_ID;
	std::vector<std::function<void(Player &)>> greetings, courses;
};

// A file's answers, added to every server. All are made before main and never change.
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
