/*
 * Builds the campaign map and picks where it opens. Pages and entries are created once in initUI,
 * and turning a page only swaps the node shown under chapterNode. The current series gets an arrow
 * once the opening animation is over; if none of its barriers has been passed, its entry stays
 * hidden until then and is revealed first. Tapping an entry opens its series and passes on the
 * barrier that the player is looking for.
 */
#include "features/dungeon/DungeonEntryUI.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "ui/Dialog.h"
#include "ui/UnwantedTaps.h"

namespace {
// Kept outside the screen, so that a target can be set before the map exists. It lasts for one
// opening, as destroy resets it.
struct NextTarget { // the barrier to show when the map opens next time
	int barrier = 0;
};

// The first open series that isn't finished yet; 0 if there is none.
int findUnfinishedSerie()
{
	const auto &campaign = the<Campaign>();
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(DungeonType::eSingle))
		for(const BarrierSeriesRow *serie : the<BarrierSeriesCfg>().getSeriesInChapter(chapter->id))
			if(campaign.is_serie_enable(serie->id) && !campaign.is_serie_finished(serie->id))
				return serie->id;
	return 0;
}
}

DungeonEntryUI::DungeonEntryUI(const ScreenArg &arg)
	: targetBarrier(arg.number.value_or(0) > 0 ? *arg.number : the<NextTarget>().barrier)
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

	// The order matters: buildPages fills `entries` and lastReachablePage, chooseCurrentSerie
	// looks in `entries`, and choosePage needs the series that was chosen.
	buildPages();
	chooseCurrentSerie();
	choosePage();
	showPage(curPage);
	if(isCurrentSerieNew())
		entries.at(currentSerie).hide(); // until the map has opened

	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { showStarBoxes(); }));
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int serie) {
		const auto entry = entries.find(serie);
		if(entry != entries.end())
			entry->second.removeRewardGlow();
	}));
}

void DungeonEntryUI::turnPagesBySwipes()
{
	constexpr float MIN_SWIPE = 50;
	Node &touchLayer = node("touchLayer");
	const auto began = [&touchLayer](const Touch &) { return touchLayer.visibleInTree(); };
	const auto ended = [this](const Touch &touch) {
		// A swipe from x = 100 to x = 200 gives 100 and goes back a page; one from 200 to 100 goes
		// forward. Exactly 50 is still too short.
		const float distance = touch.at.x - touch.start.x;
		if(!touch.cancelled && std::abs(distance) > MIN_SWIPE)
			turnToPage(distance > 0 ? curPage - 1 : curPage + 1);
	};
	touchLayer.addTouchListener({.began = began, .ended = ended});
}

void DungeonEntryUI::destroy(bool)
{
	the<NextTarget>() = {};
	the<TaskController>().set_finding_sweep_task_state(false);
}

// ---------------------------------------------------------------- the pages

void DungeonEntryUI::buildPages()
{
	constexpr Size PAGE_SIZE{822, 530};
	for(const ChapterRow *chapter : the<ChapterCfg>().getChaptersByType(DungeonType::eSingle)) {
		Page &page = pages[chapter->id];
		page.node = std::make_shared<Node>();
		// Moves the page by (-411, -265), half of its size, so that its middle lies at the origin
		// of chapterNode.
		page.node->setPosition(-PAGE_SIZE.width / 2, -PAGE_SIZE.height / 2);
		addSeries(page, *chapter);
	}
}

// Adds the open series of a chapter. The stars of the others only count for the total.
void DungeonEntryUI::addSeries(Page &page, const ChapterRow &chapter)
{
	const auto &campaign = the<Campaign>();
	// `previous` and `number` also advance over locked series, so an entry keeps its number
	// whichever series are open.
	const BarrierSeriesRow *previous = nullptr;
	int number = 0;
	for(const BarrierSeriesRow *serie : the<BarrierSeriesCfg>().getSeriesInChapter(chapter.id)) {
		number++;
		page.totalStars += STARS_PER_BARRIER * serie->barrier_list.size();
		if(campaign.is_serie_enable(serie->id)) {
			page.gainStars += campaign.get_serie_star_num(serie->id);
			lastReachablePage = std::max(lastReachablePage, chapter.id);
			// References to elements of a std::map stay valid when others are added, which
			// revealEntry relies on later.
			SerieEntry &entry = entries.try_emplace(serie->id, *page.node, *serie, previous, number).first->second;
			entry.getButton().onTap = [this, id = serie->id](int, MenuItem &) { openSerie(id); };
		}
		previous = serie;
	}
}

