#pragma once
#include "engine/Tcp.h"
#include "engine/Timers.h"
#include <functional>
#include <optional>

// A TCP connection that is polled by timers and reports events to its owner. It knows nothing about message frames or
// encryption. The owner must not destroy it during an event, but pass it to Theatre::destroyAfterTick, which keeps it
// until the end of the tick.
class SocketTCP {
public:
	enum Event {
		EVENT_CONNECTED,
		EVENT_DATA,
		EVENT_CLOSE, // `close` was called; another event follows if the connection was lost or couldn't be made
		EVENT_CLOSED, // the connection has ended
		EVENT_CONNECT_FAILURE,
	};
	static const char *eventName(Event event);
	// `data` contains the bytes received with EVENT_DATA. The listener may change it.
	using Listener = std::function<void(Event event, std::string &data)>;

	// Shared by all connections.
	struct Settings {
		double tickTime = 0.1, reconnectDelay = 5, connectTimeout = 3; // seconds
		std::function<void(const std::string &type, const std::string &content)> reportDiagnostic;
	};

	SocketTCP(std::string host, int port, Listener listener, bool isRetryConnect = false);

	// The result is reported as an event, possibly before this function returns. Given arguments replace the host, port
	// and retry setting of the constructor.
	void connect(const std::string &newHost = {}, int newPort = 0, std::optional<bool> retry = {});
	void send(std::string_view bytes);
	void close(); // only closes the socket
	// Ends the connection and stops all attempts to reconnect. Raises EVENT_CLOSED at once. An open connection also
	// raises EVENT_CLOSE and EVENT_CONNECT_FAILURE in one of the next ticks.
	void disconnect();

	std::string name = "SocketTCP"; // prefix of log and error messages

private:
	bool tryConnect();
	void continueConnecting();
	void receivePendingData();
	void onConnected();
	void onConnectionLost();
	void scheduleReconnect();
	void flush();
	void raiseEvent(Event event);

	std::string host;
	int port;
	Listener listener;
	bool isRetryConnect, isConnected = false;
	std::unique_ptr<TcpStream> tcp;
	std::string unsent; // bytes that the stream hasn't accepted yet
	Timer connecting, receiving, reconnecting;
	double waitConnect = 0; // seconds that the current attempt to connect has taken
};
