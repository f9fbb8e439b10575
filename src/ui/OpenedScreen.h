#pragma once

// A screen that has opened by itself. Finds out whether the player sees it, since a lesson or the presentation of new
// functions may close it before.
class OpenedScreen {
public:
	enum class State { unseen, seen, closed, closedByLesson };

	void onOpened(); // the screen may still wait for the server
	State update(); // once a frame

private:
	double visibleSince = 0;
};
