/*
 * Mirrors the server's record of chapters, barriers and rewards. CampaignChapters messages fill
 * the chapters, later replies update single entries in them, and the query methods combine these
 * records with the config tables. The request methods only send a message: the stored state
 * changes when a reply arrives, and events announce several of these changes. start() has to run
 * first, since it registers the message handlers and also starts CampaignSweep and BarrierReturn.
 */
#include "features/dungeon/Campaign.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/dungeon/BarrierReturn.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/dungeon/ExpDungeonUI.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
constexpr int RET_NO_DRAW_LEFT = 4; // a result of BarrierCardDrawn

const std::vector<int> &getBarriersInSerie(int serie)
{
	// Static because the function returns a reference, which must stay valid after the call for an
	// unknown series too.
	static const std::vector<int> NONE;
	const BarrierSeriesRow *row = the<BarrierSeriesCfg>().get(serie);
	return row ? row->barrier_list : NONE;
}
}

void Campaign::start()
{
	the<Screens>().registerScreen<DungeonEntryUI>();
	the<Screens>().registerScreen<DungeonResultUI>();
	the<Screens>().registerScreen<DungeonDrawUI>();
	the<Screens>().registerScreen<DungeonFailUI>();
	the<Screens>().registerScreen<DungeonSweepUI>();
	the<Screens>().registerScreen<EliteDungeonUI>();
	the<Screens>().registerScreen<ExpDungeonUI>();

	// The pictures of the chapter map are loaded ahead of time in a town, and dropped in other
	// scenes.
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		if(the<Game>().isTown())
			DungeonEntryUI::preload_bg();
		else
			DungeonEntryUI::clear_preload_bg();
	});

	subscribeToBarrierMessages();
	subscribeToRewardMessages();
	the<CampaignSweep>().start();
	the<BarrierReturn>().start();
}

void Campaign::subscribeToBarrierMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<CampaignChapters>([this](const CampaignChapters &message) { onChaptersReceived(message); });

	socket.on<BarrierWon>([this](const BarrierWon &reply) {
		DATA_BARRIER_INFO *barrier = findBarrier(reply.barrier_id);
		if(barrier && reply.ret == 0)
			barrier->evaluation = reply.evaluation;
		else
			cclog("barrier %d wasn't marked as passed: ret %d", reply.barrier_id, reply.ret);
	});

	socket.on<EliteBarrierEntriesChanged>([this](const EliteBarrierEntriesChanged &message) {
		// The count is limited to 0..255, so 300 is stored as 255 and -1 as 0.
		if(DATA_BARRIER_INFO *barrier = findBarrier(message.barrier_id))
			barrier->remain_times = std::clamp<int>(message.remain_times, 0, UINT8_MAX);
		the<Event>().Trigger(ON_ELITEDUN_SWEEP_TIME_CHANGE);
	});

	socket.on<EliteBarrierEntriesBought>([this](const EliteBarrierEntriesBought &reply) {
		if(!reportResult(reply))
			return;
		// Only the cost is stored here; remain_times changes through EliteBarrierEntriesChanged.
		if(DATA_BARRIER_INFO *barrier = findBarrier(reply.barrier_id))
			barrier->buy_times_cost = reply.buy_times_cost;
		showMsg(text("dungeon.scmd_12514_ret_0"));
	});

	socket.on<BarrierUnlocked>([this](const BarrierUnlocked &message) {
		// Other types are ignored. If several elite barriers are unlocked before the flag is
		// reset, only the last one is remembered.
		if(getDungeonType(message.barrier_id) != DungeonType::eElite)
			return;
		isNewBarrierUnseen = true;
		openedBarrier = message.barrier_id;
	});
}

