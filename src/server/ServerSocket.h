#pragma once
#include "engine/Runtime.h"
#include "net/Codec.h"
#include <deque>

// What the program around a battle host hands over for each message of the game server.
struct HostRecord {
	int len = 0; // of its frame, for the log
	uint16_t cmd = 0;
	std::string data; // the body, deciphered
};

// The line between a battle host and the game server. It reads what clients send and writes what they read.
class ServerSocket {
public:
	std::function<void(const std::string &frame)> send_socket_data; // given by the program around the host

	// One after another: what a message brings about is sent before the next is read.
	void handleSocketData(const std::vector<HostRecord> &records);

	// Listeners hear a message in the order in which they came, and stay.
	template <ClientMessage M, class Listener> void addMessageListener(Listener listener)
	{
		listeners[M::command.number].push_back(
			[listener = std::move(listener)](const void *message) { listener(*static_cast<const M *>(message)); });
	}

	template <ServerMessage M> void sendScmd(const M &message) { send(SchemaOf<M>::value, &message); }

private:
	void handle(const HostRecord &record);
	void send(const Schema &schema, const void *message);

	std::unordered_map<uint16_t, std::deque<std::function<void(const void *message)>>> listeners;
};

// Tells it to the clients of this host.
template <ServerMessage M> void tell(const M &message)
{
	the<ServerSocket>().sendScmd(message);
}
