/*
 * Builds the buttons and lines of one talent page and animates its branches. The constructor sorts
 * the points into trunk and branches, places the trunk first, and hangs each branch in the node
 * tree below its trunk point, so folding a branch means moving it to (0, 0). States are read from
 * TalentController whenever a point is drawn, so drawPoint has to be called again after a change.
 * Lines get their place in update(), which derives it from the two points they join.
 */
#include "features/skill/TalentPage.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/TalentCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "features/role/RoleController.h"
#include "features/skill/TalentController.h"
#include "ui/FloatingMsg.h"
#include "ui/Portraits.h"

namespace {
constexpr Size BUTTON_SIZE{72, 72};
constexpr double FOLD_SECONDS = 0.2;
constexpr int BEHIND = -1, BRANCH_DEPTH = 1, MARK_DEPTH = 2;

// The layout has a node for the position of each trunk point. Its children are the positions of the branches.
const Node *findTrunkPosition(const Layout &layout, int trunkNumber)
{
	// The node for trunk point 3 has the tag 10003.
	constexpr int FIRST_TAG = 10000;
	return layout.root()->findChild(FIRST_TAG + trunkNumber);
}

std::shared_ptr<Node> createLight(int effect)
{
	return SceneEffect::create(effect, {.removes = false});
}

// Adds nothing and returns false if the id is 0 or has no icon, so that drawPoint can choose
// another picture.
bool addSkillIcon(Node &node, int id)
{
	const auto icon = id ? getSkillIcon(id) : nullptr;
	if(!icon)
		return false;
	icon->setScale(0.8f);
	node.add(icon);

	const SkillRow *row = the<SkillCfg>().get(id);
	auto &name = node.addNew<Label>(row ? row->name : "", 20);
	name.setAnchor({0.5f, 0.5f});
	name.setColor({250, 200, 10});
	name.setPosition(0, -46);
	return true;
}
}

bool isInTrunk(const TalentRow &row)
{
	return row.branch_value == 0 && row.sub_branch_value == 0;
}

int getTaughtSkill(const TalentRow &row)
{
	// The career is the index, so career 2 gives carrer_2_skill. Index 0 is a filler, and a career
	// outside 1 to 3 gives 0.
	const int skills[] = {0, row.carrer_1_skill, row.carrer_2_skill, row.carrer_3_skill};
	const int career = the<RoleController>().get_career();
	return career > 0 && career < std::ssize(skills) ? skills[career] : 0;
}

TalentPage::TalentPage(int pageNumber, const std::vector<int> &pointIds, PointHandler onPointTapped)
	: layoutNumber(pageNumber % 2 ? 1 : 2), onPointTapped(std::move(onPointTapped))
{
	std::map<int, const TalentRow *> trunkRows; // by their number in the trunk
	std::vector<const TalentRow *> branchRows;
	for(const int id : pointIds) {
		const TalentRow *row = the<TalentController>().getTalentPointInfoByID(id)->row;
		if(isInTrunk(*row))
			trunkRows[row->trunk_value] = row;
		else
			branchRows.push_back(row);
	}

	const auto layout = Layout::load("ui/talentAndSkill/talentPointView" + std::to_string(layoutNumber));
	// addBranch looks up its trunk point, so the trunk has to be finished first. Stopping at a gap
	// keeps trunk[number - 1] the point with that number: with points 1, 2 and 4, only 1 and 2 are
	// added, and the branches of 4 are left out.
	for(int number = 1; trunkRows.contains(number); number++) // stops at the first gap
		addTrunkPoint(*trunkRows[number], *layout);
	for(const TalentRow *row : branchRows)
		addBranch(*row, *layout);
	enableUpdates(true);
}

void TalentPage::addTrunkPoint(const TalentRow &row, const Layout &layout)
{
	// Taken before addPoint, which makes the new point the last one. The pointer stays valid
	// because a deque doesn't move its elements when one is added at the end.
	const Point *previousPoint = trunk.empty() ? nullptr : &trunk.back();
	const Point &point = addPoint(trunk, row, *this);
	if(const Node *position = findTrunkPosition(layout, row.trunk_value))
		point.button->setPosition(position->position());
	if(previousPoint)
		addLine(*previousPoint, point, "xtianfu_lanselianjiexian.png");
}

void TalentPage::addBranch(const TalentRow &row, const Layout &layout)
{
	const Point *trunkPoint = findTrunkPoint(row.trunk_value);
	if(!trunkPoint)
		return;

	Point &branch = addPoint(branches, row, *trunkPoint->center);
	branch.button->setDepth(BRANCH_DEPTH);
	branch.button->setVisible(false);
	addLine(*trunkPoint, branch, "xtianfu_hselianjiexian.png");

	const Node *trunkPosition = findTrunkPosition(layout, row.trunk_value);
	// Without a position in the layout, unfoldedPosition stays empty and unfoldBranches shows a
	// message instead of moving the branch.
	const Node *branchPosition = trunkPosition ? trunkPosition->findChild(row.branch_value) : nullptr;
	if(branchPosition)
		branch.unfoldedPosition = branchPosition->position();
}

