#pragma once
#include "engine/Node.h"
#include <map>

// What is told in the middle of the screen, one piece after the other, each to its end. What a fight has brought is
// told after its results, when the hero stands in the next scene.
class News {
public:
	enum Kind { task, success, level, power, functions, greeting }; // the order in which they are told when several wait

	struct Piece {
		std::function<std::shared_ptr<Node>()> begin; // puts it on the screen, until it goes; null when it is outdated
		std::function<bool()> mayBegin; // always, when left out
	};
	void tell(Kind kind, Piece piece); // from the next frame on

private:
	void goOn();
	bool mayJoin(Kind next) const;

	std::multimap<Kind, Piece> waiting;
	std::weak_ptr<Node> shown;
	Kind kind = task; // of that
	double since = 0;
	std::shared_ptr<bool> watch; // while anything waits
};
