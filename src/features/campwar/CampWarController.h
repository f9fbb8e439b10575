#pragma once
#include "net/messages/pt_45.h"

// The war of the camps. Of the player's own camp nothing is known yet, but others may call him to help.
class CampWarController {
public:
	void start();
	bool is_function_open() const { return false; }
	bool has_rewards() const { return false; } // of veins or robberies, to be taken
	bool has_unread_report() const { return false; }
	int get_exploit_left_time() const { return 0; } // seconds until the next vein is done, 0 for none
	void enter_camp_war(); // or says what he lacks for it

	const std::optional<SCMD45103> &getAssistInvitation() const { return invitation; } // the last one
	void resetAssistInvitation();

private:
	void answerInvitation(); // asks the player; the invitation is gone at once, whatever he says

	std::optional<SCMD45103> invitation;
};
