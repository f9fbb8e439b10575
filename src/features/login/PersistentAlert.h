#pragma once
#include "engine/Timers.h"
#include "ui/AlertManager.h"

// An alert that the player has to answer, for example about a lost connection. If another alert replaces it, it opens
// again after that one. There is only one persistent alert: a new one replaces the old one.
class PersistentAlert {
public:
	// If the player closes the alert without an answer, `onClosed` is called. Without `onClosed`, closing counts as the
	// answer.
	void show(const std::string &title, const std::string &content, std::function<void()> onAnswered,
			  std::function<void()> onClosed = {});
	void close(); // does nothing if the alert has been answered

private:
	void open();

	AlertOK options;
	Timer reopenTimer; // runs until the alert is answered
};
