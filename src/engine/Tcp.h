#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A stream of bytes to a peer. Nothing here waits: its owner asks again and again.
class TcpStream {
public:
	enum class Connect { made, underWay, failed };

	virtual ~TcpStream() = default;
	virtual Connect connect() = 0; // begins or goes on; after a failure it begins anew
	virtual std::string error() const = 0; // why connecting failed
	// Replaces the text by what has come, empty when nothing has. False: the peer is gone and nothing will come any
	// more.
	virtual bool read(std::string &bytes) = 0;
	virtual size_t write(std::string_view bytes) = 0; // how many it took
	virtual void shutDown() = 0; // in both directions
};

class TcpListener {
public:
	virtual ~TcpListener() = default;
	virtual int port() const = 0;
	virtual std::unique_ptr<TcpStream> accept() = 0; // null: nobody waits
};

// The network. A network in memory can take its place.
class Tcp {
public:
	virtual ~Tcp() = default;
	virtual std::unique_ptr<TcpStream> open(const std::string &host, int port);
	// For callers on this machine. 0: any free port; throws when the port is taken.
	virtual std::unique_ptr<TcpListener> listen(int port);
};
