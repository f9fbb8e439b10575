#pragma once
#include "engine/Tcp.h"
#include "net/Cipher.h"
#include "net/Codec.h"
#include "net/FrameReader.h"
#include "net/ObjId.h"
#include <functional>

class Player;

// The server's end of a connection to a client.
class Line {
public:
	explicit Line(std::unique_ptr<TcpStream> stream) : stream(std::move(stream)) {}

	template <ServerMessage M> void send(const M &message) { send(SchemaOf<M>::value, &message); }
	void send(const Schema &schema, const void *message);
	void sendBytes(std::string bytes); // encrypts and sends a frame, or a part of one
	void disconnect();
	void startEncryption(const std::string &key); // encrypts both directions from now on
	// Calls back for each frame that has arrived. Returns false once the connection is closed.
	bool receiveFrames(const std::function<void(const NetFrame &frame)> &onFrame);

	std::string account; // set after the login
	std::shared_ptr<Player> player; // set once the client has entered the game with a role
	ObjId voicePlayerId; // the player who speaks, if this connection only carries voice messages

private:
	void flush();

	std::unique_ptr<TcpStream> stream;
	std::optional<Cipher> incoming, outgoing;
	FrameReader frames;
	std::string unsent;
	bool isOpen = true;
};
