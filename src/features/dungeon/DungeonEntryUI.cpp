#include "features/dungeon/DungeonEntryUI.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/BackgroundTasks.h"
#include "engine/Controls.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include "engine/Timers.h"
#include "engine/Touch.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr Size PAGE{822, 530};
constexpr float DOTS = 20, BEND = 20, SWIPE = 50;
constexpr double TURNING = 0.2, DOT_APPEARS = 0.2, BOBS = 0.5; // seconds
constexpr const char *FLIP = "sound/ui/flip.mp3";
// The first PAINTED pages have a background of their own. Each background consists of QUARTERS images.
constexpr int PAINTED = 2, QUARTERS = 4;

struct Wanted { // the barrier to show when the map opens next time
	int barrier = 0;
};

struct Paper { // background images that are loaded ahead
	std::vector<FramePtr> sheets;
	Timer unpacking;
};

std::string getBackgroundFile(int page, int quarter) // both count from 0
{
	return "ui/dituzhujian" + std::to_string(page * QUARTERS + quarter + 1) + ".jpg";
}
}

std::vector<Vec2> getPathDots(Vec2 from, Vec2 to, int pathNumber)
{
	const Vec2 way = to - from;
	const bool alongX = std::abs(way.x) > std::abs(way.y);
	const float n = std::abs(alongX ? way.x : way.y) / DOTS;
	std::vector<Vec2> dots;
	float bend = BEND, aside = 0;
	for(int k = 1; k <= int(n); k++) {
		dots.push_back(from + way * (k / n) + (alongX ? Vec2{0, aside} : Vec2{aside, 0}));
		bend -= 2 * BEND / n;
		aside += pathNumber % 2 == 0 ? bend : -bend;
	}
	return dots;
}

DungeonEntryUI::DungeonEntryUI(const ScreenArg &arg)
	: target(arg.number.value_or(0) > 0 ? *arg.number : the<Wanted>().barrier)
{
}

void DungeonEntryUI::setTargetBarrier(int barrier)
{
	the<Wanted>().barrier = barrier;
}

void DungeonEntryUI::initUI()
{
	on("onCloseDialog", [this] {
		hideDlg();
		the<SacredWeaponController>().erase_return_info();
		the<TaskController>().goDeliverTask(); // a sweep may have completed the task
	});
	on("menuItemPrevChapter", [this] { turnToPage(curPage - 1); });
	on("menuItemNextChapter", [this] { turnToPage(curPage + 1); });
	Node &pad = node("touchLayer");
	pad.addTouchListener({.began =
							  [this, &pad](const Touch &touch) {
								  touchBegan = touch.at;
								  return pad.visibleInTree();
							  },
						  .ended =
							  [this](const Touch &touch) {
								  const float moved = touch.at.x - touchBegan.x;
								  if(std::abs(moved) > SWIPE)
									  turnToPage(curPage + (moved > 0 ? -1 : 1));
							  }});
	buildPages();
	if(target)
		if(const int serie = the<BarrierSeriesCfg>().getSerieByBarrierId(target))
			current = serie;
	if(const auto it = entries.find(current); it != entries.end())
		curPage = lastReachable = it->second.chapter;
	if(const BarrierRow *row = the<BarrierCfg>().get(target); row && pages.contains(row->chapter_id))
		curPage = row->chapter_id;
	showPage(curPage);
	if(isCurrentSerieNew())
		hideEntry(entries[current]);
	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { showStarBoxes(); }));
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int serie) {
		if(const auto it = glows.find(serie); it != glows.end())
			removeBoxGlow(*it->second);
	}));
}

void DungeonEntryUI::destroy(bool)
{
	the<Wanted>() = {};
	the<TaskController>().set_finding_sweep_task_state(false);
}

void DungeonEntryUI::preload_bg()
{
	auto &paper = the<Paper>();
	if(!paper.sheets.empty() || !the<BackgroundTasks>().hasThreads()) // only useful with background threads
		return;
	for(int page = 0; page < PAINTED; page++)
		for(int i = 0; i < QUARTERS; i++)
			if(const FramePtr sheet = the<Frames>().loadPicture(getBackgroundFile(page, i)))
				paper.sheets.push_back(sheet);
	paper.unpacking = the<Timers>().every(0, [&paper](double) {
		bool all = true;
		for(auto &sheet : paper.sheets)
			if(the<Textures>().preload(*sheet))
				the<Textures>().placeForFrame(*sheet); // keeps the texture in memory as long as the sheet
			else
				all = false;
		if(all)
			paper.unpacking.stop();
	});
}

