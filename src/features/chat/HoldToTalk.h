#pragma once
#include "engine/Signal.h"
#include "engine/Sprite.h"

// Makes a sprite record as long as it is held. The music rests meanwhile, and plays again however the hold ends.
//
//	node<Sprite>("sprVoice").make<HoldToTalk>(node("nodeRecord"), [] { the<VoiceChat>().sendVoiceChat(); });
class HoldToTalk : public Node {
public:
	// The indicator shows meanwhile. `recorded` is called for what this button began, not for what another one did.
	explicit HoldToTalk(Node &indicator, std::function<void()> recorded = {});

protected:
	void entered() override;
	void left() override { release(); }

private:
	Sprite &button() const { return static_cast<Sprite &>(*parent()); }
	void begin();
	void release();
	void complete();

	Node &indicator;
	const std::function<void()> recorded;
	bool held = false;
	int recording = 0; // that this button began; 0 for none
	Subscription hears;
};
