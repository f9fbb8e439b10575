#pragma once
#include <deque>
#include <memory>
#include <string>

class Node;

// A strip at the top of the screen through which notices of the server scroll, one after the other.
class Marquee {
public:
	void addNotice(std::string notice) { waiting.push_back(std::move(notice)); }
	void showNextNotice(); // does nothing while a notice is visible
	void removeWaitingNotices() { waiting.clear(); }

private:
	std::deque<std::string> waiting;
	std::weak_ptr<Node> shown; // removed together with its scene
};
