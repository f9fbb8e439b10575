#pragma once
#include <cstdint>
#include <memory>

class Node;

// Counts the traffic with the game server. If the server allows it, the player gets a button for SystemUI.
class SystemController {
public:
	struct Statistic {
		uint64_t cur_send, cur_receive; // since the last reset
		uint64_t total_send, total_receive;
	};

	void start();
	void reset_triffic_statistic();
	Statistic get_network_statistic() const;

	void show_entry();
	void hide_entry();

private:
	uint64_t sentBefore = 0, receivedBefore = 0; // totals at the last reset
	std::shared_ptr<Node> entryButton;
};
