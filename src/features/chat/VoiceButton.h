#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"

class Panel;

// The button of a voice message. A tap downloads and plays it. The button's position is its lower left corner.
class VoiceButton : public Node {
public:
	enum State { normal = 1, loading, playing };
	static constexpr int STATES = 3;

	explicit VoiceButton(int voiceId, Size size = {96, 40});
	State state() const { return currentState; }

private:
	void changeToState(State newState);
	void requestVoice();
	void onVoiceReceived(int id, int errorCode);

	const int mVoiceId;
	State currentState = normal;
	Panel *backgrounds[STATES] = {}; // in the order of the states
	Node *mPlayingAni = nullptr;
	Subscription subscription; // the event that the button is waiting for
};