void Campaign::subscribeToRewardMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BarrierBossRewardClaimed>([this](const BarrierBossRewardClaimed &reply) {
		const BarrierRow *row = the<BarrierCfg>().get(reply.barrier_id);
		// reportResult() stands first, so that it runs for every reply, even if the table has no
		// row for the barrier.
		if(!reportResult(reply) || !row)
			return;
		showRewardMsg(row->boss_reward);
		if(DATA_BARRIER_INFO *barrier = findBarrier(reply.barrier_id))
			barrier->boss_reward_flag = 1;
		the<Event>().Trigger(ON_BARRIER_INFO_CHANGE, reply.barrier_id);
	});

	socket.on<ChapterStarRewardClaimed>([this](const ChapterStarRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.rewards);
		// The message and the event don't depend on the chapter being known here. In a known
		// chapter, a missing box is created without rewards and marked as taken.
		const auto chapter = chapters.find(reply.chapter_id);
		if(chapter != chapters.end())
			chapter->second.boxes[reply.star].taken = true;
		the<Event>().Trigger(ON_CHAPTER_INFO_CHANGE);
	});

	socket.on<BarrierCardDrawn>([](const BarrierCardDrawn &reply) {
		// Tested before reportResult(), so that this result leads to an event instead. Other
		// failures trigger no event here.
		if(reply.ret == RET_NO_DRAW_LEFT)
			the<Event>().Trigger(ON_DRAW_BARRIER_CARD_FAILED);
		else if(reportResult(reply))
			the<Event>().Trigger(ON_DRAW_BARRIER_CARD_RESULT, reply.is_free != 0, reply.position, reply.reward_items);
	});

	socket.on<FreeBarrierCardsDrawn>([](const FreeBarrierCardsDrawn &reply) {
		// Sends one event per card, in the same form as for a single free draw, so listeners need
		// no separate case.
		for(auto &card : reply.datas)
			the<Event>().Trigger(ON_DRAW_BARRIER_CARD_RESULT, true, card.position, card.reward_items);
	});

	socket.on<BarrierSeriesRewardClaimed>([this](const BarrierSeriesRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		if(const BarrierSeriesRow *row = the<BarrierSeriesCfg>().get(reply.serie_id))
			showRewardMsg(rewardsStrToRewardItems(row->reward));
		// The series counts as taken even if the table has no row for it; then only the reward
		// message is left out.
		takenSeries.insert(reply.serie_id);
		the<Event>().Trigger(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, reply.serie_id);
	});
}

// Chapters that are not in the message stay as they were.
void Campaign::onChaptersReceived(const CampaignChapters &message)
{
	// Each chapter is built anew and replaces the stored one as a whole, so barriers and boxes
	// that its new record leaves out disappear.
	for(auto &info : message.chapter_infos) {
		Chapter chapter;
		for(auto &barrier : info.barrier_infos)
			chapter.barrier_infos[barrier.barrier_id] = barrier;
		for(auto &state : info.reward_states)
			chapter.boxes[state.star] = {state.reward_flag == 1, state.rewards};
		chapters[info.id] = std::move(chapter);
	}
	// Unlike the chapters, this set is replaced completely, so each message has to list all series
	// rewards taken so far.
	takenSeries = {message.series_reward_token.begin(), message.series_reward_token.end()};
}

// ---------------------------------------------------------------- open barriers and their stars

const Campaign::Chapter *Campaign::getChapterInfo(int chapter) const
{
	return findRow(chapters, chapter);
}

const DATA_BARRIER_INFO *Campaign::getBarrierInfo(int chapter, int barrier) const
{
	const Chapter *info = getChapterInfo(chapter);
	return info ? findRow(info->barrier_infos, barrier) : nullptr;
}

const DATA_BARRIER_INFO *Campaign::getBarrierInfo(int barrier) const
{
	// The table supplies the chapter, so a barrier without a row gives null even if the server has
	// reported it.
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	return row ? getBarrierInfo(row->chapter_id, barrier) : nullptr;
}

int Campaign::getDungeonType(int barrier)
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	const ChapterRow *chapter = row ? the<ChapterCfg>().get(row->chapter_id) : nullptr;
	return chapter ? chapter->type : 0;
}

// Finds a record that the message handlers can change in place. The pointer leads into `chapters`
// and becomes invalid when onChaptersReceived() replaces that chapter, so it must not be kept.
DATA_BARRIER_INFO *Campaign::findBarrier(int barrier)
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	const auto chapter = row ? chapters.find(row->chapter_id) : chapters.end();
	if(chapter == chapters.end())
		return nullptr;
	auto &barriers = chapter->second.barrier_infos;
	const auto info = barriers.find(barrier);
	return info == barriers.end() ? nullptr : &info->second;
}

