#pragma once
#include "core/Event.h"

class Obj;
struct BattleEvent;

// Listens to the events of all fighters and reports kills to AreaFight and defeats to BattleOutcome. HUDs only display
// these events, so battles end without a HUD as well. After a lost connection, no result counts until the next scene.
class BattleReferee {
public:
	void start();

private:
	void onBattleEvent(const BattleEvent &event);
	void onEscortDied(const Obj &npc);

	bool disconnected = false;
	Subscription battleEventSubscription, disconnectSubscription, enterSceneSubscription;
};
