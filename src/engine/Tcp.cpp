#include "engine/Tcp.h"
#include "engine/Runtime.h"
#include <atomic>
#include <chrono>
#include <cstring>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <utility>

namespace {
class Descriptor {
public:
	Descriptor() = default;
	explicit Descriptor(int number) : number(number) {}
	Descriptor(Descriptor &&other) : number(std::exchange(other.number, -1)) {}
	Descriptor &operator=(Descriptor &&other)
	{
		std::swap(number, other.number);
		return *this;
	}

	~Descriptor()
	{
		if(number >= 0)
			::close(number);
	}

	operator int() const { return number; }

private:
	int number = -1;
};

// The addresses of a host. Resolving a name may take seconds, so a separate thread does it and the main loop only asks
// whether it is done. If the result is too late for one attempt to connect, the next attempt uses it.
class Addresses {
public:
	Addresses(const std::string &host, int port)
	{
		auto &latestLookup = the<LatestLookup>().lookup;
		const bool canUseLatest =
			latestLookup && !latestLookup->used && latestLookup->host == host && latestLookup->port == port;
		if(!canUseLatest) {
			latestLookup = std::make_shared<Lookup>(host, port);
			const bool isName = latestLookup->resolve(AI_NUMERICHOST) == EAI_NONAME;
			if(isName)
				std::thread([lookup = latestLookup] { lookup->resolve(0); }).detach();
		}
		lookup = latestLookup;
	}

	bool ready() const { return lookup->ready; }
	std::string error() const { return lookup->error ? gai_strerror(lookup->error) : ""; }
	bool hasMore() const { return current && current->ai_next; } // whether there are addresses after the current one
	// Returns the next address, and after the last one the first again. Null if there is none.
	const addrinfo *next()
	{
		lookup->used = true;
		current = hasMore() ? current->ai_next : lookup->first;
		return current;
	}

private:
	struct Lookup {
		Lookup(std::string host, int port) : host(std::move(host)), port(port) {}
		~Lookup()
		{
			if(first)
				freeaddrinfo(first);
		}
		// Returns EAI_NONAME if the flags only allow numeric addresses, but the host has a name.
		int resolve(int flags)
		{
			const addrinfo hints{
				.ai_flags = flags | AI_NUMERICSERV, .ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
			const int code = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &first);
			if(code == EAI_NONAME && flags)
				return code;
			error = code;
			ready = true;
			return code;
		}

		const std::string host;
		const int port;
		std::atomic<bool> ready = false;
		bool used = false;
		addrinfo *first = nullptr;
		int error = 0;
	};
	struct LatestLookup {
		std::shared_ptr<Lookup> lookup;
	};

	std::shared_ptr<Lookup> lookup;
	const addrinfo *current = nullptr;
};

class Socket : public TcpStream {
public:
	Socket(std::string host, int port) : host(std::move(host)), port(port) {}
	explicit Socket(Descriptor accepted) : file(std::move(accepted)) { sendWithoutDelay(); }

	Connect connect() override
	{
		if(file < 0) {
			reason.clear();
			if(!addresses)
				addresses.emplace(host, port);
			if(!addresses->ready())
				return Connect::underWay;
			if(!beginConnecting())
				return Connect::failed;
		}

		pollfd pollRequest{file, POLLOUT, 0};
		const bool hasResult = poll(&pollRequest, 1, 0) > 0;
		if(!hasResult) {
			const bool isLate = Clock::now() - startTime > MAX_WAIT;
			if(isLate && addresses->hasMore())
				file = {}; // the next call tries the next address
			return Connect::underWay;
		}

		int errorCode = 0;
		socklen_t size = sizeof errorCode;
		getsockopt(file, SOL_SOCKET, SO_ERROR, &errorCode, &size);
		return errorCode ? fail(std::strerror(errorCode)) : Connect::made;
	}

	std::string error() const override { return reason; }

	bool read(std::string &bytes) override
	{
		constexpr size_t MAX_BYTES = 0x10000;
		bytes.resize(MAX_BYTES);
		const ssize_t size = recv(file, bytes.data(), bytes.size(), 0);
		const bool isEmpty = size < 0 && (errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR);
		bytes.resize(std::max<ssize_t>(size, 0));
		return size > 0 || isEmpty;
	}

	size_t write(std::string_view bytes) override
	{
		return std::max<ssize_t>(::send(file, bytes.data(), bytes.size(), MSG_NOSIGNAL), 0);
	}

	void shutDown() override { ::shutdown(file, SHUT_RDWR); }

private:
	using Clock = std::chrono::steady_clock;
	// After this time without a connection, the next address is tried. An address may fail without any error, for
	// example if IPv6 doesn't work.
	static constexpr std::chrono::seconds MAX_WAIT{1};

	// Begins to connect to the next address. Returns false if this fails at once.
	bool beginConnecting()
	{
		const addrinfo *address = addresses->next();
		if(!address) {
			fail(addresses->error());
			addresses.reset(); // the next attempt resolves the name again
			return false;
		}

		file = Descriptor(::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
		if(file < 0 || (::connect(file, address->ai_addr, address->ai_addrlen) < 0 && errno != EINPROGRESS)) {
			fail(std::strerror(errno));
			return false;
		}
		sendWithoutDelay();
		startTime = Clock::now();
		return true;
	}

	void sendWithoutDelay()
	{
		const int on = 1;
		setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
	}

	Connect fail(std::string newReason)
	{
		reason = std::move(newReason);
		file = {};
		return Connect::failed;
	}

	std::string host;
	int port = 0;
	std::string reason; // of the latest failure
	std::optional<Addresses> addresses;
	Descriptor file;
	Clock::time_point startTime; // of the attempt with the current address
};

class Listener : public TcpListener {
public:
	explicit Listener(int port) : file(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
	{
		constexpr int MAX_WAITING = 64; // connections that weren't accepted yet
		const int on = 1;
		setsockopt(file, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
		sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
		address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
		if(::bind(file, reinterpret_cast<sockaddr *>(&address), sizeof address) || ::listen(file, MAX_WAITING))
			throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
	}

	int port() const override
	{
		sockaddr_in address{};
		socklen_t size = sizeof address;
		getsockname(file, reinterpret_cast<sockaddr *>(&address), &size);
		return ntohs(address.sin_port);
	}

	std::unique_ptr<TcpStream> accept() override
	{
		Descriptor accepted(::accept4(file, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
		return accepted < 0 ? nullptr : std::make_unique<Socket>(std::move(accepted));
	}

private:
	Descriptor file;
};
}

std::unique_ptr<TcpStream> Tcp::open(const std::string &host, int port)
{
	return std::make_unique<Socket>(host, port);
}

std::unique_ptr<TcpListener> Tcp::listen(int port)
{
	return std::make_unique<Listener>(port);
}
