#pragma once
#include "core/Event.h"

class Obj;
struct BattleEvent;

// Hears what all who fight tell, and tells BattleCourse who was beaten. A HUD hears the same, but only draws it; so a
// battle ends without one too. Once the line to the server is cut, nothing counts until the next scene.
class BattleReferee {
public:
	void start();

private:
	void hear(const BattleEvent &event);
	void lostEscort(const Obj &npc);

	bool disconnected = false;
	Subscription events, cut, entry;
};
