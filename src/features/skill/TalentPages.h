#pragma once
#include "features/skill/TalentController.h"
#include "ui/Screen.h"

class TalentPage;

// The talent tree in the skill screen, one page at a time. Selecting a trunk point that is active unfolds its branches.
class TalentPages {
public:
	static constexpr int PAGES = 25;
	explicit TalentPages(const DialogUI &screen);

	// Creates a page with these points, which TalentController must already have.
	void createTalentPointContent(int pageNumber, const std::vector<int> &pointIds);
	void setPage(int page) { currentPage = page; }
	void preloadContent(); // requests the current page and its neighbours from the server

	void showCurrentPage(); // shows the current page and selects the next point to activate
	void onPointChanged(int pointId, int state);
	void turnPage(int step);
	void activateSelectedPoint();

private:
	void onPointTapped(const TalentRow &row);
	void selectPoint(int pointId);
	void selectTrunkPoint(const TalentRow &row);
	void selectNextPoint();
	int findPointToSelect() const;
	TalentPage *findCurrentOrNextPage(int number) const; // null if the server hasn't sent it, and for other pages
	void rememberIfActivatable(int pointId);

	void showPointDetails(const TalentPoint &point);
	void showCost(const char *labelName, int amount, int available);

	const DialogUI &screen;
	std::map<int, std::shared_ptr<TalentPage>> pages; // those that the server has sent
	int currentPage = 0;
	int selectedPoint = 0; // id; 0 for none
	int lastActivatable = 0; // id of the point that was last found to be activatable; 0 for none
};
