#pragma once
#include "engine/Tcp.h"
#include "engine/Timers.h"
#include <functional>
#include <optional>

// A connection that is polled by timers and tells its owner what happened. It knows nothing of frames or ciphers. The
// owner keeps it to the end of the tick in which it gives it up (Theatre::bury), since that may be inside an event.
class SocketTCP {
public:
	enum Event { EVENT_CONNECTED, EVENT_DATA, EVENT_CLOSE, EVENT_CLOSED, EVENT_CONNECT_FAILURE };
	static const char *nameOf(Event event);
	using Listener = std::function<void(Event event, std::string &data)>; // data: of EVENT_DATA, free to change

	// One for all connections of a run.
	struct Settings {
		double tickTime = 0.1, reconnectDelay = 5, connectTimeout = 3; // seconds
		std::function<void(const std::string &type, const std::string &content)> reportDiagnostic;
	};

	SocketTCP(std::string host, int port, Listener listener, bool isRetryConnect = false);

	// The outcome comes as events, at best before this returns. What is given replaces what was said before.
	void connect(const std::string &toHost = {}, int toPort = 0, std::optional<bool> retry = {});
	void send(std::string_view bytes);
	void close();
	void disconnect();

	std::string name = "SocketTCP"; // leads its messages

private:
	bool check();
	void connectTick();
	void receiveTick();
	void onConnected();
	void lost();
	void reconnect();
	void flush();
	void raise(Event event);

	std::string host;
	int port;
	Listener listener;
	bool isRetryConnect, isConnected = false;
	std::unique_ptr<TcpStream> tcp;
	std::string unsent; // the rest of what the stream took in part
	Timer connecting, receiving, reconnecting;
	double waitConnect = 0;
};
