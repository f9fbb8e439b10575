#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_45.h"
#include <map>
#include <set>

struct CampLevelRow;

// The barracks: visitors, fields and stables, the manager, and the bank. Each screen shows the data stored here, and
// requests new data when it opens.
class CampController {
public:
	using Facilities = std::map<int, DATA_CAMP_FACILITY>; // facilities of one type, by id

	void start();

	void query_camp_info();
	void query_camp_visitor_num();
	void assign_visitor(int visitor); // sends a visitor to work in a field or stable, or away
	void refresh_visitors_by_gold();
	void clean_camp_facility(FacilityType::Value type, int id);
	void activate_facility(FacilityType::Value type, int id);
	void upgrade_camp();
	void gamble(int visitor, int select);
	void query_visitor_investment(int visitor);
	void invest(int visitor);
	void get_investment_income(int visitor);
	void query_manager_info();
	void employ_manager();
	void take_management_rewards();
	void query_business_goods_info();
	void buy_business_good(int id);
	void query_exchange_info();
	void exchange(); // ignored during another trade, since the price changes

	int get_camp_lv() const { return level; }
	int get_camp_exp() const { return exp; }
	// The row of the barracks' level plus `levelsAbove`; null if there is none.
	const CampLevelRow *getLevelRow(int levelsAbove = 0) const;
	TimeLeft get_next_refresh_time() const { return nextVisitors; }

	const std::map<int, DATA_CAMP_VISITOR> &get_visitors() const { return visitors; }
	const DATA_CAMP_VISITOR *get_visitor_by_id(int id) const; // null if the visitor has left
	void remove_visitor(int id) { visitors.erase(id); }
	// The server's last count of waiting visitors, updated when visitors come or go.
	int get_camp_visitor_num() const { return waitingVisitors; }

	const Facilities *get_facilities_by_type(int type) const; // null if there are none of this type
	DATA_CAMP_FACILITY *findFacility(int type, int id); // null if it doesn't exist

	// Whether a manager runs the barracks. `is_auto` is updated when the barracks' data arrives or the player hires a
	// manager, `hasManager` when the manager's data arrives.
	bool is_auto() const { return automatic; }
	bool hasManager() const { return employed; }
	TimeLeft get_manager_left_time() const { return managerLeaves; }
	const auto &get_management_info() const { return managementInfo; }
	const auto &get_management_rewards_by_type() const { return managementRewards; }
	bool has_management_rewards() const { return !managementInfo.empty(); }

	const std::vector<uint8_t> &get_business_goods() const { return goods; }
	const std::set<int> &get_bgoods_bought_list() const { return bought; }
	int get_exchange_times() const { return exchange_times; } // number of trades today

	// Whether to spend gold without asking again. Kept until the game is closed.
	bool refreshNotPrompt = false, activateNotPrompt = false;

private:
	void subscribeToVisitorMessages();
	void subscribeToFacilityMessages();
	void subscribeToMerchantMessages();
	void subscribeToManagerMessages();
	void subscribeToBankMessages();
	void storeCampInfo(const BarracksState &camp);
	void onVisitorsArrived(const BarracksVisitorsArrived &message);
	void onVisitorLeft(const BarracksVisitorLeft &reply);
	void onWorkFinished(const BarracksWorkFinished &message);
	void onFacilityCleaned(const BarracksFacilityCleaned &reply);
	void onLevelUp(const BarracksUpgraded &reply);
	void onFacilityOpened(const DATA_CAMP_FACILITY &opened);
	void storeManagerInfo(const BarracksManagerReport &message);
	void onManagementRewardsTaken(const BarracksManagerRewardsClaimed &reply);
	bool needsAttention() const;

	int level = 0, exp = 0, waitingVisitors = 0;
	TimeLeft nextVisitors, managerLeaves;
	std::map<int, Facilities> facilities; // facilities by type, then by id
	std::map<int, DATA_CAMP_VISITOR> visitors;
	bool automatic = false, employed = false; // see is_auto and hasManager
	std::vector<DATA_CAMP_MANAGEMENT_INFO> managementInfo;
	std::vector<DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE> managementRewards;
	std::vector<uint8_t> goods; // ids of CampBusinessRows
	std::set<int> bought;
	int exchange_times = 0;
};

CampController &camp(); // short for the<CampController>()
