#include "net/SocketTCP.h"
#include "core/Log.h"
#include <utility>

const char *SocketTCP::eventName(Event event)
{
	switch(event) {
	case EVENT_CONNECTED: return "SOCKET_TCP_CONNECTED";
	case EVENT_DATA: return "SOCKET_TCP_DATA";
	case EVENT_CLOSE: return "SOCKET_TCP_CLOSE";
	case EVENT_CLOSED: return "SOCKET_TCP_CLOSED";
	case EVENT_CONNECT_FAILURE: return "SOCKET_TCP_CONNECT_FAILURE";
	}
	return "";
}

SocketTCP::SocketTCP(std::string host, int port, Listener listener, bool isRetryConnect)
	: host(std::move(host)), port(port), listener(std::move(listener)), isRetryConnect(isRetryConnect)
{
}

void SocketTCP::raiseEvent(Event event)
{
	std::string noData;
	listener(event, noData);
}

void SocketTCP::connect(const std::string &newHost, int newPort, std::optional<bool> retry)
{
	if(!newHost.empty())
		host = newHost;
	if(newPort)
		port = newPort;
	isRetryConnect = retry.value_or(isRetryConnect);
	if(host.empty() || !port)
		throw std::invalid_argument("Host and port are necessary!");

	connecting.stop();
	receiving.stop();
	reconnecting.stop();
	isConnected = false;
	unsent.clear();
	waitConnect = 0;
	tcp = the<Tcp>().open(host, port);
	if(tryConnect())
		return onConnected();
	connecting = the<Timers>().every(the<Settings>().tickTime, [this](double) { continueConnecting(); });
}

// The timeout counts ticks instead of time, so that a short freeze of the game doesn't use it up. A refused connection
// is tried again until the timeout.
void SocketTCP::continueConnecting()
{
	const auto &settings = the<Settings>();
	waitConnect += settings.tickTime;
	const bool isTimeUp = waitConnect >= settings.connectTimeout;
	if(isTimeUp) {
		close();
		raiseEvent(EVENT_CONNECT_FAILURE);
		scheduleReconnect();
	} else if(tryConnect()) {
		onConnected();
	}
}

bool SocketTCP::tryConnect()
{
	const auto result = tcp->connect();
	const auto &reportDiagnostic = the<Settings>().reportDiagnostic;
	if(result == TcpStream::Connect::failed && reportDiagnostic)
		reportDiagnostic("SocketTCP_Connect_error",
						 "host=" + host + ",port=" + std::to_string(port) + "," + tcp->error());
	return result == TcpStream::Connect::made;
}

void SocketTCP::onConnected()
{
	isConnected = true;
	connecting.stop();
	receiving = the<Timers>().every(the<Settings>().tickTime, [this](double) { receivePendingData(); });
	raiseEvent(EVENT_CONNECTED);
}

void SocketTCP::receivePendingData()
{
	constexpr int MAX_READS = 64; // per tick; a server that never stops sending must not block the game
	flush();
	std::string data;
	for(int reads = 0; reads < MAX_READS; reads++) {
		const bool isOpen = tcp->read(data);
		if(!isOpen)
			return onConnectionLost();
		if(data.empty())
			return;
		listener(EVENT_DATA, data);
		const bool isStillReceiving = isConnected && receiving.isRunning(); // the listener may close the connection
		if(!isStillReceiving)
			return;
	}
}

void SocketTCP::onConnectionLost()
{
	close();
	const bool wasConnected = isConnected;
	isConnected = false;
	raiseEvent(wasConnected ? EVENT_CLOSED : EVENT_CONNECT_FAILURE);
	scheduleReconnect();
}

void SocketTCP::scheduleReconnect()
{
	if(!isRetryConnect)
		return;
	ccinfo("%s._reconnect", name);
	reconnecting = the<Timers>().every(the<Settings>().reconnectDelay, [this](double) { connect(); });
}

void SocketTCP::send(std::string_view bytes)
{
	if(!isConnected)
		throw std::runtime_error(name + " is not connected.");
	unsent += bytes;
	flush();
}

void SocketTCP::flush()
{
	if(!unsent.empty())
		unsent.erase(0, tcp->write(unsent));
}

void SocketTCP::close()
{
	if(tcp)
		tcp->shutDown();
	connecting.stop();
	receiving.stop();
	raiseEvent(EVENT_CLOSE);
}

// The receive timer runs on until it finds the socket closed. An unfinished connection attempt is cancelled.
void SocketTCP::disconnect()
{
	isConnected = false;
	connecting.stop();
	if(tcp) // null if connect() threw because the host was missing
		tcp->shutDown();
	raiseEvent(EVENT_CLOSED);
	isRetryConnect = false;
	reconnecting.stop();
}
