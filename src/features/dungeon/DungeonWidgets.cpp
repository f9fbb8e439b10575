#include "features/dungeon/DungeonWidgets.h"
#include "app/update/UpdateController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/DungeonCfg.h"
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
constexpr int BOXES = 3, BOX_GLOW = 35, GLOW = 35;
constexpr const char *COLOURS[BOXES] = {"lv", "lan", "jin"};
}

void addBoxGlow(Node &box, float scale)
{
	const auto glow = SceneEffect::create(BOX_GLOW, {.removes = false});
	glow->setScale(scale);
	glow->tag = GLOW;
	box.add(glow);
}

void removeBoxGlow(Node &box)
{
	if(Node *glow = box.findChild(GLOW))
		glow->remove();
}

std::shared_ptr<Node> create_dungeon_evaluation_stars(int stars)
{
	auto row = std::make_shared<Node>();
	float x = 0;
	for(int i = 1; i <= 3; i++) {
		auto &star = row->addNew<Sprite>(i <= stars ? "common_xingxingliang.png" : "common_xingxinghui.png");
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
	const int gained = the<Campaign>().get_chapter_star_num(chapter);
	int number = 0;
	for(auto &[stars, box] : info ? info->boxes : std::map<int, Campaign::Chapter::Box>()) {
		if(number == BOXES)
			break;
		Node &place = layout->node("nodeBox" + std::to_string(number + 1));
		const std::string frame =
			std::string("richang_") + COLOURS[number++] + "baoxiang" + (box.taken ? "kai" : "") + ".png";
		auto &button = place.addNew<MenuItem>(frame);
		button.onTap = [chapter, stars = stars](int, MenuItem &) { DungeonStarRewardUI::showDlg(chapter, stars); };
		if(!box.taken && stars <= gained)
			addBoxGlow(place, 0.75f);
	}
	const size_t barriers = the<BarrierCfg>().getBarriersInChapter(chapter).size();
	layout->node<Gauge>("sprProcess").setPercent(barriers ? gained * 100.0f / (barriers * 3) : 0);
	return layout->root()->shared_from_this();
}

std::vector<const BarrierRow *> getBarriersByType(int dungeonType)
{
	std::vector<const BarrierRow *> all;
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(dungeonType))
		for(auto &[order, row] : the<BarrierCfg>().getBarriersInChapter(chapter->id))
			all.push_back(row);
	return all;
}

const DATA_BARRIER_INFO &getBarrierInfoOrDefault(int barrier)
{
	static const DATA_BARRIER_INFO CLOSED{};
	const auto *info = the<Campaign>().getBarrierInfo(barrier);
	return info ? *info : CLOSED;
}

int findPositionToSelect(const std::vector<const BarrierRow *> &barriers, int targetBarrier)
{
	int last = 1, index = 0;
	for(const BarrierRow *row : barriers) {
		index++;
		const auto &info = getBarrierInfoOrDefault(row->id);
		if(targetBarrier ? row->id == targetBarrier
						 : info.enable == 1 && info.evaluation == DungeonEvaluation::eNotPass)
			return index;
		if(!targetBarrier && info.enable == 1)
			last = index;
	}
	return last;
}

void showEnemyPortrait(Node &parent, const BarrierRow &barrier)
{
	constexpr float SCALE = 0.58f;
	auto &guard = parent.addNew<Sprite>("images/headandhalf/" + barrier.entry_img + ".png");
	guard.setAnchor({0.5f, 0});
	guard.setScale(SCALE);
	if(getBarrierInfoOrDefault(barrier.id).enable != 1)
		guard.setColor(the<LayoutStyles>().color("soot"));
}

void enterBarrier(int barrier, std::function<void()> onEntered)
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	const DungeonRow *first = the<DungeonCfg>().getBaseDungeon(barrier, 1);
	if(!row || !first)
		return;
	if(the<RoleController>().get_ps() < row->phy_strength)
		return showFailMsg(text("dungeon.not_enough_ps"));
	the<UpdateController>().check_res_by_scene(first->scene_res_id, [barrier, onEntered = std::move(onEntered)] {
		the<DungeonController>().enterDungeon(barrier, 1);
		if(onEntered)
			onEntered();
		the<SoundManager>().playEffect("sound/ui/start_attack.wav");
	});
}
