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
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int PAGES_WITH_BACKGROUND = 2; // later pages share the last background
constexpr int QUARTERS = 4; // number of images of a background

struct NextTarget { // the barrier to show when the map opens next time
	int barrier = 0;
};

struct PreloadedBackgrounds {
	std::vector<FramePtr> images;
	Timer textureTimer;
};

std::string getBackgroundFile(int page, int quarter) // both count from 0
{
	return "ui/dituzhujian" + std::to_string(page * QUARTERS + quarter + 1) + ".jpg";
}
}

std::vector<Vec2> getPathDots(Vec2 from, Vec2 to, int pathNumber)
{
	constexpr float DOT_DISTANCE = 20;
	constexpr float FIRST_BEND = 20; // how far the path moves aside at first; at its end, it moves back as far
	const Vec2 distance = to - from;
	const bool isHorizontal = std::abs(distance.x) > std::abs(distance.y);
	const float dotCount = std::abs(isHorizontal ? distance.x : distance.y) / DOT_DISTANCE;
	const bool bendsUpOrRight = pathNumber % 2 == 0;

	std::vector<Vec2> dots;
	float bend = FIRST_BEND, aside = 0;
	for(int number = 1; number <= int(dotCount); number++) {
		const Vec2 offset = isHorizontal ? Vec2{0, aside} : Vec2{aside, 0};
		dots.push_back(from + distance * (number / dotCount) + offset);
		bend -= 2 * FIRST_BEND / dotCount;
		aside += bendsUpOrRight ? bend : -bend;
	}
	return dots;
}

DungeonEntryUI::DungeonEntryUI(const ScreenArg &arg)
	: target(arg.number.value_or(0) > 0 ? *arg.number : the<NextTarget>().barrier)
{
}

void DungeonEntryUI::setTargetBarrier(int barrier)
{
	the<NextTarget>().barrier = barrier;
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
	turnPagesBySwipes();

	buildPages();
	chooseFirstPage();
	showPage(curPage);
	if(isCurrentSerieNew())
		hideEntry(entries[current]);

	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { showStarBoxes(); }));
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int serie) {
		const auto glow = glows.find(serie);
		if(glow != glows.end())
			removeBoxGlow(*glow->second);
	}));
}

void DungeonEntryUI::turnPagesBySwipes()
{
	constexpr float MIN_SWIPE = 50;
	Node &touchLayer = node("touchLayer");
	const auto began = [this, &touchLayer](const Touch &touch) {
		touchBegan = touch.at;
		return touchLayer.visibleInTree();
	};
	const auto ended = [this](const Touch &touch) {
		const float distance = touch.at.x - touchBegan.x;
		if(std::abs(distance) > MIN_SWIPE)
			turnToPage(distance > 0 ? curPage - 1 : curPage + 1);
	};
	touchLayer.addTouchListener({.began = began, .ended = ended});
}

// Chooses the page with the target, if there is one, or else the page with the current series.
void DungeonEntryUI::chooseFirstPage()
{
	const int targetSerie = target ? the<BarrierSeriesCfg>().getSerieByBarrierId(target) : 0;
	if(targetSerie)
		current = targetSerie;
	const auto currentEntry = entries.find(current);
	if(currentEntry != entries.end())
		curPage = lastReachable = currentEntry->second.chapter;

	const BarrierRow *targetRow = the<BarrierCfg>().get(target);
	if(targetRow && pages.contains(targetRow->chapter_id))
		curPage = targetRow->chapter_id;
}

void DungeonEntryUI::destroy(bool)
{
	the<NextTarget>() = {};
	the<TaskController>().set_finding_sweep_task_state(false);
}

void DungeonEntryUI::preload_bg()
{
	auto &backgrounds = the<PreloadedBackgrounds>();
	if(!backgrounds.images.empty() || !the<BackgroundTasks>().hasThreads()) // only useful with background threads
		return;

	for(int page = 0; page < PAGES_WITH_BACKGROUND; page++)
		for(int quarter = 0; quarter < QUARTERS; quarter++)
			if(const FramePtr image = the<Frames>().loadPicture(getBackgroundFile(page, quarter)))
				backgrounds.images.push_back(image);

	backgrounds.textureTimer = the<Timers>().every(0, [&backgrounds](double) {
		bool areAllLoaded = true;
		for(auto &image : backgrounds.images)
			if(the<Textures>().preload(*image))
				the<Textures>().placeForFrame(*image); // keeps the texture in memory as long as the image
			else
				areAllLoaded = false;
		if(areAllLoaded)
			backgrounds.textureTimer.stop();
	});
}

void DungeonEntryUI::clear_preload_bg()
{
	the<PreloadedBackgrounds>() = {};
}

// Shows the background of a page: four images that meet in the middle.
void DungeonEntryUI::showBackground(int page)
{
	constexpr Vec2 ANCHORS[QUARTERS] = {{1, 0}, {0, 0}, {1, 1}, {0, 1}};
	const int backgroundIndex = std::min(page, PAGES_WITH_BACKGROUND) - 1;
	node("BgNode").removeChildren();
	for(int quarter = 0; quarter < QUARTERS; quarter++)
		node("BgNode").addNew<Sprite>(getBackgroundFile(backgroundIndex, quarter)).setAnchor(ANCHORS[quarter]);
}

// ---------------------------------------------------------------- the pages

void DungeonEntryUI::buildPages()
{
	constexpr Size PAGE_SIZE{822, 530};
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(DungeonType::eSingle)) {
		Page &page = pages[chapter->id];
		page.node = std::make_shared<Node>();
		page.node->setPosition(-PAGE_SIZE.width / 2, -PAGE_SIZE.height / 2);

		const BarrierSeriesRow *previous = nullptr;
		int number = 0;
		for(const BarrierSeriesRow *serie : the<BarrierSeriesCfg>().getSeriesInChapter(chapter->id)) {
			number++;
			buildEntry(page, *serie, previous, number);
			previous = serie;
		}
	}
}

