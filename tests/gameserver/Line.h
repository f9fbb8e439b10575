#pragma once
#include "engine/Tcp.h"
#include "net/Cipher.h"
#include "net/Codec.h"
#include "net/FrameReader.h"
#include "net/ObjId.h"
#include <functional>

class Player;

// The server's end of a client's line.
class Line {
public:
	explicit Line(std::unique_ptr<TcpStream> stream) : stream(std::move(stream)) {}

	template <ServerMessage M> void send(const M &message) { send(SchemaOf<M>::value, &message); }
	void send(const Schema &schema, const void *message);
	void sendBytes(std::string bytes); // a frame or a piece of one, not yet enciphered
	void cut();
	void encipher(const std::string &key); // what comes and goes from now on
	// False: the client is gone.
	bool read(const std::function<void(const NetFrame &frame)> &received);

	std::string account; // once it has logged in
	std::shared_ptr<Player> player; // once it plays a role
	ObjId speaker; // whose voice it carries, when it does nothing else

private:
	void flush();

	std::unique_ptr<TcpStream> stream;
	std::optional<Cipher> incoming, outgoing;
	FrameReader frames;
	std::string unsent;
	bool open = true;
};
