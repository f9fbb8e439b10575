#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include "ui/OpenedScreen.h"
#include <map>

// A queue for everything that starts by itself: announcements in the middle of the screen, new functions, lessons,
// screens that the player hasn't opened, or the way to a task. These entries must not cover a fight or interrupt the
// player, and none may get lost: entries caused by a fight start after its results, in the next scene.
//
//	the<Turns>().enqueue(Turns::wings, [] { TriedWingUI::showDlg(); });
class Turns {
public:
	// The queue is sorted in this order. Turns.cpp lists the conditions for each kind.
	enum Kind {
		task, // a task was accepted or completed
		success,
		level,
		power,
		equipment, // new equipment that the hero could wear
		challenge, // an invitation to a friendly duel
		functions,
		lesson, // starts a lesson in town
		followUp, // continues after a lesson
		demon, // the player has found a demon
		spirits,
		wings, // the trial of the wings is over
		greeting, // the first screen after the login
		delivery, // the hero walks to the NPC who completes a task
		errand // the hero walks to the NPC who gives the next task
	};

	using Check = std::function<bool()>; // an additional condition; none if left out

	// Adds an entry, which can start from the next frame on. For kinds that only start in town, only the newest entry
	// is kept. `start` is called again if it opened a screen that the player couldn't see, for example because a lesson
	// closed it.
	void enqueue(Kind kind, std::function<void()> start, Check condition = {});
	// The same for a node in the middle of the screen; other entries wait until it is gone. `start` returns null if
	// there is nothing to show any more.
	void enqueueAnnouncement(Kind kind, std::function<std::shared_ptr<Node>()> start, Check condition = {});

	void removeEntries(Kind kind) { waiting.erase(kind); }

	void onArrivedInTown();
	// True for a moment after the arrival, while new functions may still be added to the queue.
	bool isArrivingInTown() const;
	bool mayStartEntriesInTown() const; // in town, connected and ready for entries of the queue

private:
	struct Entry {
		std::function<std::shared_ptr<Node>()> start;
		Check condition;
	};
	using Waiting = std::multimap<Kind, Entry>;

	void startNextEntry();
	Waiting::iterator findNextEntry();
	bool mayStart(Kind kind, const Entry &entry) const;
	bool mayStartBesideShownNode(Kind kind) const;
	void startEntry(Waiting::node_type entry);

	void updateOpenedScreen();
	void reopenLater();

	Waiting waiting;
	Timer queueTimer; // runs until the queue is empty
	double arrivedAt = 0;
	int connectionNumber = 0; // the number of the connection with which the player arrived in this town

	std::weak_ptr<Node> shown; // the node in the middle of the screen
	Kind shownKind = task;
	double shownAt = 0;

	// The last entry that opened a screen, until the player has seen that screen.
	Waiting::node_type openedEntry;
	OpenedScreen openedScreen;
};
