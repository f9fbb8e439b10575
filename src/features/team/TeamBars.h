#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"
#include "net/ObjId.h"
#include <map>

class Gauge;
class Obj;
class TeamRoom;

// The life of those who fight beside the player, one above the other.
class TeamBars : public Node {
public:
	explicit TeamBars(const TeamRoom &room);

private:
	struct Bar {
		Gauge *life;
		Node *fallen; // shows once he has
	};
	void follow(const Obj &who);

	std::map<ObjId, Bar> bars;
	Subscription hits;
};
