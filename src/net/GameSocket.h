#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "net/Connection.h"
#include "net/Message.h"
#include "net/Schema.h"
#include <deque>

// The session with the game server: the main line, and an auxiliary one that only carries voice chat. It decides
// nothing about the session itself; the login controller does.
class GameSocket {
public:
	using Hook = std::function<void()>;
	GameSocket();
	~GameSocket();

	void connect(); // to the server of the start-up settings, with a new line
	void forceDisconnect();
	void hangUp(); // the main line, for good: nobody hears of its end
	int lineNumber() const { return lines; } // of the main line: another one after each `connect` and `hangUp`
	Connection::State get_socket_state() const { return main ? main->state() : Connection::not_connected; }

	// One of each; a later one replaces the earlier.
	void addConnectedListener(Hook hook) { connectedHook = std::move(hook); }
	void addDisconnectedListener(Hook hook) { disconnectedHook = std::move(hook); }
	void addConnectFailureListener(Hook hook) { connectFailureHook = std::move(hook); }

	// Of the main line, both directions. The key never reaches a log.
	void init_rc4_state(const std::string &key);
	void clear_rc4_state();

	// Throws when the message is too long; while there is no connection it is lost.
	template <ClientMessage M> void send(const M &message) { send(SchemaOf<M>::value, &message); }

	// For what a second tap must not repeat, since it pays, enters, wins or teaches something: sends nothing and answers
	// false while the reply to this very request is still to come. Few replies have another number than their request.
	template <ClientMessage M> bool sendOnce(const M &message, FromServer reply = {M::command.number})
	{
		return sendOnce(SchemaOf<M>::value, &message, reply);
	}
	// For what also excludes others of its kind, such as entering one fight and then another.
	template <ClientMessage M> bool sendAlone(const M &message, FromServer reply = {M::command.number})
	{
		return !awaits(reply) && sendOnce(message, reply);
	}
	// After these two; a reply that never comes, or went with its line, holds nobody up.
	bool awaits(FromServer reply) const;
	bool awaitsAnything() const;

	// Listeners hear a message in the order in which they came, and stay for the whole run.
	template <ServerMessage M, class Listener> void on(Listener listener)
	{
		add(M::command.number, [listener = std::move(listener)](const void *message) mutable {
			if constexpr(std::is_invocable_v<Listener &>)
				listener();
			else
				listener(*static_cast<const M *>(message));
		});
	}

	// For who comes and goes, such as a screen: called after the listeners.
	//
	//	keep(the<GameSocket>().hear<SCMD13428>([this](const SCMD13428 &shot) { shoot(shot); }));
	template <ServerMessage M> [[nodiscard]] Subscription hear(std::function<void(const M &)> guest)
	{
		return invite(M::command.number,
					  [guest = std::move(guest)](const void *message) { guest(*static_cast<const M *>(message)); });
	}

	std::function<void(uint16_t command)> handled; // told of each message when its listeners have heard it

	// As if the server had sent it; the simulators do this.
	template <ServerMessage M> void dispatchMessage(const M &message) { dispatch(M::command.number, &message); }

	bool isTelling() const { return telling; } // a message's listeners hear it just now
	uint16_t getLastCmd() const { return lastCmd; }
	double getLastCmdTime() const { return lastCmdTime; } // of the main line, in seconds of the game clock

	// The auxiliary line logs in with these and opens with the first message.
	void setAuxiliaryParams(ObjId player, std::string token);
	template <ClientMessage M> void auxSend(const M &message) { auxSend(SchemaOf<M>::value, &message); }

	struct Traffic {
		uint64_t sent = 0, received = 0; // bytes on the main line
	};
	Traffic traffic;

private:
	using Listener = std::function<void(const void *message)>;

	struct Request {
		std::string frame;
		double patience; // until then
	};

	bool sendOnce(const Schema &schema, const void *message, FromServer reply);
	void add(uint16_t command, Listener listener);
	[[nodiscard]] Subscription invite(uint16_t command, Listener guest);
	void send(const Schema &schema, const void *message);
	void auxSend(const Schema &schema, const void *message);
	void auxConnect();
	void auxConnected();
	void auxReset();
	void received(const NetFrame &frame);
	void dispatch(uint16_t command, const void *message);

	std::shared_ptr<Connection> main, auxiliary;
	std::string outgoing; // one frame, used again and again
	int lines = 0;
	Hook connectedHook, disconnectedHook, connectFailureHook;
	std::unordered_map<uint16_t, std::deque<Listener>> listeners; // they grow while one of them runs
	std::unordered_map<uint16_t, Signal<const void *>> guests;
	std::unordered_map<uint16_t, std::deque<Request>> unanswered; // by their replies, on this line
	bool telling = false;
	uint16_t lastCmd = 0;
	double lastCmdTime = 0;
	ObjId auxPlayer;
	std::string auxToken;
	std::vector<std::string> auxQueue; // frames that wait for the auxiliary line
};

// Through the run's own, for who sends often.
template <ClientMessage M> void send(const M &message = {})
{
	the<GameSocket>().send(message);
}
template <ClientMessage M> bool sendOnce(const M &message = {})
{
	return the<GameSocket>().sendOnce(message);
}
