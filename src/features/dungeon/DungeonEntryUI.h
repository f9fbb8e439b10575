#pragma once
#include "features/dungeon/SerieEntry.h"
#include "ui/Screen.h"
#include <map>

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
	void turnPagesBySwipes();
	void buildPages();
	void addSeries(Page &page, const ChapterRow &chapter);
	void chooseCurrentSerie();
	void choosePage();
	void openSerie(int serie);
	void turnToPage(int page);
	void showPage(int number);
	void showBackground(int page);
	void showStarBoxes();
	bool isCurrentSerieNew() const; // true if no barrier of the current series has been passed
	void revealEntry(SerieEntry &entry);

	const int targetBarrier; // the barrier that the player is looking for; 0 for none
	int currentSerie = 0; // the series with the arrow: that of the target, or the first unfinished one; 0 for none
	int curPage = 1, lastReachablePage = 1; // a page has the number of its chapter
	std::map<int, Page> pages; // by number
	std::map<int, SerieEntry> entries; // by series; closed ones have none
};
