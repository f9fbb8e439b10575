#pragma once
#include "features/skill/TalentController.h"
#include "ui/Screen.h"

class Panel;

// The talent tree in the skill screen, one page at a time. Selecting a trunk point that is active unfolds its branches.
class TalentPages {
public:
	static constexpr int PAGES = 25;
	explicit TalentPages(const DialogUI &screen);

	void createTalentPointContent(int page, const std::vector<int> &ids);
	void setPage(int page) { current = page; }
	void preloadContent(); // requests the current page and its neighbours from the server

	void show(); // shows the current page and selects the next point to activate
	void changed(int id, int state);
	void turn(int by);
	void activate();

private:
	struct Line {
		Node *from, *to;
		Panel *panel;
	};
	struct Page {
		std::shared_ptr<Node> root;
		std::map<int, Node *> nodes; // by point id
		std::map<int, Vec2> places; // positions of unfolded branches, relative to their trunk point
		std::vector<Line> lines;
	};

	void addTrunk(Page &page, const Layout &form, int id, Node *before);
	void addBranch(Page &page, const Layout &form, int id);
	void draw(Node &node, int id);
	void layLines();

	void select(int id);
	void selectTrunk(int id, bool sounds);
	void showDetails(const TalentPoint &point);
	void cost(const char *label, int amount, int there);
	void fold();
	void spread(int trunk);
	Node *nodeOf(int id) const;
	int defaultPoint() const;

	const DialogUI &screen;
	std::map<int, Page> pages;
	std::vector<int> open; // unfolded branches
	int current = 0, selected = 0, lastActivatable = 0;
};
