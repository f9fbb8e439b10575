#pragma once
#include <atomic>

// Knows the name far.example, which is this machine.
struct NameServer {
	std::atomic<bool> silent = false; // whoever asks waits, for 10 s at most
	std::atomic<int> portBefore = 0; // of another address, which it names first
};
inline NameServer nameServer;
