#include "net/Connection.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include <utility>

Connection::Connection(std::string name, Owner owner)
	: name(std::move(name)), owner(std::move(owner)),
	  socket(the<GameCfg>().host, the<GameCfg>().port,
			 [this](SocketTCP::Event event, std::string &data) { happened(event, data); })
{
}

void Connection::connect()
{
	cclog("%sconnect to %s:%d", name, the<GameCfg>().host, the<GameCfg>().port);
	now = connecting; // set first, since owner.connected() may be called before connect() returns
	socket.connect();
}

void Connection::disconnect()
{
	socket.disconnect();
}

void Connection::retire()
{
	retired = true;
	now = not_connected; // makes receive() ignore the rest of its data, if it is running
	socket.disconnect();
}

void Connection::encipher(const std::string &key)
{
	incoming.emplace(key);
	outgoing.emplace(key);
}

void Connection::plain()
{
	incoming.reset();
	outgoing.reset();
}

void Connection::send(std::string &frame)
{
	if(now != connected)
		return;
	if(outgoing)
		outgoing->apply(frame);
	socket.send(frame);
}

void Connection::happened(SocketTCP::Event event, std::string &data)
{
	if(retired)
		return;
	switch(event) {
	case SocketTCP::EVENT_CONNECTED:
		cclog("%ssocket connected", name);
		now = connected;
		return owner.connected();
	case SocketTCP::EVENT_DATA: return receive(data);
	case SocketTCP::EVENT_CLOSE: return cclog("%ssocket status: %s", name, SocketTCP::nameOf(event));
	case SocketTCP::EVENT_CLOSED:
		cclog("%ssocket disconnected", name);
		now = not_connected;
		return owner.closed();
	case SocketTCP::EVENT_CONNECT_FAILURE: // also raised some time after disconnect()
		if(std::exchange(now, not_connected) == connecting)
			owner.failed();
	}
}

void Connection::receive(std::string &chunk)
{
	if(incoming)
		incoming->apply(chunk);
	frames.add(chunk);
	try {
		while(now == connected) {
			const auto frame = frames.next();
			if(!frame)
				return;
			owner.received(*frame);
		}
	} catch(const std::exception &broken) {
		ccerr("error read_bin >>>>>>>>>> %s", broken.what());
		disconnect();
	}
}