void DungeonEntryUI::clear_preload_bg()
{
	the<Paper>() = {};
}

// Shows the background of a page: four images that meet in the middle. Later pages share the last background.
void DungeonEntryUI::showBackground(int page)
{
	constexpr Vec2 HELD_AT[QUARTERS] = {{1, 0}, {0, 0}, {1, 1}, {0, 1}};
	node("BgNode").removeChildren();
	for(int i = 0; i < QUARTERS; i++)
		node("BgNode").addNew<Sprite>(getBackgroundFile(std::min(page, PAINTED) - 1, i)).setAnchor(HELD_AT[i]);
}

// ---------------------------------------------------------------- the pages

void DungeonEntryUI::buildPages()
{
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(DungeonType::eSingle)) {
		Page &page = pages[chapter->id];
		page.node = std::make_shared<Node>();
		page.node->setPosition(-PAGE.width / 2, -PAGE.height / 2);
		const BarrierSeriesRow *before = nullptr;
		int place = 0;
		for(const BarrierSeriesRow *serie : the<BarrierSeriesCfg>().getSeriesInChapter(chapter->id)) {
			buildEntry(page, *serie, before, ++place);
			before = serie;
		}
	}
}

void DungeonEntryUI::buildEntry(Page &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *previous, int number)
{
	page.totalStars += 3 * serie.barrier_list.size();
	const auto &campaign = the<Campaign>();
	if(!campaign.is_serie_enable(serie.id))
		return;
	Entry &entry = entries[serie.id];
	entry.chapter = serie.chapter_id;
	const Vec2 at{float(serie.entry_x), float(serie.entry_y)};
	if(previous)
		for(Vec2 dot : getPathDots({float(previous->entry_x), float(previous->entry_y)}, at, number)) {
			auto &mark = page.node->addNew<Sprite>("jinrufuben_baidian.png");
			mark.setPosition(dot);
			entry.path.push_back(&mark);
		}
	const std::string frame = serie.entry_img + ".png";
	auto &button = page.node->addNew<MenuItem>(the<Frames>().find(frame) ? frame : "jinrufuben_zhongcheng.png");
	button.name = "serie" + std::to_string(serie.id);
	button.setPosition(at);
	button.setDepth(1);
	button.onTap = [this, id = serie.id](int, MenuItem &) { openSerie(id); };
	entry.button = &button;
	entry.path.push_back(&button);
	entry.labels = &addEntryLabels(page, serie);
	page.gainStars += campaign.get_serie_star_num(serie.id);
	lastReachable = std::max(lastReachable, serie.chapter_id);
	if(!current && !campaign.is_serie_finished(serie.id))
		current = serie.id;
}

Node &DungeonEntryUI::addEntryLabels(Page &page, const BarrierSeriesRow &serie)
{
	const auto &campaign = the<Campaign>();
	auto &signs = page.node->addNew<Node>();
	signs.setPosition(serie.entry_x, serie.entry_y);
	signs.setDepth(2);
	const auto name = std::make_shared<Label>(serie.name, TextStyle{.size = 20});
	auto &strip = signs.addNew<Panel>("common_plate_full.png", Size{name->size().width + 36, 34});
	strip.setPosition(0, -58);
	name->setPosition(0, -58);
	signs.add(name);
	auto &star = signs.addNew<Sprite>("common_xingxingliang.png");
	star.setPosition(44, 42);
	auto &count = signs.addNew<Label>(std::to_string(campaign.get_serie_star_num(serie.id)) + "/" +
										  std::to_string(3 * serie.barrier_list.size()),
									  TextStyle{.size = 20, .outline = 2});
	count.setColor(colorOnDarkBackground(Color::GREEN));
	count.setAnchor({0, 0.5f});
	count.setPosition(62, 42);
	if(campaign.is_serie_firstgrade(serie.id) && !campaign.is_serie_reward_token(serie.id)) {
		addBoxGlow(star, 0.75f);
		glows[serie.id] = &star;
	}
	return signs;
}

