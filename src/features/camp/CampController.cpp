/*
 * Keeps the client's copy of the barracks and exchanges messages with the server about it. start()
 * registers the screens and the message handlers. The request methods only send; stored data
 * changes when a reply or an unasked message arrives, and the handlers then trigger events on
 * which the screens redraw. Handlers that use reportResult() stop when it returns false, so a
 * failed request leaves the data as it was. The badge in town depends on the same data through
 * needsAttention().
 */
#include "features/camp/CampController.h"
#include "config/tables/CampCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/camp/CampAboutUI.h"
#include "features/camp/CampBankUI.h"
#include "features/camp/CampBusinessUI.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampInvestUI.h"
#include "features/camp/CampManagerUI.h"
#include "features/camp/CampRules.h"
#include "features/camp/CampUI.h"
#include "features/camp/CampUpgradeUI.h"
#include "features/campwar/CampWarController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include <utility>

namespace {
// The argument types are taken from the event alone. Without type_identity_t, a plain
// DATA_CAMP_FACILITY passed to an event that declares a const reference would give two different
// deductions and not compile.
template <class... Args> void triggerEvent(EventName<Args...> event, std::type_identity_t<Args>... args)
{
	the<Event>().Trigger(event, args...);
}

// Plays one effect for each coin entry with a positive amount and ignores other rewards, which
// showRewards() lists.
void showIncomeEffect(const RewardItems &rewards)
{
	for(const RewardItem &item : rewards)
		if(item.type == RewardType::eCoin && item.num > 0)
			CampUI::incomeEffect(item.num);
}

void showRewards(const RewardItems &rewards)
{
	if(!rewards.empty())
		showRewardMsg(rewards, {.guildTech = true});
}
}

void CampController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<CampUI>();
	screens.registerScreen<CampBankUI>();
	screens.registerScreen<CampManagerUI>();
	screens.registerScreen<CampBusinessUI>();
	screens.registerScreen<CampUpgradeUI>();
	screens.registerScreen<CampAboutUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Camp, {.isIconMarked = [this] { return needsAttention(); }});
	subscribeToVisitorMessages();
	subscribeToFacilityMessages();
	subscribeToMerchantMessages();
	subscribeToManagerMessages();
	subscribeToBankMessages();
}

// The icon is marked for waiting visitors, the manager's uncollected rewards, an unused free trade
// at the bank, or news of the camp war. The handlers here that change one of the first three
// trigger ON_CHECK_NOTICE_UPDATE afterwards; a new one has to do the same, or the mark may stay
// out of date.
bool CampController::needsAttention() const
{
	const auto &war = the<CampWarController>();
	return waitingVisitors > 0 || has_management_rewards() || !exchange_times || war.has_rewards() ||
		   war.has_unread_report();
}

// ---------------------------------------------------------------- messages from the server

void CampController::subscribeToVisitorMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BarracksState>([this](const BarracksState &camp) { storeCampInfo(camp); });
	socket.on<BarracksVisitorLeft>([this](const BarracksVisitorLeft &reply) {
		if(reportResult(reply))
			onVisitorLeft(reply);
	});
	socket.on<BarracksVisitorsArrived>([this](const BarracksVisitorsArrived &message) { onVisitorsArrived(message); });

	// The reply only gives the number of new visitors. Their data is stored by onVisitorsArrived()
	// or storeCampInfo().
	socket.on<BarracksVisitorsCalled>([](const BarracksVisitorsCalled &reply) {
		if(!reportResult(reply))
			return;
		triggerEvent(ON_CAMP_GENERAL_INFO_UPDATE);
		showMsg(text("camp.refresh_visitor_use_gold_success", reply.new_visitor_num));
	});
	socket.on<BarracksVisitorCount>([this](const BarracksVisitorCount &message) {
		waitingVisitors = message.visitor_num;
		triggerEvent(ON_CHECK_NOTICE_UPDATE);
	});
}

void CampController::onVisitorsArrived(const BarracksVisitorsArrived &message)
{
	nextVisitors = TimeLeft(message.next_refresh_time);
	// Stored before the events, so that listeners can already find the newcomers by id. A visitor
	// with a known id replaces the old entry.
	for(const DATA_CAMP_VISITOR &visitor : message.visitors)
		visitors[visitor.id] = visitor;
	triggerEvent(ON_CAMP_GENERAL_INFO_UPDATE);
	triggerEvent(ON_CAMP_VISITOR_ARRIVE, message.visitors);

	waitingVisitors += message.visitors.size(); // counted for the badge in town
	triggerEvent(ON_CHECK_NOTICE_UPDATE);
}

