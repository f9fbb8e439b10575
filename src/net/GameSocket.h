#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "net/Connection.h"
#include "net/Message.h"
#include "net/Schema.h"
#include <deque>

// The connections to the game server: the main one, and an auxiliary one that only carries voice chat. Logging in and
// reconnecting is up to the LoginController.
class GameSocket {
public:
	using Hook = std::function<void()>;
	GameSocket();
	~GameSocket();

	void connect(); // opens a new main connection to the host and port in GameCfg
	void forceDisconnect();
	void disconnectSilently(); // closes the main connection without calling a hook
	// Identifies the main connection: changes with each `connect` and `disconnectSilently`.
	int connectionNumber() const { return connectionCount; }
	Connection::State get_socket_state() const { return main ? main->state() : Connection::not_connected; }

	// Only one hook of each kind is stored, so a new hook replaces the old one.
	void addConnectedListener(Hook hook) { connectedHook = std::move(hook); }
	void addDisconnectedListener(Hook hook) { disconnectedHook = std::move(hook); }
	void addConnectFailureListener(Hook hook) { connectFailureHook = std::move(hook); }

	// Encryption of the main connection, in both directions. Never log the key.
	void init_rc4_state(const std::string &key);
	void clear_rc4_state();

	// Throws when the message is too long. Without a connection the message is dropped.
	template <ClientMessage M> void send(const M &message) { send(SchemaOf<M>::value, &message); }

	// For requests that a second tap must not repeat, for example because they cost gold. Sends nothing and returns
	// false while the reply to an identical request is pending. `reply` is needed only if its command number differs
	// from the request's.
	template <ClientMessage M> bool sendUnlessRepeated(const M &message, FromServer reply = {M::command.number})
	{
		return sendUnlessRepeated(SchemaOf<M>::value, &message, reply);
	}
	// For requests that must not overlap even with different contents, such as entering two fights. Sends nothing and
	// returns false while any request with the same reply is pending.
	template <ClientMessage M> bool sendUnlessReplyPending(const M &message, FromServer reply = {M::command.number})
	{
		return !isReplyPending(reply) && sendUnlessRepeated(message, reply);
	}
	// Whether a reply to sendUnlessRepeated or sendUnlessReplyPending is pending. A request stops counting after a few
	// seconds, or when its connection is closed.
	bool isReplyPending(FromServer reply) const;
	bool isAnyReplyPending() const;

	// Listeners are called in the order in which they were added. They can't be removed.
	template <ServerMessage M, class Listener> void on(Listener listener)
	{
		addListener(M::command.number, [listener = std::move(listener)](const void *message) mutable {
			if constexpr(std::is_invocable_v<Listener &>)
				listener();
			else
				listener(*static_cast<const M *>(message));
		});
	}

	// For objects that don't live as long as the game, such as screens: the callback is removed when the Subscription
	// is destroyed. Subscribed callbacks run after the listeners added with `on`.
	//
	//	keepSubscription(the<GameSocket>().subscribeTo<HalberdShot>([this](const HalberdShot &shot) { shoot(shot); }));
	template <ServerMessage M> [[nodiscard]] Subscription subscribeTo(std::function<void(const M &)> callback)
	{
		return addSubscriber(M::command.number, [callback = std::move(callback)](const void *message) {
			callback(*static_cast<const M *>(message));
		});
	}

	std::function<void(uint16_t command)> onMessageHandled; // called for each message after its listeners

	// Handles a message as if the server had sent it. For tests.
	template <ServerMessage M> void dispatchMessage(const M &message) { dispatch(M::command.number, &message); }

	bool isHandlingMessage() const { return runsListeners; } // true while the listeners of a message run
	uint16_t getLastCmd() const { return lastCmd; }
	// When the main connection last received a message, in seconds since the app started.
	double getLastCmdTime() const { return lastCmdTime; }

	// Login data for the auxiliary connection, which is opened by the first auxSend.
	void setAuxiliaryParams(ObjId player, std::string token);
	template <ClientMessage M> void auxSend(const M &message) { auxSend(SchemaOf<M>::value, &message); }

	struct Traffic {
		uint64_t sent = 0, received = 0; // in bytes, on the main connection
	};
	Traffic traffic;

private:
	using Listener = std::function<void(const void *message)>;

	struct Request {
		std::string frame;
		double pendingUntil;
	};

	bool sendUnlessRepeated(const Schema &schema, const void *message, FromServer reply);
	void addListener(uint16_t command, Listener listener);
	[[nodiscard]] Subscription addSubscriber(uint16_t command, Listener callback);
	void send(const Schema &schema, const void *message);
	void auxSend(const Schema &schema, const void *message);
	void auxConnect();
	void onAuxConnected();
	void auxDisconnect();
	void handleFrame(const NetFrame &frame);
	void dispatch(uint16_t command, const void *message);

	std::shared_ptr<Connection> main, auxiliary;
	std::string outgoing; // buffer for one frame, reused to save allocations
	int connectionCount = 0;
	Hook connectedHook, disconnectedHook, connectFailureHook;
	// Deques keep their elements in place if a running listener adds another one.
	std::unordered_map<uint16_t, std::deque<Listener>> listeners;
	std::unordered_map<uint16_t, Signal<const void *>> subscribers;
	// Pending requests of the main connection, by the command number of the reply.
	std::unordered_map<uint16_t, std::deque<Request>> pendingRequests;
	bool runsListeners = false;
	uint16_t lastCmd = 0;
	double lastCmdTime = 0;
	ObjId auxPlayer;
	std::string auxToken;
	std::vector<std::string> auxQueue; // frames to send when the auxiliary connection is open
};

// Shortcuts for the<GameSocket>().
template <ClientMessage M> void send(const M &message = {})
{
	the<GameSocket>().send(message);
}
template <ClientMessage M> bool sendUnlessRepeated(const M &message = {})
{
	return the<GameSocket>().sendUnlessRepeated(message);
}
