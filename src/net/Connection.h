#pragma once
#include "net/Cipher.h"
#include "net/FrameReader.h"
#include "net/SocketTCP.h"

// A connection to the game server with its socket, its ciphers and the incomplete frame received last. Every reconnect
// creates a new object, so no old state carries over. The owner is informed by four callbacks.
class Connection {
public:
	enum State { not_connected, connecting, connected };
	struct Callbacks {
		std::function<void()> connected, closed, failed;
		std::function<void(const NetFrame &frame)> received;
	};

	// `name` is the prefix of log messages: empty or "auxiliary ".
	Connection(std::string name, Callbacks callbacks);
	void connect();
	void disconnect();
	void disconnectSilently(); // disconnects without calling any more callbacks

	void enableEncryption(const std::string &key); // starts the encryption, in both directions
	void disableEncryption();
	void send(std::string &frame); // encrypts the frame in place; does nothing without a connection
	State state() const { return currentState; }

private:
	void onSocketEvent(SocketTCP::Event event, std::string &data);
	void onDataReceived(std::string &data);

	std::string name;
	Callbacks callbacks;
	SocketTCP socket;
	bool isSilenced = false;
	State currentState = not_connected;
	std::optional<Cipher> incoming, outgoing;
	FrameReader frames;
};
