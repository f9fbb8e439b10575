#include "features/team3v3/Team3v3MatchingUI.h"
#include "engine/Action.h"
#include "features/team3v3/Team3v3Controller.h"

void Team3v3MatchingUI::initUI()
{
	digits = CountDown("common_zhandouli", nodes<Sprite>({"spr_count_down_1", "spr_count_down_2"}));
	digits.update_display(seconds);
	node("nodeLeader").setVisible(flagTeams().matching_type() == Team3v3MatchingType::random || flagTeams().isLeader());
	node("nodeDrum").run(forever(sequence(wait(1), call([this] { count(); }))));
	keepSubscription(the<Event>().Register(ON_3V3_MATCHING_STATE_CHANGED, [this] {
		if(flagTeams().matching_state() == MatchingStateType::init)
			hideDlg();
	}));
	keepSubscription(flagTeams().news.connect([this](const RoomNews &news) {
		using enum RoomNews::What;
		if(news.what == joined || news.what == quit || news.what == ready || news.what == left)
			hideDlg();
	}));
}

void Team3v3MatchingUI::count()
{
	if(--seconds < 0)
		seconds = LONGEST;
	digits.update_display(seconds);
}

bool Team3v3MatchingUI::blocksInterruptions() const
{
	return flagTeams().matching_state() != MatchingStateType::init;
}

void Team3v3MatchingUI::destroy(bool)
{
	if(flagTeams().matching_state() == MatchingStateType::waiting)
		flagTeams().stopMatching();
}
