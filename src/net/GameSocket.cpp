/*
 * Sends messages as encoded frames and passes received ones to the code that registered for their
 * command number. Both connections deliver through handleFrame, which decodes a frame, and
 * dispatch, which first marks a pending request as answered and then calls listeners and
 * subscribers. The main connection drops what is sent while it is missing, whereas the auxiliary
 * one opens on demand and queues frames until its login is sent. Listeners and subscribers belong
 * to this object, so they survive a reconnect.
 */
#include "net/GameSocket.h"
#include "config/GameCfg.h"
#include "core/FunctionMonitor.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"
#include "net/Codec.h"
#include "net/SchemaCatalogue.h"
#include "net/messages/pt_10.h"
#include <utility>

namespace {
// A callback of the connection may be running, so the connection is destroyed only at the end of the tick.
void disconnectAndDestroy(std::shared_ptr<Connection> &connection)
{
	if(!connection)
		return;
	connection->disconnectSilently();
	the<Theatre>().destroyAfterTick(std::move(connection));
}
}

GameSocket::GameSocket() = default;
GameSocket::~GameSocket() = default;

void GameSocket::addListener(uint16_t command, Listener listener)
{
	listeners[command].push_back(std::move(listener));
}

Subscription GameSocket::addSubscriber(uint16_t command, Listener callback)
{
	return subscribers[command].connect(std::move(callback));
}

void GameSocket::connect()
{
	// Runs even without an old connection, since it also changes the connection number and forgets
	// the pending requests.
	disconnectSilently();
	Connection::Callbacks callbacks;
	// The hook is looked up when the event occurs, so one that is set after `connect` still
	// counts.
	callbacks.connected = [this] { callIfSet(connectedHook); };
	callbacks.closed = [this] { callIfSet(disconnectedHook); };
	callbacks.failed = [this] {
		cclog("socket connect failure");
		callIfSet(connectFailureHook);
	};
	callbacks.received = [this](const NetFrame &frame) {
		lastCmdTime = the<GameClock>().timeSinceAppStart();
		traffic.received += frame.lengthWithHeader();
		handleFrame(frame);
	};
	main = std::make_shared<Connection>("", std::move(callbacks));
	main->connect();
}

void GameSocket::forceDisconnect()
{
	// A main connection that is still being opened is left alone, but the auxiliary one is closed
	// in any state.
	if(get_socket_state() == Connection::connected)
		main->disconnect();
	if(auxiliary)
		auxiliary->disconnect();
}

void GameSocket::disconnectSilently()
{
	disconnectAndDestroy(main);
	connectionCount++;
	pendingRequests.clear();
}

void GameSocket::init_rc4_state(const std::string &key)
{
	// The key isn't stored here, so it must be set again after each `connect`.
	if(main)
		main->enableEncryption(key);
}

void GameSocket::clear_rc4_state()
{
	if(main)
		main->disableEncryption();
}

void GameSocket::send(const Schema &schema, const void *message)
{
	const Monitored here("GameSocket::send");
	if(!main)
		return;
	outgoing.clear();
	encode(schema, message, outgoing);
	cclog("send cmd %d", schema.command);
	traffic.sent += outgoing.size();
	main->send(outgoing);
}

bool GameSocket::sendUnlessRepeated(const Schema &schema, const void *message, FromServer reply)
{
	constexpr double REPLY_TIMEOUT = 5; // seconds
	const double now = the<Theatre>().engineTime();
	auto &requests = pendingRequests[reply.number];
	// A request sent at 10 s is pending until 15 s: an identical one is refused at 12 s, but at 15
	// s the old entry is removed and the new one is sent.
	std::erase_if(requests, [now](auto &request) { return request.pendingUntil <= now; });

	std::string frame;
	encode(schema, message, frame);
	const bool isRepeated = std::ranges::find(requests, frame, &Request::frame) != requests.end();
	if(isRepeated)
		return false;
	// Keeps the plain frame for later comparisons. `send` encodes the message again, because
	// encryption changes its frame in place.
	requests.push_back({std::move(frame), now + REPLY_TIMEOUT});
	send(schema, message);
	return true;
}

bool GameSocket::isReplyPending(FromServer reply) const
{
	const auto found = pendingRequests.find(reply.number);
	if(found == pendingRequests.end() || found->second.empty())
		return false;
	// All requests get the same timeout, so the latest one expires last and decides alone.
	const Request &latestRequest = found->second.back();
	return the<Theatre>().engineTime() < latestRequest.pendingUntil;
}

