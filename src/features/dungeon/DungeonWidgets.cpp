/*
 * Builds the node trees and answers the barrier lookups that the campaign screens share. Progress
 * is read from Campaign when a function is called, so a returned or added node is a snapshot:
 * after a change, the caller must build it again. getBarrierInfoOrDefault() underlies the choice
 * of the first selection and the dark portraits, which lets both treat a barrier without data as
 * closed. enterBarrier() is the common way into a fight, and it checks the tables and the stamina
 * before anything is loaded.
 */
#include "features/dungeon/DungeonWidgets.h"
#include "app/update/UpdateController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/DungeonCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Layout.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonStarRewardUI.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"

namespace {
// Marks the glow among the children of a box, so that removeBoxGlow() can find it without a stored
// pointer.
constexpr int BOX_GLOW_TAG = 35;
// Ordered from the lowest star requirement to the highest, since the boxes of a chapter come from
// a map sorted by needed stars.
constexpr struct {
	const char *node, *closedImage, *openImage;
} STAR_BOXES[] = {{"nodeBox1", "richang_lvbaoxiang.png", "richang_lvbaoxiangkai.png"},
				  {"nodeBox2", "richang_lanbaoxiang.png", "richang_lanbaoxiangkai.png"},
				  {"nodeBox3", "richang_jinbaoxiang.png", "richang_jinbaoxiangkai.png"}};
}

// Call it once per box: a second call adds a second glow, and removeBoxGlow() takes away one per
// call.
void addBoxGlow(Node &box, float scale)
{
	constexpr int GLOW_EFFECT = 35;
	const auto glow = SceneEffect::create(GLOW_EFFECT, {.removes = false});
	glow->setScale(scale);
	glow->tag = BOX_GLOW_TAG;
	box.add(glow);
}

void removeBoxGlow(Node &box)
{
	if(Node *glow = box.findChild(BOX_GLOW_TAG))
		glow->remove();
}

std::shared_ptr<Node> create_dungeon_evaluation_stars(int stars)
{
	// The first star is centred on x = 0 and the others follow to its right, so the row as a whole
	// isn't centred on its parent.
	auto row = std::make_shared<Node>();
	float x = 0;
	for(int position = 1; position <= STARS_PER_BARRIER; position++) {
		auto &star = row->addNew<Sprite>(position <= stars ? "common_xingxingliang.png" : "common_xingxinghui.png");
		star.setAnchor({0.5f, 0});
		star.setX(x);
		x += star.size().width;
	}
	return row;
}

std::shared_ptr<Node> create_dungeon_star_rewards(int chapter)
{
	const auto layout = Layout::load("ui/dungeon/chapter_star_rewards");
	const Campaign::Chapter *info = the<Campaign>().getChapterInfo(chapter);
	const int gainedStars = the<Campaign>().get_chapter_star_num(chapter);

	size_t index = 0;
	// An unknown chapter gives an empty map, and its layout appears without boxes. Boxes beyond
	// the three places of the layout are left out.
	for(auto &[neededStars, box] : info ? info->boxes : std::map<int, Campaign::Chapter::Box>()) {
		if(index == std::size(STAR_BOXES))
			break;
		const auto &look = STAR_BOXES[index];
		index++;

		Node &parent = layout->node(look.node);
		auto &button = parent.addNew<MenuItem>(box.taken ? look.openImage : look.closedImage);
		// The map of this loop is a temporary, so the tap handler needs its own copy of the key.
		const int stars = neededStars;
		button.onTap = [chapter, stars](int, MenuItem &) { DungeonStarRewardUI::showDlg(chapter, stars); };
		// With 7 stars gained, an untaken box for 6 stars glows and one for 9 doesn't.
		if(!box.taken && neededStars <= gainedStars)
			addBoxGlow(parent, 0.75f);
	}

	// 10 barriers give 30 stars, so 12 gained stars fill 40 percent of the bar. A chapter without
	// barriers would divide by zero, hence the check below.
	const size_t allStars = STARS_PER_BARRIER * the<BarrierCfg>().getBarriersInChapter(chapter).size();
	layout->node<Gauge>("sprProcess").setPercent(allStars ? gainedStars * 100.0f / allStars : 0);
	return layout->root()->shared_from_this();
}

std::vector<const BarrierRow *> getBarriersByType(int dungeonType)
{
	std::vector<const BarrierRow *> barriers;
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(dungeonType))
		for(auto &[order, row] : the<BarrierCfg>().getBarriersInChapter(chapter->id))
			barriers.push_back(row);
	return barriers;
}

const DATA_BARRIER_INFO &getBarrierInfoOrDefault(int barrier)
{
	// Static, because the function returns a reference that must stay valid after the call.
	static const DATA_BARRIER_INFO CLOSED{};
	const auto *info = the<Campaign>().getBarrierInfo(barrier);
	return info ? *info : CLOSED;
}

int findPositionToSelect(const std::vector<const BarrierRow *> &barriers, int targetBarrier)
{
	// A target that isn't in the list selects position 1; the search for an open barrier is then
	// skipped.
	if(targetBarrier) {
		const auto target = std::ranges::find(barriers, targetBarrier, &BarrierRow::id);
		return target == barriers.end() ? 1 : target - barriers.begin() + 1;
	}

	// Closed barriers are skipped and don't end the search. With passed, passed, closed, open and
	// unpassed, the result is 4; if the fourth were closed too, it would be 2. An empty list gives
	// 1, although no barrier has that position.
	int lastOpen = 1, position = 0;
	for(const BarrierRow *row : barriers) {
		position++;
		const auto &info = getBarrierInfoOrDefault(row->id);
		if(info.enable != 1)
			continue;
		if(info.evaluation == DungeonEvaluation::eNotPass)
			return position;
		lastOpen = position;
	}
	return lastOpen;
}

void showEnemyPortrait(Node &parent, const BarrierRow &barrier)
{
	constexpr float SCALE = 0.58f;
	auto &portrait = parent.addNew<Sprite>("images/headandhalf/" + barrier.entry_img + ".png");
	portrait.setAnchor({0.5f, 0});
	portrait.setScale(SCALE);
	// The colour is chosen once, so the portrait must be created again when the barrier opens.
	if(getBarrierInfoOrDefault(barrier.id).enable != 1)
		portrait.setColor(the<LayoutStyles>().color("soot"));
}

void showBarrierPicture(Node &parent, const BarrierRow &barrier)
{
	constexpr Size FRAME_SIZE{274, 140};
	const auto picture = std::make_shared<Sprite>("images/barrierThumb/" + barrier.thumb + ".jpg");
	// Without an image nothing is added, and the parent stays as it was.
	if(!picture->frame())
		return ccwarn("can't find barrier thumb %s for barrier %d", barrier.thumb, barrier.id);
	picture->stretchTo(FRAME_SIZE);
	parent.add(picture);
}

void enterBarrier(int barrier, std::function<void()> onEntered)
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	const DungeonRow *first = the<DungeonCfg>().getBaseDungeon(barrier, 1);
	if(!row || !first)
		return;
	if(the<RoleController>().get_ps() < row->phy_strength)
		return showFailMsg(text("dungeon.not_enough_ps"));

	// The callback may run after a download, so it holds copies of its values and nothing of the
	// calling screen. The dungeon is entered before onEntered runs, so a caller can close its
	// screen there.
	the<UpdateController>().check_res_by_scene(first->scene_res_id, [barrier, onEntered = std::move(onEntered)] {
		the<DungeonController>().enterDungeon(barrier, 1);
		if(onEntered)
			onEntered();
		the<SoundManager>().playEffect("sound/ui/start_attack.wav");
	});
}
