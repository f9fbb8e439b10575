#pragma once
#include "features/skill/TalentController.h"
#include "ui/Screen.h"

class Panel;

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
	struct Line {
		Node *from, *to;
		Panel *panel;
	};
	struct Page {
		std::shared_ptr<Node> root;
		std::map<int, Node *> nodes; // by point id
		std::map<int, Vec2> unfoldedPositions; // of branches by point id, relative to their trunk point
		std::vector<Line> lines;
	};

	void addTrunkPoint(Page &page, const Layout &layout, int pointId, Node *previous);
	void addBranchPoint(Page &page, const Layout &layout, int pointId);
	void addPointNode(Page &page, Node &touchArea, int pointId);
	void addLine(Page &page, Node &from, Node &to, const char *picture);
	void drawPoint(Node &node, int pointId);
	void rememberIfActivatable(int pointId);
	void updateLines();

	void selectPoint(int pointId);
	void selectTrunkPoint(int pointId, bool withSound);
	void showPointDetails(const TalentPoint &point);
	void showCost(const char *labelName, int amount, int available);
	void foldBranches();
	void hideBranches();
	void unfoldBranches(int trunkNumber);
	Node *findPointNode(int pointId) const;
	int findPointToSelect() const;

	const DialogUI &screen;
	std::map<int, Page> pages;
	std::vector<int> unfoldedBranches;
	int currentPage = 0;
	int selectedPoint = 0; // id; 0 for none
	int lastActivatable = 0; // id of the point that was last found to be activatable; 0 for none
};
