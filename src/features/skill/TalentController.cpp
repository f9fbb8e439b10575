/*
 * Keeps the last state that the server sent for each talent point and answers questions about
 * price, order and whether a point can be activated. The handlers registered in start() store a
 * point before they announce it, so listeners read its new state. Opening the tree takes two
 * requests: first for the activatable point, then for the page that contains it. Points are stored
 * even while the skill screen doesn't exist.
 */
#include "features/skill/TalentController.h"
#include "config/tables/TalentCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "features/role/RoleController.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/skill/TalentPages.h"
#include "net/GameSocket.h"
#include "ui/Replies.h"
#include "ui/SuccessEffect.h"

namespace {
// Pairs compare coins first, and experience only breaks a tie: (100, 80) is cheaper than (200, 0),
// and (100, 50) is cheaper than (100, 80).
auto getPrice(const TalentRow &row)
{
	return std::pair(row.need_coin, row.need_experience);
}

TalentPages *findTalentPages()
{
	TalentAndSkillUI *screen = TalentAndSkillUI::getBuiltInstance();
	return screen ? screen->getTalentPages() : nullptr;
}
}

void TalentController::start()
{
	auto &socket = the<GameSocket>();

	socket.on<ActivatableTalent>([this](const ActivatableTalent &reply) {
		const TalentRow *row = the<TalentCfg>().get(reply.id);
		if(row && waitsForFirstPage)
			query_talent(row->level);
	});

	socket.on<TalentList>([this](const TalentList &reply) { onPageReceived(reply); });

	socket.on<TalentActivated>([this](const TalentActivated &reply) { onPointActivated(reply); });
}

void TalentController::getActivatableTalentPointInfo()
{
	// The reply handlers look up rows in this table, so it has to be filled before the first reply
	// arrives.
	if(the<TalentCfg>().all().empty())
		the<TalentCfg>().load();
	waitsForFirstPage = true;
	the<GameSocket>().send(RequestActivatableTalent{});
}

void TalentController::query_talent(int page)
{
	the<GameSocket>().send(RequestTalents{page});
}

void TalentController::activate_talent(int id)
{
	the<GameSocket>().sendUnlessRepeated(ActivateTalent{id});
}

bool TalentController::storePoint(const DATA_TALENT_INFO &info)
{
	const TalentRow *row = the<TalentCfg>().get(info.id);
	if(!row) {
		ccwarn("[Talent]: no talent point %d", info.id);
		return false;
	}
	points[info.id] = {row, info.state};
	return true;
}

void TalentController::onPageReceived(const TalentList &reply)
{
	std::vector<int> pointIds;
	for(auto &info : reply.talent_infos) {
		if(storePoint(info))
			pointIds.push_back(info.id);
	}
	TalentPages *talentPages = findTalentPages();
	// Without a screen the points stay stored and waitsForFirstPage stays set, so a later page can
	// still become the first one.
	if(!talentPages || pointIds.empty())
		return;

	talentPages->createTalentPointContent(reply.level, pointIds);
	// The page exists by now, so preloadContent requests only its neighbours. Clearing the flag
	// keeps their replies from changing the current page.
	if(waitsForFirstPage) {
		waitsForFirstPage = false;
		talentPages->setPage(reply.level);
		talentPages->preloadContent();
	}
	the<Event>().Trigger(ON_TALENT_POINT_INFO_UPDATE);
}

void TalentController::onPointActivated(const TalentActivated &reply)
{
	if(!reportResult(reply) || !storePoint({reply.id, TalentPoint::ACTIVATED}))
		return;
	playSuccessAnimation("activate_success", 0);
	the<Event>().Trigger(ON_TALENT_POINT_STATE_CHANGE, reply.id, int(TalentPoint::ACTIVATED));

	// Of the other points that have changed, announce only the cheapest, which is then selected.
	const TalentPoint *cheapestPoint = nullptr;
	for(auto &info : reply.affect_list) {
		if(!storePoint(info))
			continue;
		// A std::map doesn't move its entries, so cheapestPoint stays valid while later points are
		// added.
		const TalentPoint &point = points[info.id];
		if(!cheapestPoint || getPrice(*point.row) < getPrice(*cheapestPoint->row))
			cheapestPoint = &point;
	}
	if(cheapestPoint)
		the<Event>().Trigger(ON_TALENT_POINT_STATE_CHANGE, cheapestPoint->row->id, cheapestPoint->state);
}

const TalentPoint *TalentController::getTalentPointInfoByID(int id) const
{
	const auto it = points.find(id);
	return it == points.end() ? nullptr : &it->second;
}

const TalentPoint *TalentController::getFirstMainPointByLevel(int page) const
{
	for(auto &[id, point] : points) {
		if(point.row->level == page && point.row->trunk_value == 1)
			return &point;
	}
	return nullptr;
}

std::vector<int> TalentController::getBranchPoints(int id) const
{
	const TalentPoint *givenPoint = getTalentPointInfoByID(id);
	if(!givenPoint)
		return {};

	std::vector<int> ids;
	for(auto &[otherId, point] : points) {
		const bool hasSameTrunkPoint =
			point.row->level == givenPoint->row->level && point.row->trunk_value == givenPoint->row->trunk_value;
		if(hasSameTrunkPoint && point.row->branch_value)
			ids.push_back(otherId);
	}
	// The ids are in ascending order so far, and a stable sort keeps that order among points of
	// equal price.
	std::stable_sort(ids.begin(), ids.end(),
					 [&](int a, int b) { return getPrice(*points.at(a).row) < getPrice(*points.at(b).row); });
	return ids;
}

// Names just the first resource that falls short, in the order level, coins, experience. Having
// exactly the required amount is enough. A point that is unknown or not activatable gets a result
// that names no resource.
SkillCheck TalentController::check_if_talent_can_activate(int id) const
{
	const TalentPoint *point = getTalentPointInfoByID(id);
	if(!point || point->state != TalentPoint::ACTIVATABLE)
		return {};
	const auto &role = the<RoleController>();
	if(point->row->required_lv > role.get_lv())
		return {false, LackOfResType::eLevel};
	if(point->row->need_coin > role.get_coin())
		return {false, LackOfResType::eCoin};
	if(point->row->need_experience > role.get_experience())
		return {false, LackOfResType::eExperience};
	return {true};
}

bool TalentController::any_talent_can_activate() const
{
	return std::any_of(points.begin(), points.end(),
					   [&](auto &entry) { return check_if_talent_can_activate(entry.first).isPossible; });
}