void CampController::storeCampInfo(const BarracksState &camp)
{
	// A refused request keeps the old data and is reported to Screens by its command number.
	if(camp.ret != 0)
		return the<Screens>().onRequestRefused(BarracksState::command.number);
	level = camp.camp_lv;
	exp = camp.camp_exp;
	nextVisitors = TimeLeft(camp.next_refresh_time);
	automatic = camp.is_auto == 1;

	// The message holds the whole state, so entries it no longer contains must go. Clearing also
	// invalidates pointers from findFacility() and get_visitor_by_id(), which therefore mustn't be
	// kept from one message to the next.
	facilities.clear();
	for(const DATA_CAMP_FACILITY &facility : camp.facilities)
		facilities[facility.type][facility.id] = facility;

	visitors.clear();
	for(const DATA_CAMP_VISITOR &visitor : camp.visitors)
		visitors[visitor.id] = visitor;
}

// Also called for soldiers and merchants, whom the server sends away without a request by the player.
void CampController::onVisitorLeft(const BarracksVisitorLeft &reply)
{
	// Has to run before `exp` is overwritten, as it looks at the experience before this visitor.
	// If the next level needs 50 points, the event is triggered at 49 but not at 48. At the
	// highest level there is no next row and nothing is triggered.
	const CampLevelRow *nextLevel = getLevelRow(1);
	const bool wasOnePointMissing = nextLevel && exp == nextLevel->exp - 1;
	if(wasOnePointMissing)
		triggerEvent(SHOW_CAMP_UPGRADE_NPC);

	exp = reply.camp_exp;
	// While a manager runs the barracks, visitors leave without the player's doing, so neither the
	// coin effect nor the reward message interrupts. The event below is still triggered.
	if(!automatic) {
		showIncomeEffect(reply.rewards);
		showRewards(reply.rewards);
	}
	// The visitor is still in `visitors` at this point, so listeners can look it up;
	// remove_visitor() is what takes it out.
	triggerEvent(ON_CAMP_VISITOR_ASSIGNED_SUCCESS, reply);

	// Updates the badge in town, since the manager also sends visitors away while the player is there.
	waitingVisitors = std::max(0, waitingVisitors - 1);
	triggerEvent(ON_CHECK_NOTICE_UPDATE);
}

void CampController::subscribeToFacilityMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BarracksWorkFinished>([this](const BarracksWorkFinished &message) { onWorkFinished(message); });
	socket.on<BarracksFacilityCleaned>([this](const BarracksFacilityCleaned &reply) {
		if(reportResult(reply))
			onFacilityCleaned(reply);
	});
	socket.on<BarracksUpgraded>([this](const BarracksUpgraded &reply) {
		if(reportResult(reply))
			onLevelUp(reply);
	});
	socket.on<BarracksFacilityUnlocked>([this](const BarracksFacilityUnlocked &reply) {
		if(reportResult(reply))
			onFacilityOpened(reply.facility_info);
	});
}

void CampController::onWorkFinished(const BarracksWorkFinished &message)
{
	// Without any stored facility of this type, for instance before the barracks' data has been
	// loaded, the message is dropped silently. An unknown id within a known type is logged as an
	// error.
	if(!get_facilities_by_type(message.type))
		return;
	DATA_CAMP_FACILITY *facility = findFacility(message.type, message.id);
	if(!facility)
		return ccerr("handle 45003, no facility info for type %d, id %d", message.type, message.id);

	// Finished work leaves the facility waiting to be cleaned; onFacilityCleaned() puts it back to
	// normal.
	facility->cd = 0;
	facility->state = FacilityState::CAMP_FACILITY_STATE_CLEAN_REQUIRED;
	triggerEvent(ON_CAMP_FACILITY_INFO_UPDATE, *facility, CANT_OPEN);
	showIncomeEffect(message.rewards);
}

void CampController::onFacilityCleaned(const BarracksFacilityCleaned &reply)
{
	DATA_CAMP_FACILITY *facility = findFacility(reply.type, reply.id);
	if(!facility)
		return;
	facility->state = FacilityState::CAMP_FACILITY_STATE_NORMAL;
	triggerEvent(ON_CAMP_FACILITY_INFO_UPDATE, *facility, CANT_OPEN);
	showIncomeEffect(reply.rewards);
	showRewards(reply.rewards);
}

void CampController::onLevelUp(const BarracksUpgraded &reply)
{
	// The facilities in the reply are those the player may open next, hence CAN_OPEN.
	for(const DATA_CAMP_FACILITY &facility : reply.facilities) {
		facilities[facility.type][facility.id] = facility;
		triggerEvent(ON_CAMP_FACILITY_INFO_UPDATE, facility, CAN_OPEN);
	}
	// The new level is counted here and not read from the reply: level 4 becomes 5 with 0
	// experience. Both values change before the general events, whose listeners read them.
	exp = 0;
	level++;
	triggerEvent(ON_CAMP_GENERAL_INFO_UPDATE);
	triggerEvent(ON_CAMP_UPGRADE_SUCCESS);
}

