#include "net/GameSocket.h"
#include "config/GameCfg.h"
#include "core/FunctionMonitor.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"
#include "net/Catalogue.h"
#include "net/Codec.h"
#include "net/messages/pt_10.h"
#include <utility>

namespace {
// A callback of the old connection may be running, so the connection is destroyed only at the end of the tick.
void drop(std::shared_ptr<Connection> &line)
{
	if(!line)
		return;
	line->retire();
	the<Theatre>().destroyAfterTick(std::move(line));
}
}

GameSocket::GameSocket() = default;
GameSocket::~GameSocket() = default;

void GameSocket::add(uint16_t command, Listener listener)
{
	listeners[command].push_back(std::move(listener));
}

Subscription GameSocket::invite(uint16_t command, Listener guest)
{
	return guests[command].connect(std::move(guest));
}

void GameSocket::connect()
{
	drop(main);
	lines++;
	unanswered.clear();
	Connection::Owner owner;
	owner.connected = [this] { callIfSet(connectedHook); };
	owner.closed = [this] { callIfSet(disconnectedHook); };
	owner.failed = [this] {
		cclog("socket connect failure");
		callIfSet(connectFailureHook);
	};
	owner.received = [this](const NetFrame &frame) {
		lastCmdTime = the<GameClock>().timeSinceAppStart();
		traffic.received += frame.length();
		received(frame);
	};
	main = std::make_shared<Connection>("", std::move(owner));
	main->connect();
}

void GameSocket::forceDisconnect()
{
	if(get_socket_state() == Connection::connected)
		main->disconnect();
	if(auxiliary)
		auxiliary->disconnect();
}

void GameSocket::hangUp()
{
	drop(main);
	lines++;
	unanswered.clear();
}

void GameSocket::init_rc4_state(const std::string &key)
{
	if(main)
		main->encipher(key);
}

void GameSocket::clear_rc4_state()
{
	if(main)
		main->plain();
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

bool GameSocket::sendOnce(const Schema &schema, const void *message, FromServer reply)
{
	constexpr double PATIENCE = 5; // seconds
	const double now = the<Theatre>().time();
	auto &requests = unanswered[reply.number];
	std::erase_if(requests, [now](auto &it) { return it.patience <= now; });
	std::string frame;
	encode(schema, message, frame);
	if(std::ranges::find(requests, frame, &Request::frame) != requests.end())
		return false;
	requests.push_back({std::move(frame), now + PATIENCE});
	send(schema, message);
	return true;
}

bool GameSocket::awaits(FromServer reply) const
{
	const auto it = unanswered.find(reply.number);
	return it != unanswered.end() && !it->second.empty() && the<Theatre>().time() < it->second.back().patience;
}

bool GameSocket::awaitsAnything() const
{
	return std::ranges::any_of(unanswered, [this](auto &it) { return awaits({it.first}); });
}

void GameSocket::received(const NetFrame &frame)
{
	lastCmd = frame.command;
	cclog("[Protocol] message %d len %d", frame.command, frame.length());
	const Schema *schema = the<Catalogue>().fromServer(frame.command);
	if(!schema)
		return ccerr("unrecognized cmd %d", frame.command);
	const auto message = schema->make();
	decode(*schema, frame.body, message.get());
	cclog("decode done");
	telling = true;
	callSafely([&] { dispatch(frame.command, message.get()); });
	telling = false;
}

void GameSocket::dispatch(uint16_t command, const void *message)
{
	const Monitored here("GameSocket::dispatch");
	cclog("dispatching message %d", command);
	if(const auto it = unanswered.find(command); it != unanswered.end() && !it->second.empty())
		it->second.pop_front(); // remove the request before the listeners run, since they may send it again
	const auto heard = listeners.find(command);
	const auto visited = guests.find(command);
	// Pointers remain valid if a listener adds entries to the maps; iterators might not.
	auto *calls = heard == listeners.end() ? nullptr : &heard->second;
	auto *visitors = visited == guests.end() ? nullptr : &visited->second;
	if(!calls && !visitors)
		return cclog("no listener for message %d", command);
	for(size_t i = 0, count = calls ? calls->size() : 0; i < count; i++)
		(*calls)[i](message);
	if(visitors)
		(*visitors)(message);
	callIfSet(handled, command);
}

void GameSocket::setAuxiliaryParams(ObjId player, std::string token)
{
	auxPlayer = player;
	auxToken = std::move(token);
}

void GameSocket::auxSend(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	if(!auxiliary)
		auxConnect();
	if(auxiliary && auxiliary->state() == Connection::connected)
		auxiliary->send(frame);
	else
		auxQueue.push_back(std::move(frame));
}

void GameSocket::auxConnect()
{
	auxReset();
	Connection::Owner owner;
	owner.connected = [this] { auxConnected(); };
	owner.closed = owner.failed = [this] { auxReset(); };
	owner.received = [this](const NetFrame &frame) { received(frame); };
	auxiliary = std::make_shared<Connection>("auxiliary ", std::move(owner));
	auxiliary->connect();
}

void GameSocket::auxConnected()
{
	std::string login;
	encode(CCMD10010{.player_id = auxPlayer, .token = auxToken}, login);
	auxiliary->send(login); // the last frame that isn't encrypted
	// The server builds its key from the id with 14 significant digits.
	char player[32];
	std::snprintf(player, sizeof player, "%.14g", static_cast<double>(auxPlayer.value()));
	auxiliary->encipher(player + the<GameCfg>().traffic_key_suffix);
	for(std::string &frame : std::exchange(auxQueue, {}))
		auxiliary->send(frame);
}

void GameSocket::auxReset()
{
	drop(auxiliary);
	auxQueue.clear();
}
