#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"
#include "net/ObjId.h"
#include <map>

class Gauge;
class Layout;
class Obj;
struct DATA_TEAM_INFO_DETAIL;

struct TeamMember {
	ObjId id;
	int career;
	std::string name;
};

// The life of those who fight beside the player, one after the other. Whoever leaves the fight has no bar any more.
class TeamBars : public Node {
public:
	explicit TeamBars(const DATA_TEAM_INFO_DETAIL &team);
	// With a layout for each, so far apart. Where nobody gets up again, the mark of who has fallen stays.
	TeamBars(const std::vector<TeamMember> &members, const std::string &layout, Vec2 apart, bool forGood);

private:
	struct Bar {
		std::shared_ptr<Layout> form; // also when it lacks them
		Gauge *life;
		Node *fallen; // shows once he has
	};
	void follow(const Obj &who);

	std::map<ObjId, Bar> bars;
	Subscription hits, leavers;
	const bool forGood;
};