void CampController::onFacilityOpened(const DATA_CAMP_FACILITY &opened)
{
	facilities[opened.type][opened.id] = opened;
	CampUI::showFacilityActivateSuccessEffect(opened.type, opened.id, [&] {
		triggerEvent(ON_CAMP_FACILITY_INFO_UPDATE, opened, CANT_OPEN);
		// Facilities of a type open in the order of their ids: opening number 2 offers number 3.
		// After the last one findFacility() returns null and nothing more is offered.
		if(const DATA_CAMP_FACILITY *nextFacility = findFacility(opened.type, opened.id + 1))
			triggerEvent(ON_CAMP_FACILITY_INFO_UPDATE, *nextFacility, CAN_OPEN);
		showMsg(text("camp.activate_facility_success"));
	});
}

void CampController::subscribeToMerchantMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BarracksDicePlayed>([](const BarracksDicePlayed &reply) {
		if(reportResult(reply))
			triggerEvent(ON_CAMP_GAMBLE_RESULT, reply);
	});

	socket.on<BarracksInvestmentMade>([](const BarracksInvestmentMade &reply) {
		if(reportResult(reply))
			showMsg(text("camp.invest_success"));
	});
	socket.on<BarracksProfitClaimed>([](const BarracksProfitClaimed &reply) {
		if(!reportResult(reply) || reply.rewards.empty())
			return;
		showIncomeEffect(reply.rewards);
		showMsg(text("camp.get_invest_success", formatRewardList(reply.rewards, " × ")));
	});
	socket.on<BarracksInvestment>([](const BarracksInvestment &terms) {
		if(CampUI::getBuiltInstance()) // the player may have left the barracks
			CampInvestUI::showDlg(terms);
	});

	socket.on<BarracksGoods>([this](const BarracksGoods &message) {
		goods = message.goods_list;
		// Replaces the old set, so purchases from an earlier stock no longer count as bought.
		bought = {message.bought_list.begin(), message.bought_list.end()};
		triggerEvent(ON_CAMP_BUSINESS_GOODS_REFRESH);
	});
	socket.on<BarracksGoodsBought>([this](const BarracksGoodsBought &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("camp.buy_business_goods_success"));
		// Recorded here so that the button changes without asking for the whole stock again.
		bought.insert(reply.id);
		triggerEvent(ON_CAMP_BUSINESS_GOODS_REFRESH);
	});
}

void CampController::subscribeToManagerMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BarracksManagerEmployed>([this](const BarracksManagerEmployed &reply) {
		if(!reportResult(reply))
			return;
		// Only is_auto() changes at once; hasManager() and the time left wait for the next
		// BarracksManagerReport.
		automatic = true;
		CampManagerUI::employ_manager_success();
		triggerEvent(ON_CAMP_NPC_STATE_CHANGE);
	});
	socket.on<BarracksManagerReport>([this](const BarracksManagerReport &message) { storeManagerInfo(message); });
	socket.on<BarracksManagerRewardsClaimed>([this](const BarracksManagerRewardsClaimed &reply) {
		if(reportResult(reply))
			onManagementRewardsTaken(reply);
	});
}

void CampController::storeManagerInfo(const BarracksManagerReport &message)
{
	// In this message 1 means that a manager is employed, unlike in BarracksState, where any value
	// but 0 is a refusal.
	employed = message.ret == 1;
	managerLeaves = TimeLeft(message.left_time);

	// Read before the report is replaced, to compare old and new. Going from no entries to three
	// triggers the events; going from three to four doesn't, since the sign and the badge stay the
	// same.
	const bool hadRewards = has_management_rewards();
	managementInfo = message.management_info;
	managementRewards = message.rewards_by_type;
	if(has_management_rewards() == hadRewards)
		return;
	triggerEvent(ON_CAMP_NPC_STATE_CHANGE); // the manager's sign shows whether there are rewards to collect
	triggerEvent(ON_CHECK_NOTICE_UPDATE);
}

void CampController::onManagementRewardsTaken(const BarracksManagerRewardsClaimed &reply)
{
	showIncomeEffect(reply.rewards);
	exp = reply.camp_exp;
	triggerEvent(ON_CAMP_GENERAL_INFO_UPDATE);
	// Without rewards the stored report is kept, so has_management_rewards() and the manager's
	// sign don't change.
	if(reply.rewards.empty())
		return;

	showRewards(reply.rewards);
	// Both lists are emptied before the events, because listeners ask has_management_rewards(),
	// which looks at `managementInfo`.
	managementInfo.clear();
	managementRewards.clear();
	triggerEvent(ON_CAMP_NPC_STATE_CHANGE);
	triggerEvent(ON_CHECK_NOTICE_UPDATE);
}

