#pragma once
#include "engine/Runtime.h"
#include "net/Codec.h"
#include <deque>

// A message for the battle host. The program that runs the host passes it on.
struct HostRecord {
	int len = 0; // length of the frame, for the log
	uint16_t cmd = 0;
	std::string data; // the decrypted body
};

// The connection between a battle host and the game server. Decodes the clients' messages, and encodes messages
// for the clients.
class ServerSocket {
public:
	// sends a frame; set by the program that runs the host
	std::function<void(const std::string &frame)> send_socket_data;

	// Handles messages one after another. All answers to a message are sent before the next one is read.
	void handleSocketData(const std::vector<HostRecord> &records);

	// Listeners are called in the order in which they were added. They can't be removed.
	template <ClientMessage M, class Listener> void addMessageListener(Listener listener)
	{
		listeners[M::command.number].push_back(
			[listener = std::move(listener)](const void *message) { listener(*static_cast<const M *>(message)); });
	}

	template <ServerMessage M> void sendScmd(const M &message) { send(SchemaOf<M>::value, &message); }

private:
	void handleMessage(const HostRecord &record);
	void send(const Schema &schema, const void *message);

	std::unordered_map<uint16_t, std::deque<std::function<void(const void *message)>>> listeners;
};

template <ServerMessage M> void sendToClients(const M &message)
{
	the<ServerSocket>().sendScmd(message);
}
