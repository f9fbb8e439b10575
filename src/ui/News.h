#pragma once
#include "engine/Node.h"
#include <map>

// What is told in the middle of the screen, one piece after the other, each for long enough to be read. A tap leads on
// to the next. What a fight has brought is told after its results, when the hero stands in the next scene.
class News {
public:
	enum Kind { task, success, level, power, functions }; // the order in which they are told when several wait

	struct Piece {
		std::function<std::shared_ptr<Node>()> begin; // puts it on the screen, until it goes; null when it is outdated
		std::function<bool()> mayBegin;				  // always, when left out
	};
	void tell(Kind kind, Piece piece); // from the next frame on, in place of what shows or waits of its kind

private:
	void goOn();
	bool showing() const;

	std::map<Kind, Piece> waiting;
	std::weak_ptr<Node> shown;
	Kind kind = task; // of that
	double since = 0;
	std::shared_ptr<bool> watch; // while anything shows or waits
};
