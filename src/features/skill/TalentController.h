#pragma once
#include "features/skill/SkillController.h"
#include "net/messages/pt_21.h"

struct TalentRow;

inline constexpr EventName<> ON_TALENT_POINT_INFO_UPDATE{"ON_TALENT_POINT_INFO_UPDATE"};
// Passes the point's id and its new state.
inline constexpr EventName<int, int> ON_TALENT_POINT_STATE_CHANGE{"ON_TALENT_POINT_STATE_CHANGE"};

struct TalentPoint {
	enum State { ACTIVATED = 1, ACTIVATABLE = 2, CLOSED = 3 };
	const TalentRow *row = nullptr; // never null in the controller's points
	int state = CLOSED;
};

// The talent tree: a chain of points, some with branches. The skill screen contains it, but no button opens it yet.
class TalentController {
public:
	void start();

	void getActivatableTalentPointInfo(); // opens the page with the next point to activate
	void query_talent(int page);
	void activate_talent(int id);

	const std::map<int, TalentPoint> &getTalentPointInfo() const { return points; }
	const TalentPoint *getTalentPointInfoByID(int id) const; // null until the server has sent the point's page
	const TalentPoint *getFirstMainPointByLevel(int page) const;
	std::vector<int> getBranchPoints(int id) const; // ids of all branches of this point's trunk point, cheapest first

	SkillCheck check_if_talent_can_activate(int id) const;
	bool any_talent_can_activate() const;

private:
	void onPageReceived(const TalentList &reply);
	void onPointActivated(const TalentActivated &reply);
	bool storePoint(const DATA_TALENT_INFO &info);

	std::map<int, TalentPoint> points;
	bool waitsForFirstPage = true;
};
