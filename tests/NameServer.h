#pragma once
#include <atomic>

// A fake DNS server that resolves far.example to this machine.
struct NameServer {
	std::atomic<bool> isSilent = false; // lookups block while this is set, for at most 10 s
	std::atomic<int> wrongPort = 0; // if set, the lookup first returns an address with this port, then the right one
};
inline NameServer nameServer;
