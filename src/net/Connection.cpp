#include "net/Connection.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include <utility>

Connection::Connection(std::string name, Callbacks callbacks)
	: name(std::move(name)), callbacks(std::move(callbacks)),
	  socket(the<GameCfg>().host, the<GameCfg>().port,
			 [this](SocketTCP::Event event, std::string &data) { onSocketEvent(event, data); })
{
}

// Called only once: every reconnect creates a new Connection, so nothing has to be reset here.
void Connection::connect()
{
	cclog("%sconnect to %s:%d", name, the<GameCfg>().host, the<GameCfg>().port);
	currentState = connecting; // set first, since callbacks.connected() may be called before connect() returns
	socket.connect();
}

void Connection::disconnect()
{
	socket.disconnect();
}

void Connection::disconnectSilently()
{
	isSilenced = true;
	currentState = not_connected; // makes onDataReceived() ignore the rest of its data, if it is running
	socket.disconnect();
}

// Call this before encrypted data can arrive, since onDataReceived() decrypts data before it splits it into frames.
void Connection::enableEncryption(const std::string &key)
{
	incoming.emplace(key);
	outgoing.emplace(key);
}

void Connection::disableEncryption()
{
	incoming.reset();
	outgoing.reset();
}

// Encrypts the caller's text itself, which saves a copy.
void Connection::send(std::string &frame)
{
	if(currentState != connected)
		return;
	if(outgoing)
		outgoing->encryptOrDecrypt(frame);
	socket.send(frame);
}

void Connection::onSocketEvent(SocketTCP::Event event, std::string &data)
{
	if(isSilenced)
		return;
	switch(event) {
	case SocketTCP::EVENT_CONNECTED:
		cclog("%ssocket connected", name);
		currentState = connected;
		return callbacks.connected();
	case SocketTCP::EVENT_DATA: return onDataReceived(data);
	case SocketTCP::EVENT_CLOSE: // only for the log: the event that follows tells why the socket was closed
		return cclog("%ssocket status: %s", name, SocketTCP::eventName(event));
	case SocketTCP::EVENT_CLOSED:
		cclog("%ssocket disconnected", name);
		currentState = not_connected;
		return callbacks.closed();
	case SocketTCP::EVENT_CONNECT_FAILURE: { // also raised some time after disconnect()
		const bool wasConnecting = currentState == connecting;
		currentState = not_connected;
		if(wasConnecting)
			callbacks.failed();
	}
	}
}

void Connection::onDataReceived(std::string &data)
{
	if(incoming)
		incoming->encryptOrDecrypt(data);
	frames.addData(data);
	try {
		while(currentState == connected) {
			const auto frame = frames.nextFrame();
			if(!frame)
				return;
			callbacks.received(*frame);
		}
	} catch(const std::exception &error) { // a frame has an invalid length; GameSocket catches the errors of listeners
		ccerr("error read_bin >>>>>>>>>> %s", error.what());
		disconnect();
	}
}