void DungeonEntryUI::openSerie(int serie)
{
	the<SoundManager>().playEffect("sound/ui/select_attack.wav");
	DungeonSeriesUI::showDlg(SerieWish{serie, target});
}

void DungeonEntryUI::turnToPage(int page)
{
	the<SoundManager>().playEffect(FLIP);
	page = std::clamp(page, 1, lastReachable);
	if(page == curPage)
		return;
	curPage = page;
	node("chapterNode").removeChildren();
	the<Scheduler>().delayCall(whileAlive(node("chapterNode"), [this] { showPage(curPage); }), TURNING);
}

void DungeonEntryUI::showPage(int number)
{
	const Page &page = pages[number];
	showBackground(number);
	node("chapterNode").removeChildren();
	if(page.node)
		node("chapterNode").add(page.node);
	const std::string title = "jinrufuben_" + std::to_string(number) + "zhang.png";
	if(the<Frames>().find(title)) {
		node("nodeChapterName").removeChildren();
		node("nodeChapterName").addNew<Sprite>(title);
	}
	node<Label>("ttfGainStars").setText(std::to_string(page.gainStars));
	node<Label>("ttfTotalChapterStars").setText(std::to_string(page.totalStars));
	node<MenuItem>("btnPrevChapter").setEnabled(number > 1);
	node<MenuItem>("btnNextChapter").setEnabled(number < lastReachable);
	showStarBoxes();
}

void DungeonEntryUI::showStarBoxes()
{
	node("nodeChapterStarReward").removeChildren();
	node("nodeChapterStarReward").add(create_dungeon_star_rewards(curPage));
}

// ---------------------------------------------------------------- the current series

void DungeonEntryUI::finishAnimation()
{
	markCurrentSerie();
}

void DungeonEntryUI::markCurrentSerie()
{
	if(const auto it = entries.find(current); it != entries.end())
		isCurrentSerieNew() ? revealEntry(it->second) : addArrowAboveEntry(it->second);
}

bool DungeonEntryUI::isCurrentSerieNew() const
{
	const BarrierSeriesRow *serie = entries.contains(current) ? the<BarrierSeriesCfg>().get(current) : nullptr;
	return serie && std::none_of(serie->barrier_list.begin(), serie->barrier_list.end(), [](int barrier) {
		const auto *info = the<Campaign>().getBarrierInfo(barrier);
		return info && info->evaluation > 0;
	});
}

// Hides an entry until the map has opened.
void DungeonEntryUI::hideEntry(Entry &entry)
{
	entry.labels->passOpacityToChildren(true);
	entry.labels->setOpacity(0);
	for(Node *step : entry.path) {
		step->passOpacityToChildren(true);
		step->setOpacity(0);
	}
}

// Shows the path to a new entry, dot by dot. Touches are blocked meanwhile.
void DungeonEntryUI::revealEntry(Entry &entry)
{
	touchBlocker = std::make_shared<Node>();
	touchBlocker->setSize(the<Theatre>().visibleSize());
	swallowTouches(*touchBlocker);
	dialog()->add(touchBlocker);
	double wait = 0;
	const auto appear = [&wait](Node &step) { step.run(sequence(::wait(wait), fadeIn(DOT_APPEARS))); };
	for(Node *step : entry.path) {
		if(step == entry.button)
			appear(*entry.labels);
		appear(*step);
		wait += DOT_APPEARS;
	}
	node("chapterNode").run(sequence(::wait(wait), call([this, &entry] {
										 touchBlocker->remove();
										 addArrowAboveEntry(entry);
									 })));
}

void DungeonEntryUI::addArrowAboveEntry(const Entry &entry)
{
	auto &marker = pages[entry.chapter].node->addNew<Node>();
	marker.setPosition(entry.button->position());
	marker.setDepth(3);
	auto &arrow = marker.addNew<Sprite>("jinrufuben_jianto.png");
	arrow.setPosition(0, 88);
	arrow.run(forever(sequence(moveBy(BOBS, {0, 20}), moveBy(BOBS, {0, -20}))));
}
