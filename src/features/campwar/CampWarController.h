#pragma once
#include "features/campwar/CampWarRules.h"

// The war of the camps: the player's veins, whom he calls to help him there, and whose vein he robs. Screens read what
// stands here; the fight itself is a RobFight.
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
	const SCMD45118 &getInvitable() const { return invitable; }
	std::vector<DATA_DEFENSE_LOG> getDefenseLogs() const; // the latest first
	std::vector<CampWarPage> get_pages() const { return pagesOf(data); }
	bool has_rewards() const; // of veins or robberies, to be taken
	bool has_unread_report() const { return logs.unread_num > 0; }
	int get_unread_report_num() const { return logs.unread_num; }
	int get_exploit_left_time() const; // seconds until the next vein is done, 0 for none

	bool is_function_open() const;
	void enter_camp_war(); // or says what he lacks for it

	const std::optional<SCMD45103> &getAssistInvitation() const { return invitation; } // the last one
	void resetAssistInvitation();

	bool buysCardsUnasked = false; // until he leaves the game

private:
	void hearVeins();
	void hearRobberies();
	void hearHelpers();
	void takeOver(const SCMD45100 &told);
	void answerInvitation(); // asks the player; the invitation is gone at once, whatever he says

	CampWarData data;
	SCMD45118 invitable;
	SCMD45120 logs;
	std::optional<SCMD45103> invitation;
	int key = 0; // of the fight that the server has allowed
};
