#pragma once
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/SceneFeature.h"

// The demon hunt. Nothing is known of it yet but whether it rests.
class DemonController : public SceneFeature {
public:
	void start()
	{
		the<SceneFeatures>().enter({SceneType::stDemon}, *this);
		the<GameSocket>().on<SCMD13340>([this](const SCMD13340 &told) { closedTime = told.time; });
	}
	void open_function() { closedTime = 0; } // the player has it now
	bool isClosed() const { return closedTime != 0; }
	bool advises() override { return false; }

private:
	int closedTime = 0;
};