void DungeonEntryUI::buildEntry(Page &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *previous, int number)
{
	page.totalStars += STARS_PER_BARRIER * serie.barrier_list.size();
	const auto &campaign = the<Campaign>();
	if(!campaign.is_serie_enable(serie.id))
		return;

	Entry &entry = entries[serie.id];
	entry.chapter = serie.chapter_id;
	const Vec2 position{float(serie.entry_x), float(serie.entry_y)};
	if(previous) {
		const Vec2 previousPosition{float(previous->entry_x), float(previous->entry_y)};
		for(Vec2 dotPosition : getPathDots(previousPosition, position, number)) {
			auto &dot = page.node->addNew<Sprite>("jinrufuben_baidian.png");
			dot.setPosition(dotPosition);
			entry.path.push_back(&dot);
		}
	}

	const std::string frame = serie.entry_img + ".png";
	auto &button = page.node->addNew<MenuItem>(the<Frames>().find(frame) ? frame : "jinrufuben_zhongcheng.png");
	button.name = "serie" + std::to_string(serie.id);
	button.setPosition(position);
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
	auto &labels = page.node->addNew<Node>();
	labels.setPosition(serie.entry_x, serie.entry_y);
	labels.setDepth(2);

	const auto name = std::make_shared<Label>(serie.name, TextStyle{.size = 20});
	auto &namePlate = labels.addNew<Panel>("common_plate_full.png", Size{name->size().width + 36, 34});
	namePlate.setPosition(0, -58);
	name->setPosition(0, -58);
	labels.add(name);

	auto &star = labels.addNew<Sprite>("common_xingxingliang.png");
	star.setPosition(44, 42);
	const std::string gainedStars = std::to_string(campaign.get_serie_star_num(serie.id));
	const std::string allStars = std::to_string(STARS_PER_BARRIER * serie.barrier_list.size());
	auto &starCount = labels.addNew<Label>(gainedStars + "/" + allStars, TextStyle{.size = 20, .outline = 2});
	starCount.setColor(colorOnDarkBackground(Color::GREEN));
	starCount.setAnchor({0, 0.5f});
	starCount.setPosition(62, 42);

	if(campaign.is_serie_firstgrade(serie.id) && !campaign.is_serie_reward_token(serie.id)) {
		addBoxGlow(star, 0.75f);
		glows[serie.id] = &star;
	}
	return labels;
}

void DungeonEntryUI::openSerie(int serie)
{
	the<SoundManager>().playEffect("sound/ui/select_attack.wav");
	DungeonSeriesUI::showDlg(SerieWish{serie, target});
}

void DungeonEntryUI::turnToPage(int page)
{
	constexpr double TURN_SECONDS = 0.2;
	the<SoundManager>().playEffect("sound/ui/flip.mp3");
	page = std::clamp(page, 1, lastReachable);
	if(page == curPage)
		return;

	curPage = page;
	node("chapterNode").removeChildren();
	the<Scheduler>().delayCall(whileAlive(node("chapterNode"), [this] { showPage(curPage); }), TURN_SECONDS);
}

void DungeonEntryUI::showPage(int number)
{
	const Page &page = pages[number];
	showBackground(number);
	node("chapterNode").removeChildren();
	if(page.node)
		node("chapterNode").add(page.node);

	const std::string titleImage = "jinrufuben_" + std::to_string(number) + "zhang.png";
	if(the<Frames>().find(titleImage)) {
		node("nodeChapterName").removeChildren();
		node("nodeChapterName").addNew<Sprite>(titleImage);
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
	const auto currentEntry = entries.find(current);
	if(currentEntry == entries.end())
		return;
	if(isCurrentSerieNew())
		revealEntry(currentEntry->second);
	else
		addArrowAboveEntry(currentEntry->second);
}

bool DungeonEntryUI::isCurrentSerieNew() const
{
	const BarrierSeriesRow *serie = entries.contains(current) ? the<BarrierSeriesCfg>().get(current) : nullptr;
	if(!serie)
		return false;
	return std::none_of(serie->barrier_list.begin(), serie->barrier_list.end(), [](int barrier) {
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
	constexpr double FADE_SECONDS = 0.2;
	touchBlocker = std::make_shared<Node>();
	touchBlocker->setSize(the<Theatre>().visibleSize());
	blockTouchesBehind(*touchBlocker);
	dialog()->add(touchBlocker);

	double delay = 0;
	for(Node *step : entry.path) {
		if(step == entry.button)
			entry.labels->run(sequence(wait(delay), fadeIn(FADE_SECONDS)));
		step->run(sequence(wait(delay), fadeIn(FADE_SECONDS)));
		delay += FADE_SECONDS;
	}

	const auto onRevealed = [this, &entry] {
		touchBlocker->remove();
		addArrowAboveEntry(entry);
	};
	node("chapterNode").run(sequence(wait(delay), call(onRevealed)));
}

void DungeonEntryUI::addArrowAboveEntry(const Entry &entry)
{
	constexpr double MOVE_SECONDS = 0.5;
	auto &arrowParent = pages[entry.chapter].node->addNew<Node>();
	arrowParent.setPosition(entry.button->position());
	arrowParent.setDepth(3);
	auto &arrow = arrowParent.addNew<Sprite>("jinrufuben_jianto.png");
	arrow.setPosition(0, 88);
	arrow.run(forever(sequence(moveBy(MOVE_SECONDS, {0, 20}), moveBy(MOVE_SECONDS, {0, -20}))));
}
