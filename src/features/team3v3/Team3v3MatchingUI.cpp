/*
 * Runs a repeating countdown while the search lasts and closes when the search ends or the team
 * changes. The countdown is only for show: reaching zero doesn't stop the search.
 */
#include "features/team3v3/Team3v3MatchingUI.h"
#include "engine/Action.h"
#include "features/team3v3/Team3v3Controller.h"

void Team3v3MatchingUI::initUI()
{
	digits = CountDown("common_zhandouli", nodes<Sprite>({"spr_count_down_1", "spr_count_down_2"}));
	digits.update_display(secondsLeft);
	const bool isAlone = team3v3Controller().matching_type() == Team3v3MatchingType::random;
	node("nodeLeader").setVisible(isAlone || team3v3Controller().isLeader());
	node("nodeDrum").run(forever(sequence(wait(1), call([this] { updateCountdown(); }))));

	keepSubscription(the<Event>().Register(ON_3V3_MATCHING_STATE_CHANGED, [this] {
		if(team3v3Controller().matching_state() == MatchingStateType::init)
			hideDlg();
	}));
	keepSubscription(team3v3Controller().roomEvents.connect([this](const RoomEvent &event) {
		using enum RoomEvent::What;
		// A changed team closes the screen, and destroy() then ends a search that is still
		// waiting.
		if(event.what == memberJoined || event.what == memberLeft || event.what == memberReady || event.what == left)
			hideDlg();
	}));
}

void Team3v3MatchingUI::updateCountdown()
{
	secondsLeft--;
	// Zero is still shown for a second: 1, 0, then 30 again.
	if(secondsLeft < 0)
		secondsLeft = COUNTDOWN_SECONDS;
	digits.update_display(secondsLeft);
}

bool Team3v3MatchingUI::blocksInterruptions() const
{
	return team3v3Controller().matching_state() != MatchingStateType::init;
}

void Team3v3MatchingUI::destroy(bool)
{
	// When the state has already returned to init, there is no search left to stop.
	if(team3v3Controller().matching_state() == MatchingStateType::waiting)
		team3v3Controller().stopMatching();
}
