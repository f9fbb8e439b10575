#pragma once
#include <deque>
#include <memory>
#include <string>

class Node;

// The strip at the top of the screen on which notices of the server pass by, one after the other.
class Marquee {
public:
	void add(std::string notice) { waiting.push_back(std::move(notice)); }
	void showNext(); // unless one is already being shown
	void clear() { waiting.clear(); }

private:
	std::deque<std::string> waiting;
	std::weak_ptr<Node> shown; // removed together with its scene
};