void CampController::subscribeToBankMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BankExchangeCount>([this](const BankExchangeCount &reply) {
		// The bank asks for this count each time it pulls its data, so an unchanged number
		// triggers nothing. The count starts at 0: a first reply of 0 is silent, a first reply of
		// 3 updates the sign and the badge.
		const bool hasChanged = exchange_times != reply.exchange_times;
		exchange_times = reply.exchange_times;
		if(!hasChanged)
			return;
		triggerEvent(ON_CAMP_NPC_STATE_CHANGE); // the free trade has been used, or a new day brings another
		triggerEvent(ON_CHECK_NOTICE_UPDATE);
	});

	socket.on<GoldExchangedAtBank>([this](const GoldExchangedAtBank &reply) {
		if(!reportResult(reply))
			return;
		// Must come before the events: the bank works out the next price from this count and would
		// otherwise offer the price just paid again.
		exchange_times++;
		triggerEvent(ON_CAMP_EXCHANGE_INFO_UPDATE, reply);
		triggerEvent(ON_CAMP_NPC_STATE_CHANGE);
		triggerEvent(ON_CHECK_NOTICE_UPDATE);
	});
}

// ---------------------------------------------------------------- stored data

const CampLevelRow *CampController::getLevelRow(int levelsAbove) const
{
	return the<CampCfg>().get_base_camp_by_lv(level + levelsAbove);
}

const DATA_CAMP_VISITOR *CampController::get_visitor_by_id(int id) const
{
	const auto it = visitors.find(id);
	return it == visitors.end() ? nullptr : &it->second;
}

const CampController::Facilities *CampController::get_facilities_by_type(int type) const
{
	const auto it = facilities.find(type);
	return it == facilities.end() ? nullptr : &it->second;
}

// Uses find() because operator[] would add an empty entry on a miss, and get_facilities_by_type()
// would then no longer return null for that type.
DATA_CAMP_FACILITY *CampController::findFacility(int type, int id)
{
	const auto facilitiesOfType = facilities.find(type);
	if(facilitiesOfType == facilities.end())
		return nullptr;
	const auto it = facilitiesOfType->second.find(id);
	return it == facilitiesOfType->second.end() ? nullptr : &it->second;
}

// ---------------------------------------------------------------- requests

void CampController::query_camp_info()
{
	send(RequestBarracksState{});
}

void CampController::query_camp_visitor_num()
{
	send(RequestBarracksVisitorCount{});
}

void CampController::assign_visitor(int visitor)
{
	// The message carries the id in one byte, as do the other requests with an id below. Ids must
	// stay within 0 to 255, since 256 would turn into 0.
	sendUnlessRepeated(AssignBarracksVisitor{uint8_t(visitor)});
}

void CampController::refresh_visitors_by_gold()
{
	// Calling visitors costs gold, so a repeated tap mustn't send a second request.
	sendUnlessRepeated(CallBarracksVisitors{});
}

void CampController::clean_camp_facility(FacilityType::Value type, int id)
{
	// Sent without the check for repeats, so that several facilities can be cleaned in quick
	// succession.
	send(CleanBarracksFacility{type, uint8_t(id)});
}

void CampController::activate_facility(FacilityType::Value type, int id)
{
	sendUnlessRepeated(UnlockBarracksFacility{type, uint8_t(id)});
}

void CampController::upgrade_camp()
{
	sendUnlessRepeated(UpgradeBarracks{});
}

void CampController::gamble(int visitor, int select)
{
	send(PlayBarracksDice{uint8_t(visitor), uint8_t(select)});
}

void CampController::query_visitor_investment(int visitor)
{
	// A second reply would open the offer again after the player's choice.
	sendUnlessRepeated(RequestBarracksInvestment{uint8_t(visitor)});
}

void CampController::invest(int visitor)
{
	sendUnlessRepeated(MakeBarracksInvestment{uint8_t(visitor)});
}

void CampController::get_investment_income(int visitor)
{
	sendUnlessRepeated(ClaimBarracksProfit{uint8_t(visitor)});
}

void CampController::query_manager_info()
{
	send(RequestBarracksManagerReport{});
}

void CampController::employ_manager()
{
	sendUnlessRepeated(EmployBarracksManager{});
}

void CampController::take_management_rewards()
{
	sendUnlessRepeated(ClaimBarracksManagerRewards{});
}

void CampController::query_business_goods_info()
{
	send(RequestBarracksGoods{});
}

void CampController::buy_business_good(int id)
{
	sendUnlessRepeated(BuyBarracksGoods{uint8_t(id)});
}

void CampController::query_exchange_info()
{
	send(RequestBankExchangeCount{});
}

void CampController::exchange()
{
	sendUnlessRepeated(ExchangeGoldAtBank{});
}

CampController &camp()
{
	return the<CampController>();
}
