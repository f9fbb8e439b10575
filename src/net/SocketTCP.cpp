#include "net/SocketTCP.h"
#include "core/Log.h"
#include <utility>

const char *SocketTCP::nameOf(Event event)
{
	constexpr const char *names[] = {"SOCKET_TCP_CONNECTED", "SOCKET_TCP_DATA", "SOCKET_TCP_CLOSE", "SOCKET_TCP_CLOSED",
									 "SOCKET_TCP_CONNECT_FAILURE"};
	return names[event];
}

SocketTCP::SocketTCP(std::string host, int port, Listener listener, bool isRetryConnect)
	: host(std::move(host)), port(port), listener(std::move(listener)), isRetryConnect(isRetryConnect)
{
}

void SocketTCP::raise(Event event)
{
	std::string nothing;
	listener(event, nothing);
}

void SocketTCP::connect(const std::string &toHost, int toPort, std::optional<bool> retry)
{
	if(!toHost.empty())
		host = toHost;
	if(toPort)
		port = toPort;
	isRetryConnect = retry.value_or(isRetryConnect);
	if(host.empty() || !port)
		throw std::invalid_argument("Host and port are necessary!");
	connecting.stop();
	receiving.stop();
	reconnecting.stop();
	isConnected = false;
	tcp = the<Tcp>().open(host, port);
	unsent.clear();
	waitConnect = 0;
	if(check())
		return onConnected();
	connecting = the<Timers>().every(the<Settings>().tickTime, [this](double) { connectTick(); });
}

// The timeout counts ticks instead of time, so that a slow frame doesn't shorten it. A refused connection is tried
// again until the timeout.
void SocketTCP::connectTick()
{
	const auto &settings = the<Settings>();
	waitConnect += settings.tickTime;
	if(waitConnect >= settings.connectTimeout) {
		close();
		raise(EVENT_CONNECT_FAILURE);
		reconnect();
	} else if(check())
		onConnected();
}

bool SocketTCP::check()
{
	const auto result = tcp->connect();
	if(result == TcpStream::Connect::failed && the<Settings>().reportDiagnostic)
		the<Settings>().reportDiagnostic("SocketTCP_Connect_error",
										 "host=" + host + ",port=" + std::to_string(port) + "," + tcp->error());
	return result == TcpStream::Connect::made;
}

void SocketTCP::onConnected()
{
	isConnected = true;
	connecting.stop();
	receiving = the<Timers>().every(the<Settings>().tickTime, [this](double) { receiveTick(); });
	raise(EVENT_CONNECTED);
}

void SocketTCP::receiveTick()
{
	constexpr int MOST_READS = 64; // per tick; a server that never stops sending must not block the game
	flush();
	std::string data;
	for(int reads = 0; reads < MOST_READS; reads++) {
		if(!tcp->read(data))
			return lost();
		if(data.empty())
			return;
		listener(EVENT_DATA, data);
		if(!isConnected || !receiving.isRunning())
			return;
	}
}

void SocketTCP::lost()
{
	close();
	const bool was = std::exchange(isConnected, false);
	raise(was ? EVENT_CLOSED : EVENT_CONNECT_FAILURE);
	reconnect();
}

void SocketTCP::reconnect()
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
	raise(EVENT_CLOSE);
}

// The receive timer runs on until it finds the socket closed. An unfinished connection attempt is cancelled.
void SocketTCP::disconnect()
{
	isConnected = false;
	connecting.stop();
	if(tcp) // null if connect() threw because the host was missing
		tcp->shutDown();
	raise(EVENT_CLOSED);
	isRetryConnect = false;
	reconnecting.stop();
}