void DungeonEntryUI::chooseCurrentSerie()
{
	const int targetSerie = targetBarrier ? the<BarrierSeriesCfg>().getSerieByBarrierId(targetBarrier) : 0;
	// If the target's series is still locked, the player has to finish another one first.
	currentSerie = entries.contains(targetSerie) ? targetSerie : findUnfinishedSerie();
}

// The map opens at the page of the current series, and ends there: either no later chapter is open yet, or the player
// has come back for a barrier of this one.
void DungeonEntryUI::choosePage()
{
	// This can also lower the limit: with chapters open up to 5 and a current series in chapter 3,
	// both values become 3 and the player can't turn further.
	if(entries.contains(currentSerie))
		curPage = lastReachablePage = the<BarrierSeriesCfg>().get(currentSerie)->chapter_id;

	// The target's own page wins even if its series is locked. With the current series in chapter
	// 2 and the target in chapter 4, the map opens at 4, and the limit has to rise to 4 as well.
	const BarrierRow *targetRow = the<BarrierCfg>().get(targetBarrier);
	if(targetRow && pages.contains(targetRow->chapter_id))
		curPage = targetRow->chapter_id;
	lastReachablePage = std::max(lastReachablePage, curPage);
}

void DungeonEntryUI::openSerie(int serie)
{
	the<SoundManager>().playEffect("sound/ui/select_attack.wav");
	DungeonSeriesUI::showDlg(SerieWish{serie, targetBarrier});
}

void DungeonEntryUI::turnToPage(int page)
{
	constexpr double TURN_SECONDS = 0.2;
	the<SoundManager>().playEffect("sound/ui/flip.mp3");
	// Clamped before the comparison, so a swipe beyond the first or last page ends in the return
	// below.
	page = std::clamp(page, 1, lastReachablePage);
	if(page == curPage)
		return;

	curPage = page;
	node("chapterNode").removeChildren();
	// The callback reads curPage when it runs. After two quick turns from page 2 to 4, both calls
	// show page 4, and showPage clears the node first, so nothing is added twice.
	the<Scheduler>().delayCall(whileAlive(node("chapterNode"), [this] { showPage(curPage); }), TURN_SECONDS);
}

void DungeonEntryUI::showPage(int number)
{
	// A number without a chapter creates an empty page here: its node is null and its stars are 0.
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
	node<MenuItem>("btnNextChapter").setEnabled(number < lastReachablePage);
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
	const auto currentEntry = entries.find(currentSerie);
	if(currentEntry == entries.end())
		return;
	if(isCurrentSerieNew())
		revealEntry(currentEntry->second);
	else
		currentEntry->second.addArrow();
}

bool DungeonEntryUI::isCurrentSerieNew() const
{
	if(!entries.contains(currentSerie))
		return false;
	const auto &barriers = the<BarrierSeriesCfg>().get(currentSerie)->barrier_list;
	// A barrier without info counts as not passed, just like one with an evaluation of 0.
	return std::none_of(barriers.begin(), barriers.end(), [](int barrier) {
		const auto *info = the<Campaign>().getBarrierInfo(barrier);
		return info && info->evaluation > 0;
	});
}

// Shows the path to a new series, and then its entry. Touches are blocked meanwhile.
void DungeonEntryUI::revealEntry(SerieEntry &entry)
{
	const auto touchBlocker = std::make_shared<Node>();
	touchBlocker->setSize(the<Theatre>().visibleSize());
	blockTouchesBehind(*touchBlocker);
	dialog()->add(touchBlocker);

	// Holds the blocker so that it can be removed after the wait, whose length comes from
	// reveal(). The arrow follows only then, when the entry is visible.
	const auto onRevealed = [&entry, touchBlocker] {
		touchBlocker->remove();
		entry.addArrow();
	};
	node("chapterNode").run(sequence(wait(entry.reveal()), call(onRevealed)));
}
