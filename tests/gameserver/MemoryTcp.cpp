/*
 * Simulates TCP connections inside one process, with a latency that tests can set. A connection
 * consists of two pipes which its two streams hold crosswise: what one end writes, the other
 * reads. Connecting to an open port creates both ends and queues the server's end until the
 * listener accepts it. The pipes share the network's clock, and bytes become readable when it
 * reaches their time of arrival.
 */
#include "gameserver/MemoryTcp.h"
#include <deque>

// One direction of a stream.
struct MemoryTcp::Pipe {
	std::shared_ptr<Clock> clock;
	std::deque<std::pair<double, std::string>> inTransit = {}; // time of arrival and bytes
	bool isClosed = false;

	void put(std::string_view bytes)
	{
		clock->lastArrival = clock->time + clock->delay;
		inTransit.emplace_back(clock->lastArrival, bytes);
	}
	void take(std::string &bytes)
	{
		// Stops at the first chunk that is still under way, so bytes keep their order even if a
		// test lowers the delay in between.
		while(!inTransit.empty() && inTransit.front().first <= clock->time) {
			bytes += inTransit.front().second;
			inTransit.pop_front();
		}
	}
};

struct MemoryTcp::Port {
	int number;
	std::shared_ptr<Clock> clock;
	std::deque<std::unique_ptr<TcpStream>> pendingStreams;
};

class MemoryTcp::Stream : public TcpStream {
public:
	Stream(std::shared_ptr<Pipe> in, std::shared_ptr<Pipe> out) : in(std::move(in)), out(std::move(out)) {}
	explicit Stream(std::weak_ptr<Port> port) : port(std::move(port)) {}
	~Stream() override { shutDown(); }

	Connect connect() override
	{
		// The server's end is created with its pipes and so counts as connected from the start.
		const bool isConnected = in != nullptr;
		if(isConnected)
			return Connect::made;
		const auto openPort = port.lock();
		if(!openPort)
			return Connect::underWay;

		in = std::make_shared<Pipe>(openPort->clock);
		out = std::make_shared<Pipe>(openPort->clock);
		openPort->pendingStreams.push_back(std::make_unique<Stream>(out, in)); // the server's end
		return Connect::made;
	}
	std::string error() const override { return {}; }

	bool read(std::string &bytes) override
	{
		bytes.clear();
		if(!in)
			return false;
		in->take(bytes);
		const bool hasEnded = in->isClosed && in->inTransit.empty(); // only after all bytes were read
		return !bytes.empty() || !hasEnded;
	}
	size_t write(std::string_view bytes) override
	{
		if(!out || out->isClosed)
			return 0;
		out->put(bytes);
		return bytes.size();
	}
	void shutDown() override
	{
		// Both pipes are always set together, so one check is enough. Bytes already in transit can
		// still be read by the other end.
		if(!in)
			return;
		in->isClosed = true;
		out->isClosed = true;
	}

private:
	std::weak_ptr<Port> port;
	std::shared_ptr<Pipe> in, out;
};

class MemoryTcp::Listener : public TcpListener {
public:
	explicit Listener(std::shared_ptr<Port> openPort) : openPort(std::move(openPort)) {}
	int port() const override { return openPort->number; }
	std::unique_ptr<TcpStream> accept() override
	{
		if(openPort->pendingStreams.empty())
			return nullptr;
		auto stream = std::move(openPort->pendingStreams.front());
		openPort->pendingStreams.pop_front();
		return stream;
	}

private:
	std::shared_ptr<Port> openPort; // the port closes with this object
};

std::unique_ptr<TcpStream> MemoryTcp::open(const std::string &, int port)
{
	// The stream copies the weak pointer as it is now. A listener that opens later doesn't
	// complete this attempt.
	return std::make_unique<Stream>(ports[port]);
}

std::unique_ptr<TcpListener> MemoryTcp::listen(int port)
{
	const auto openPort = std::make_shared<Port>(Port{port, clock, {}});
	ports[port] = openPort;
	return std::make_unique<Listener>(openPort);
}
