#pragma once
#include <vector>

// The player's mounts. He has none yet.
class MountController {
public:
	void query_info() {}									 // answered by 16000
	std::vector<int> unlocked_mounts() const { return {}; } // in the server's order
};
