#include "gameserver/MemoryTcp.h"
#include <deque>

// One direction of a stream.
struct MemoryTcp::Pipe {
	std::shared_ptr<Clock> clock;
	std::deque<std::pair<double, std::string>> inTransit = {}; // time of arrival and bytes
	bool closed = false;

	void put(std::string_view bytes)
	{
		clock->lastArrival = clock->time + clock->delay;
		inTransit.emplace_back(clock->lastArrival, bytes);
	}
	void take(std::string &bytes)
	{
		for(; !inTransit.empty() && inTransit[0].first <= clock->time; inTransit.pop_front())
			bytes += inTransit[0].second;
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
		const auto listening = port.lock();
		if(in || !listening)
			return in ? Connect::made : Connect::underWay;
		in = std::make_shared<Pipe>(listening->clock);
		out = std::make_shared<Pipe>(listening->clock);
		listening->pendingStreams.push_back(std::make_unique<Stream>(out, in));
		return Connect::made;
	}
	std::string error() const override { return {}; }

	bool read(std::string &bytes) override
	{
		bytes.clear();
		if(in)
			in->take(bytes);
		// The stream ends only after all bytes were read.
		return !bytes.empty() || (in && (!in->closed || !in->inTransit.empty()));
	}
	size_t write(std::string_view bytes) override
	{
		if(!out || out->closed)
			return 0;
		out->put(bytes);
		return bytes.size();
	}
	void shutDown() override
	{
		if(in)
			in->closed = out->closed = true;
	}

private:
	std::weak_ptr<Port> port;
	std::shared_ptr<Pipe> in, out;
};

class MemoryTcp::Listener : public TcpListener {
public:
	explicit Listener(std::shared_ptr<Port> held) : held(std::move(held)) {}
	int port() const override { return held->number; }
	std::unique_ptr<TcpStream> accept() override
	{
		if(held->pendingStreams.empty())
			return nullptr;
		auto first = std::move(held->pendingStreams.front());
		held->pendingStreams.pop_front();
		return first;
	}

private:
	std::shared_ptr<Port> held;
};

std::unique_ptr<TcpStream> MemoryTcp::open(const std::string &, int port)
{
	return std::make_unique<Stream>(ports[port]);
}

std::unique_ptr<TcpListener> MemoryTcp::listen(int port)
{
	const auto made = std::make_shared<Port>(Port{port, clock, {}});
	ports[port] = made;
	return std::make_unique<Listener>(made);
}
