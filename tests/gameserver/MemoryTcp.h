#pragma once
#include "engine/Tcp.h"
#include <cmath>
#include <map>

// A network in memory. An attempt to connect to a port without a listener stays pending.
class MemoryTcp : public Tcp {
public:
	// The server's connections outlive this network, but nobody advances its clock any more. The infinite time makes
	// them deliver everything at once.
	~MemoryTcp() override { clock->time = INFINITY; }
	std::unique_ptr<TcpStream> open(const std::string &host, int port) override;
	std::unique_ptr<TcpListener> listen(int port) override;

	struct Clock {
		double delay = 0; // latency in seconds
		double time = 0; // the current time, advanced by tests
		double lastArrival = 0; // arrival time of the latest bytes that were sent
	};
	const std::shared_ptr<Clock> clock = std::make_shared<Clock>();

private:
	struct Pipe;
	struct Port;
	class Stream;
	class Listener;
	std::map<int, std::weak_ptr<Port>> ports;
};
