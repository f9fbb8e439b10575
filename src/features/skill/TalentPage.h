#pragma once
#include "engine/Node.h"
#include <deque>
#include <optional>

class Layout;
class MenuItem;
class Panel;
struct TalentRow;

// The points of a page form a trunk, one after the other. Some of them have branches, which are points as well.
bool isInTrunk(const TalentRow &row);
int getTaughtSkill(const TalentRow &row); // the skill that the point teaches the hero's career; 0 for none

// One page of the talent tree: its points, and the lines between them. Branches are hidden behind their trunk point
// until they are unfolded.
class TalentPage : public Node {
public:
	using PointHandler = std::function<void(const TalentRow &row)>;

	// TalentController must already have these points.
	TalentPage(int pageNumber, const std::vector<int> &pointIds, PointHandler onPointTapped);

	std::vector<int> getPointIds() const; // first the trunk, then the branches
	bool hasPoint(int pointId) const { return findPoint(pointId); }
	void drawPoint(int pointId); // shows the point's current state
	void markPoint(int pointId); // removes the mark from the previous point; 0 marks none

	void unfoldBranches(int trunkNumber);
	void foldBranches();
	void hideBranches(); // the same without an animation, which would stop if the page is removed

private:
	struct Point {
		const TalentRow *row;
		MenuItem *button;
		Node *center; // the middle of the button; it holds the picture, the mark and the branches
		Node *picture;
		std::optional<Vec2> unfoldedPosition = {}; // of a branch, relative to its trunk point; empty if there is none
	};
	struct Line {
		const Point *from, *to;
		Panel *panel;
	};

	void addTrunkPoint(const TalentRow &row, const Layout &layout);
	void addBranch(const TalentRow &row, const Layout &layout);
	Point &addPoint(std::deque<Point> &points, const TalentRow &row, Node &parent);
	void addLine(const Point &from, const Point &to, const char *picture);
	void update(double dt) override; // moves the lines together with the branches
	const Point *findPoint(int pointId) const;
	const Point *findTrunkPoint(int trunkNumber) const;

	const int layoutNumber; // 1 or 2, in turns
	const PointHandler onPointTapped;
	std::deque<Point> trunk, branches; // The points never move in memory, since lines refer to them.
	std::vector<Line> lines;
	std::shared_ptr<Node> mark; // on the selected point; null if it is on another page
};
