#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"

class Panel;

// The button of a voice message. A tap downloads and plays it. The button's position is its lower left corner.
class VoiceButton : public Node {
public:
	enum State { normal = 1, loading, playing };

	explicit VoiceButton(int voiceId, Size size = {96, 40});
	State state() const { return now; }

private:
	void changeToState(State to);
	void hear();
	void received(int id, int ret);

	const int mVoiceId;
	State now = normal;
	Panel *looks[playing] = {};
	Node *mPlayingAni = nullptr;
	Subscription hears; // the event that the button is waiting for
};
