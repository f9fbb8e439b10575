#pragma once
#include "features/campwar/CampWarRules.h"

// The camp war. The player mines veins, asks others to help defend them, and robs the veins of other players. Screens
// show the data stored here; the fight itself is a RobFight.
class CampWarController {
public:
	static constexpr int MAX_COMMAND_CARD_NUM = 10;

	void start();

	void query_info();
	void exploit(int resource);
	void invite_friends(int resource, const std::vector<ObjId> &players);
	void do_rob();
	void take_exploit_rewards(int resource);
	void take_rob_rewards();
	void search_target();
	void buy_command_card();
	void query_invite_info();
	void query_defense_logs();

	const CampWarData &get_campwar_data() const { return data; }
	const VeinHelperCandidates &getInvitablePlayers() const { return invitable; }
	std::vector<DATA_DEFENSE_LOG> getDefenseLogs() const; // the latest first
	std::vector<CampWarPage> get_pages() const { return listCampWarPages(data); }
	bool has_rewards() const; // whether veins or robberies have rewards to collect
	bool has_unread_report() const { return logs.unread_num > 0; }
	int get_unread_report_num() const { return logs.unread_num; }
	int get_exploit_left_time() const; // seconds until the first vein is finished; 0 if none is being mined

	bool is_function_open() const;
	void enter_camp_war(); // opens the screen, or tells which level is still too low

	const std::optional<VeinInvitation> &getAssistInvitation() const { return invitation; } // the latest invitation
	void resetAssistInvitation();

	bool buysCardsUnasked = false; // whether to buy command cards without asking; kept until the game is closed

private:
	void subscribeToVeinMessages();
	void subscribeToRobberyMessages();
	void subscribeToHelperMessages();
	void storeCampWarInfo(const CampWarOverview &reply);
	void showInvitation(); // asks the player whether to accept the invitation, and removes it at once

	CampWarData data;
	VeinHelperCandidates invitable;
	VeinAttackLog logs;
	std::optional<VeinInvitation> invitation;
	int key = 0; // key of the latest fight that the server has allowed
};