bool GameSocket::isAnyReplyPending() const
{
	for(auto &[replyCommand, requests] : pendingRequests)
		if(isReplyPending({replyCommand}))
			return true;
	return false;
}

void GameSocket::handleFrame(const NetFrame &frame)
{
	lastCmd = frame.command;
	cclog("[Protocol] message %d len %d", frame.command, frame.lengthWithHeader());
	const Schema *schema = the<SchemaCatalogue>().findServerSchema(frame.command);
	if(!schema)
		return ccerr("unrecognized cmd %d", frame.command);
	const auto message = schema->make();
	// Decoding comes before `runsListeners` is set, so an exception here can't leave the flag on.
	// The message is destroyed when this method returns, so listeners must copy what they want to
	// keep.
	decode(*schema, frame.body, message.get());
	cclog("decode done");

	runsListeners = true;
	callSafely([&] { dispatch(frame.command, message.get()); });
	runsListeners = false;
}

void GameSocket::dispatch(uint16_t command, const void *message)
{
	const Monitored here("GameSocket::dispatch");
	cclog("dispatching message %d", command);

	// Remove the request before the listeners run, since they may send it again.
	const auto answeredRequests = pendingRequests.find(command);
	// A reply is matched by its command number alone, so the oldest request counts as answered:
	// with A and then B pending, the first reply removes A.
	if(answeredRequests != pendingRequests.end() && !answeredRequests->second.empty())
		answeredRequests->second.pop_front();

	// Pointers remain valid if a listener adds entries to the maps; iterators might not.
	const auto foundListeners = listeners.find(command);
	const auto foundSubscribers = subscribers.find(command);
	auto *messageListeners = foundListeners == listeners.end() ? nullptr : &foundListeners->second;
	auto *messageSubscribers = foundSubscribers == subscribers.end() ? nullptr : &foundSubscribers->second;
	if(!messageListeners && !messageSubscribers)
		return cclog("no listener for message %d", command);

	if(messageListeners) {
		const size_t oldCount = messageListeners->size(); // without those that a listener adds
		// Uses an index because adding to a deque invalidates its iterators, though not references
		// to its elements.
		for(size_t i = 0; i < oldCount; i++)
			(*messageListeners)[i](message);
	}
	if(messageSubscribers)
		(*messageSubscribers)(message);
	callIfSet(onMessageHandled, command);
}

void GameSocket::setAuxiliaryParams(ObjId player, std::string token)
{
	// Used when the auxiliary connection has opened, so a later change doesn't affect a login
	// already sent.
	auxPlayer = player;
	auxToken = std::move(token);
}

void GameSocket::auxSend(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	// Must come before the frame is queued, because auxConnect empties the queue. The socket may
	// connect at once, so the state is read only afterwards.
	if(!auxiliary)
		auxConnect();
	if(auxiliary && auxiliary->state() == Connection::connected)
		auxiliary->send(frame);
	else
		auxQueue.push_back(std::move(frame));
}

void GameSocket::auxConnect()
{
	auxDisconnect();
	Connection::Callbacks callbacks;
	callbacks.connected = [this] { onAuxConnected(); };
	// Losing voice chat doesn't call the hooks of the main connection.
	callbacks.closed = callbacks.failed = [this] { auxDisconnect(); };
	callbacks.received = [this](const NetFrame &frame) { handleFrame(frame); };
	auxiliary = std::make_shared<Connection>("auxiliary ", std::move(callbacks));
	auxiliary->connect();
}

void GameSocket::onAuxConnected()
{
	std::string login;
	encode(LogInToVoiceChat{.player_id = auxPlayer, .token = auxToken}, login);
	auxiliary->send(login); // the last frame that isn't encrypted

	// The server builds its key from the id with 14 significant digits.
	char playerId[32];
	// The id 42 gives "42", but 123456789012346 has 15 digits and gives "1.2345678901235e+14".
	// Printing it as an integer would produce a different key.
	std::snprintf(playerId, sizeof playerId, "%.14g", static_cast<double>(auxPlayer.value()));
	auxiliary->enableEncryption(playerId + the<GameCfg>().traffic_key_suffix);

	// The queued frames are still plain, so they are sent only now that encryption is on.
	auto frames = std::move(auxQueue);
	auxQueue.clear();
	for(std::string &frame : frames)
		auxiliary->send(frame);
}

void GameSocket::auxDisconnect()
{
	disconnectAndDestroy(auxiliary);
	auxQueue.clear();
}
