#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <map>

// Whatever begins by itself waits here for its turn: words in the middle of the screen, new functions, lessons, screens
// that nobody has asked for, the way to a task. So it neither stands over a fight nor takes the player from where he is
// needed, and nothing gets lost: what a fight has brought comes after its results, when he stands in the next scene.
//
//	the<Turns>().wait(Turns::wings, [] { TriedWingUI::showDlg(); });
class Turns {
public:
	// In this order, when several wait. What each needs: the table in Turns.cpp.
	enum Kind {
		task, // words about what he has done
		success,
		level,
		power,
		equipment, // that he could wear
		challenge, // to a friendly duel
		functions,
		lesson, // that is due in this town
		followUp, // what comes after one
		demon, // that he has found
		spirits,
		wings, // which were his on trial
		greeting, // what he sees first
		delivery, // the way to whom he brings a task
		errand // and to who has the next
	};

	using Check = std::function<bool()>; // what it needs beside that; nothing, when left out

	// From the next frame on. Of what only comes in town one of a kind waits, the newest.
	void wait(Kind kind, std::function<void()> begin, Check mayBegin = {});
	// What shows in the middle of the screen: the others wait until it goes. Null when it is outdated.
	void tell(Kind kind, std::function<std::shared_ptr<Node>()> begin, Check mayBegin = {});

	void drop(Kind kind) { waiting.erase(kind); } // something else has made it needless

	void arriveInTown();
	bool isArriving() const; // it is still to be told what has opened elsewhere
	bool isInTown() const; // and may be told anything

private:
	struct Turn {
		std::function<std::shared_ptr<Node>()> begin;
		Check mayBegin;
	};
	using Waiting = std::multimap<Kind, Turn>;

	void goOn();
	Waiting::iterator next();
	bool mayJoin(Kind next) const;
	bool isOpening();
	void waitAgain(); // what he hasn't seen

	Waiting waiting;
	std::weak_ptr<Node> shown; // in the middle
	Kind kind = task; // of that
	double since = 0, arrived = 0;
	int line = 0; // by which he was let into this town
	Waiting::node_type opened; // it has opened a screen, and he hasn't seen that yet
	double openedAt = 0;
	Timer watch; // while anything waits
};
