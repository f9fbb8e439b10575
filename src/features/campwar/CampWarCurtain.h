#pragma once
#include <functional>
#include <memory>

class Node;

// The curtain in front of the camp war's pages. The pages are hidden until it is open.
class CampWarCurtain {
public:
	enum class Painting { day, night };

	// `place` is the middle of the screen.
	CampWarCurtain(Node &place, Node &pages) : place(place), pages(pages) {}

	// Each movement replaces the previous one, whose callback isn't called any more.
	void open(Painting painting, std::function<void()> onOpened = {});
	void close(Painting painting, std::function<void()> onClosed);

	void addInFront(const std::shared_ptr<Node> &picture); // the next movement removes the picture

private:
	void play(const char *movement, std::function<void()> onEnded);
	void showPages();

	Node &place;
	Node &pages;
};
