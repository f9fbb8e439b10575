#pragma once
#include <deque>
#include <memory>
#include <string>

class Node;

// A strip at the top of the screen through which notices of the server scroll, one after the other.
class Marquee {
public:
	void addNotice(std::string notice) { waitingNotices.push_back(std::move(notice)); }
	void showNextNotice(); // does nothing while a notice is visible
	void removeWaitingNotices() { waitingNotices.clear(); }

private:
	std::deque<std::string> waitingNotices;
	std::weak_ptr<Node> visibleStrip; // removed together with its scene
};
