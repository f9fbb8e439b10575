#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A TCP connection. No call blocks, so the owner has to poll.
class TcpStream {
public:
	enum class Connect { made, underWay, failed };

	virtual ~TcpStream() = default;
	virtual Connect connect() = 0; // starts or continues to connect; starts again after a failure
	virtual std::string error() const = 0; // why connecting failed
	// Replaces `bytes` with the data received since the last call, which may be none. Returns false if the connection
	// is closed.
	virtual bool read(std::string &bytes) = 0;
	virtual size_t write(std::string_view bytes) = 0; // returns how many bytes were accepted
	virtual void shutDown() = 0; // in both directions
};

class TcpListener {
public:
	virtual ~TcpListener() = default;
	virtual int port() const = 0;
	virtual std::unique_ptr<TcpStream> accept() = 0; // null if no client is waiting
};

// Access to the network. Tests replace it with a network in memory.
class Tcp {
public:
	virtual ~Tcp() = default;
	virtual std::unique_ptr<TcpStream> open(const std::string &host, int port);
	// Accepts only connections from this machine. Port 0 chooses any free port. Throws if the port is in use.
	virtual std::unique_ptr<TcpListener> listen(int port);
};