// One open barrier is enough. Barriers without a record count as closed, so an unknown or empty
// series gives false.
bool Campaign::is_serie_enable(int serie) const
{
	const auto &barriers = getBarriersInSerie(serie);
	return std::any_of(barriers.begin(), barriers.end(), [&](int barrier) {
		const auto *info = getBarrierInfo(barrier);
		return info && info->enable == 1;
	});
}

// Searches for a barrier that is closed or not passed. Barriers without a record are passed over,
// so the result is also true for an unknown series or one without any records; is_serie_enable()
// is false for those.
bool Campaign::is_serie_finished(int serie) const
{
	const auto &barriers = getBarriersInSerie(serie);
	return std::none_of(barriers.begin(), barriers.end(), [&](int barrier) {
		const auto *info = getBarrierInfo(barrier);
		return info && (info->enable == 0 || info->evaluation == DungeonEvaluation::eNotPass);
	});
}

// A single record with another evaluation makes this false, while missing records don't count, as
// in is_serie_finished().
bool Campaign::is_serie_firstgrade(int serie) const
{
	const auto &barriers = getBarriersInSerie(serie);
	return std::none_of(barriers.begin(), barriers.end(), [&](int barrier) {
		const auto *info = getBarrierInfo(barrier);
		return info && info->evaluation != DungeonEvaluation::eFirstGrade;
	});
}

int Campaign::get_serie_star_num(int serie) const
{
	int stars = 0;
	// Evaluations of 3 and 2 and a barrier without a record add up to 5 stars.
	for(int barrier : getBarriersInSerie(serie))
		if(const auto *info = getBarrierInfo(barrier))
			stars += info->evaluation;
	return stars;
}

int Campaign::get_chapter_star_num(int chapter) const
{
	int stars = 0;
	// Goes through the barriers in the table, so a server record without a row adds no stars.
	for(auto &[order, row] : the<BarrierCfg>().getBarriersInChapter(chapter))
		if(const auto *info = getBarrierInfo(chapter, row->id))
			stars += info->evaluation;
	return stars;
}

const Campaign::Chapter::Box *Campaign::findBox(int chapter, int star) const
{
	const Chapter *info = getChapterInfo(chapter);
	return info ? findRow(info->boxes, star) : nullptr;
}

bool Campaign::is_chapter_star_reward_token(int chapter, int star) const
{
	// A box counts as not taken if it or its chapter is unknown.
	const auto *box = findBox(chapter, star);
	return box && box->taken;
}

RewardItems Campaign::getBoxRewards(int chapter, int star) const
{
	const auto *box = findBox(chapter, star);
	return box ? box->rewards : RewardItems();
}

// ---------------------------------------------------------------- requests

void Campaign::takeChapterStarReward(int chapter, int star)
{
	// The box is only marked as taken when ChapterStarRewardClaimed arrives. The cast keeps 8
	// bits, so `star` must not exceed 255.
	the<GameSocket>().sendUnlessRepeated(ClaimChapterStarReward{chapter, uint8_t(star)});
}

void Campaign::takeSerieReward(int serie)
{
	the<GameSocket>().sendUnlessRepeated(ClaimBarrierSeriesReward{serie});
}

void Campaign::buy_elite_dungeon_times(int barrier)
{
	the<GameSocket>().sendUnlessRepeated(BuyEliteBarrierEntries{barrier});
}

void Campaign::freeDrawBarrierCard(int position)
{
	// The first field selects the kind of draw: 1 for a free card, 0 for a gold one.
	the<GameSocket>().sendUnlessRepeated(DrawBarrierCard{1, uint8_t(position)});
}

void Campaign::goldDrawBarrierCard(int position)
{
	the<GameSocket>().sendUnlessRepeated(DrawBarrierCard{0, uint8_t(position)});
}

void Campaign::autoDrawBarrierCard()
{
	// No position is sent, because here the server chooses the cards.
	the<GameSocket>().send(DrawFreeBarrierCards{});
}
