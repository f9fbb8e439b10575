#pragma once
#include "ui/Screen.h"
#include <map>

class MenuItem;
struct BarrierSeriesRow;
struct ChapterRow;

// The map of the campaign, one page per chapter. Each series of barriers has an entry on it.
class DungeonEntryUI : public Screen<DungeonEntryUI> {
public:
	static constexpr const char *NAME = "DungeonEntryUI";

	explicit DungeonEntryUI(const ScreenArg &arg = {}); // arg.number: the barrier that the player is looking for
	static void setTargetBarrier(int barrier); // the barrier to show when the map opens next time
	static void preload_bg(); // loads the background in advance, so that the map never opens without it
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
		Node *labels = nullptr; // name and stars
		std::vector<Node *> path; // the dots that lead to the entry, followed by the entry's button
		int chapter = 0;
	};
	void turnPagesBySwipes();
	void buildPages();
	void chooseCurrentSerieAndPage();
	void showBackground(int page);
	void buildEntry(Page &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *previous, int number);
	Node &addEntryLabels(Page &page, const BarrierSeriesRow &serie);
	void openSerie(int serie);
	void showPage(int page);
	void turnToPage(int page);
	void showStarBoxes();
	void markCurrentSerie();
	bool isCurrentSerieNew() const; // true if no barrier of the current series has been passed
	void hideEntry(Entry &entry);
	void revealEntry(Entry &entry);
	void addArrowAboveEntry(const Entry &entry);

	int targetBarrier = 0; // the barrier that the player is looking for; 0 for none
	int currentSerie = 0; // the series with the arrow: that of the target, or the first unfinished one; 0 for none
	int curPage = 1, lastReachablePage = 1; // a page has the number of its chapter
	std::map<int, Page> pages; // by number
	std::map<int, Entry> entries; // by series
	std::map<int, Node *> glows; // stars that glow because a reward can be claimed, by series
	std::shared_ptr<Node> touchBlocker; // blocks touches while a new path appears
	Vec2 touchBegan;
};

// The positions of the dots between two places on the map. Every second path bends to the other side.
std::vector<Vec2> getPathDots(Vec2 from, Vec2 to, int pathNumber);
