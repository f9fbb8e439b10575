#pragma once
#include <atomic>

// Knows the name far.example, which is this machine.
struct NameServer {
	std::atomic<bool> silent = false; // whoever asks waits, for 10 s at most
};
inline NameServer nameServer;
