#pragma once
#include "engine/Signal.h"
#include "engine/Sprite.h"

// Turns the sprite that it is added to into a button that records while it is held. The music pauses meanwhile, and
// always resumes afterwards.
//
//	node<Sprite>("sprVoice").addNew<HoldToTalk>(node("nodeRecord"), [] { the<VoiceChat>().sendVoiceChat(); });
class HoldToTalk : public Node {
public:
	// The indicator is visible during a recording. `onRecorded` is only called for recordings that this button has
	// started.
	explicit HoldToTalk(Node &indicator, std::function<void()> onRecorded = {});

protected:
	void onEnterStage() override;
	void onLeaveStage() override { endRecording(); }

private:
	Sprite &button() const { return static_cast<Sprite &>(*parent()); }
	void beginRecording();
	void endRecording();
	void onRecordingComplete();

	Node &indicator;
	const std::function<void()> onRecorded;
	bool isHeld = false;
	int recordingNumber = 0; // number of the recording that this button has started; 0 for none
	Subscription subscription;
};
