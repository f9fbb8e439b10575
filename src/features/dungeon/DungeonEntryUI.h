#pragma once
#include "ui/Screen.h"
#include <map>

class MenuItem;
struct BarrierSeriesRow;
struct ChapterRow;

// The map of the story's chapters, a page each, with the places where a series of barriers is entered.
class DungeonEntryUI : public Screen<DungeonEntryUI> {
public:
	static constexpr const char *NAME = "DungeonEntryUI";

	explicit DungeonEntryUI(const ScreenArg &arg = {}); // its number: the barrier that the player looks for
	static void setTargetBarrier(int barrier); // for the next time that it opens
	static void preload_bg(); // its paper, so that the map doesn't open without it
	static void clear_preload_bg();

	void initUI() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;

private:
	struct Page {
		std::shared_ptr<Node> node;
		int gainStars = 0, totalStars = 0;
	};
	struct Entry {
		MenuItem *button = nullptr;
		Node *signs = nullptr; // its name and stars
		std::vector<Node *> path; // the dots that lead there, then the place itself
		int chapter = 0;
	};
	void buildPages();
	void layPaper(int page);
	void buildEntry(Page &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *before, int place);
	Node &labelEntry(Page &page, const BarrierSeriesRow &serie);
	void openSerie(int serie);
	void showPage(int page);
	void turnTo(int page);
	void showBoxes();
	void markCurrent();
	bool isCurrentNew() const; // nothing there has been passed yet
	void hide(Entry &entry);
	void reveal(Entry &entry);
	void placeMarker(const Entry &entry);

	int target = 0, current = 0; // a barrier; a series
	int curPage = 1, lastReachable = 1;
	std::map<int, Page> pages; // by chapter
	std::map<int, Entry> entries; // by series
	std::map<int, Node *> glows; // there is a reward to fetch
	std::shared_ptr<Node> veil; // takes the touches while a way shows
	Vec2 touchBegan;
};

// Where the dots lie between two places of a map; every second way bends to the other side.
std::vector<Vec2> pathDots(Vec2 from, Vec2 to, int place);
