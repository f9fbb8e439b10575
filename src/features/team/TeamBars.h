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

// The life bars of the player's team mates, in a row. The bar of a team mate who leaves the fight is hidden.
class TeamBars : public Node {
public:
	explicit TeamBars(const DATA_TEAM_INFO_DETAIL &team);
	enum class Defeat { temporary, lasting }; // `lasting`: the bars and the marks of defeated members stay
	// Loads `layout` for each member and places the bars `distance` from each other.
	TeamBars(const std::vector<TeamMember> &members, const std::string &layout, Vec2 distance, Defeat defeat);

private:
	struct Bar {
		std::shared_ptr<Layout> layout; // owns the next two nodes
		Gauge *life;
		Node *defeatedMark; // visible while this member is defeated
	};
	void addBar(const TeamMember &member, const std::string &layoutName, Vec2 position);
	void updateBar(const Obj &fighter);
	void onFighterLeft(ObjId fighterId);

	std::map<ObjId, Bar> bars;
	Subscription hitSubscription, leaveSubscription;
	const bool isDefeatLasting;
};
