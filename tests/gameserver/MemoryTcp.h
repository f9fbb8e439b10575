#pragma once
#include "engine/Tcp.h"
#include <cmath>
#include <map>

// A network in memory. Where nobody listens, no answer ever comes.
class MemoryTcp : public Tcp {
public:
	~MemoryTcp() override { clock->time = INFINITY; } // a server's lines outlive a client's network
	std::unique_ptr<TcpStream> open(const std::string &host, int port) override;
	std::unique_ptr<TcpListener> listen(int port) override;

	struct Clock {
		double delay = 0; // seconds that bytes are on their way
		double time = 0; // which whoever wants that lets pass
		double quiet = 0; // by when all have arrived
	};
	const std::shared_ptr<Clock> clock = std::make_shared<Clock>();

private:
	struct Pipe;
	struct Port;
	class Stream;
	class Listener;
	std::map<int, std::weak_ptr<Port>> ports;
};