TalentPage::Point &TalentPage::addPoint(std::deque<Point> &points, const TalentRow &row, Node &parent)
{
	auto &button = parent.addNew<MenuItem>();
	button.setAnchor({0.5f, 0.5f});
	button.setSize(BUTTON_SIZE);
	// The handler refers to the talent table's row long after this call, so the rows must outlive
	// the page.
	button.onTap = [this, &row](int, MenuItem &) { onPointTapped(row); };

	Node &center = button.addNew<Node>();
	center.setPosition(BUTTON_SIZE.width / 2, BUTTON_SIZE.height / 2);
	// The point must be in its list before drawPoint looks it up by id. The picture has a node of
	// its own, so redrawing can clear it without removing the mark and the branches, which are
	// also in center.
	Point &point = points.emplace_back(&row, &button, &center, &center.addNew<Node>());
	drawPoint(row.id);
	return point;
}

void TalentPage::addLine(const Point &from, const Point &to, const char *picture)
{
	const auto panel = std::make_shared<Panel>(picture, Size{}, Insets{1, 1, 1, 1});
	add(panel, BEHIND);
	lines.push_back({&from, &to, panel.get()});
}

void TalentPage::update(double)
{
	for(auto &line : lines) {
		// The two points can have different parents, so both centers are converted to the page's
		// coordinates. An offset of (30, 40) makes the panel 50 long, and an offset of (0, 40)
		// gives a rotation of -90 degrees.
		const Vec2 start = worldToLocal(line.from->center->localToWorld({}));
		const Vec2 end = worldToLocal(line.to->center->localToWorld({}));
		const Vec2 offset = end - start;
		line.panel->setVisible(line.to->button->visible());
		line.panel->setAnchor({0, 0.5f});
		line.panel->setPosition(start);
		// A folded branch lies on its trunk point, where the length would be 0.
		line.panel->setSize({std::max(1.f, offset.length()), line.panel->size().height});
		line.panel->setRotation(-std::atan2(offset.y, offset.x) * 180 / float(M_PI));
	}
}

std::vector<int> TalentPage::getPointIds() const
{
	std::vector<int> ids;
	for(auto *points : {&trunk, &branches})
		for(auto &point : *points)
			ids.push_back(point.row->id);
	return ids;
}

const TalentPage::Point *TalentPage::findPoint(int pointId) const
{
	for(auto *points : {&trunk, &branches})
		for(auto &point : *points)
			if(point.row->id == pointId)
				return &point;
	return nullptr;
}

const TalentPage::Point *TalentPage::findTrunkPoint(int trunkNumber) const
{
	const bool exists = trunkNumber >= 1 && trunkNumber <= std::ssize(trunk);
	return exists ? &trunk[trunkNumber - 1] : nullptr;
}

void TalentPage::drawPoint(int pointId)
{
	constexpr int ACTIVE_TRUNK_EFFECT = 44, ACTIVE_BRANCH_EFFECT = 45, ACTIVATABLE_EFFECT = 47;
	const Point *point = findPoint(pointId);
	if(!point)
		return;
	const int state = the<TalentController>().getTalentPointInfoByID(pointId)->state;
	if(state < TalentPoint::ACTIVATED || state > TalentPoint::CLOSED)
		cclog("[Talent]: unknow talent point state %d", state);

	Node &picture = *point->picture;
	picture.removeChildren();
	const bool isTrunkPoint = isInTrunk(*point->row), isActive = state == TalentPoint::ACTIVATED;
	if(state == TalentPoint::ACTIVATABLE)
		picture.add(createLight(ACTIVATABLE_EFFECT), BEHIND);
	if(isActive)
		picture.add(createLight(isTrunkPoint ? ACTIVE_TRUNK_EFFECT : ACTIVE_BRANCH_EFFECT), BEHIND);

	// Only trunk points can show a skill icon, and they do so in each state. An active point
	// without an icon has just its light.
	const bool hasSkillIcon = isTrunkPoint && addSkillIcon(picture, getTaughtSkill(*point->row));
	if(!hasSkillIcon && !isActive)
		picture.addNew<Sprite>(isTrunkPoint ? "xtianfu_jinseqiuhui.png" : "xtianfu_ziseqiuhui.png");
}

void TalentPage::markPoint(int pointId)
{
	constexpr int MARK_EFFECT = 46;
	if(mark)
		mark->remove();
	mark.reset();

	if(const Point *point = findPoint(pointId)) {
		mark = createLight(MARK_EFFECT);
		point->center->add(mark, MARK_DEPTH);
	}
}

void TalentPage::unfoldBranches(int trunkNumber)
{
	constexpr double TURN_SECONDS = 0.5;
	for(auto &branch : branches) {
		if(branch.row->trunk_value != trunkNumber)
			continue;
		if(!branch.unfoldedPosition) {
			showFailMsg(text("talent.conf_error", layoutNumber, trunkNumber, branch.row->branch_value));
			continue;
		}

		// A fold that is still running would hide the branch at its end, and an interrupted turn
		// would leave it tilted.
		branch.button->stopActions();
		branch.button->setRotation(0);
		branch.button->setVisible(true);
		branch.button->run(moveTo(FOLD_SECONDS, *branch.unfoldedPosition));
		branch.button->run(rotateBy(TURN_SECONDS, 360));
	}
}

void TalentPage::foldBranches()
{
	for(auto &branch : branches) {
		branch.button->stopActions();
		// hide() comes after the move, so the branch and its line stay visible on the way back.
		branch.button->run(sequence(moveTo(FOLD_SECONDS, {}), hide()));
	}
}

void TalentPage::hideBranches()
{
	for(auto &branch : branches) {
		branch.button->stopActions();
		branch.button->setPosition({});
		branch.button->setVisible(false);
	}
}
