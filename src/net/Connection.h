#pragma once
#include "net/Cipher.h"
#include "net/FrameReader.h"
#include "net/SocketTCP.h"

// A line to the game server with all that is its own: socket, cipher, rest of the last chunk. A new line is a new
// object, so nothing of an old one reaches it. It tells its owner four things.
class Connection {
public:
	enum State { not_connected, connecting, connected };
	struct Owner {
		std::function<void()> connected, closed, failed;
		std::function<void(const NetFrame &frame)> received;
	};

	// `name` leads its log lines: empty or "auxiliary ".
	Connection(std::string name, Owner owner);
	void connect();
	void disconnect();
	void retire(); // disconnects and tells nobody any more

	void encipher(const std::string &key); // what comes and goes from now on
	void plain();
	void send(std::string &frame); // enciphers it in place; lost while not connected
	State state() const { return now; }

private:
	void happened(SocketTCP::Event event, std::string &data);
	void receive(std::string &chunk);

	std::string name;
	Owner owner;
	SocketTCP socket;
	bool retired = false;
	State now = not_connected;
	std::optional<Cipher> incoming, outgoing;
	FrameReader frames;
};
