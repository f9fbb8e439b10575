/*
 * Moves a voice message's button from normal to loading to playing and back. A tap subscribes to
 * the download result and then asks for the recording. A good result replaces that subscription
 * with one for the end of the playback, so a single member serves both waits.
 */
#include "features/chat/VoiceButton.h"
#include "app/phone/PhoneEvents.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/VoiceChat.h"

namespace {
constexpr const char *FRAMES[VoiceButton::STATES] = {
	"commonnew_yuyintiao_Normal.png", "commonnew_yuyintiao_Selected.png", "commonnew_yuyintiao_Disabled.png"};
}

VoiceButton::VoiceButton(int voiceId, Size size) : mVoiceId(voiceId)
{
	constexpr int WAVES_EFFECT = 1301;
	constexpr Vec2 WAVES_POSITION{50, 20};
	setSize(size);
	for(int i = 0; i < STATES; i++) {
		backgrounds[i] = &addNew<Panel>(FRAMES[i], size);
		backgrounds[i]->setPosition(size.width / 2, size.height / 2);
	}

	mPlayingAni = &addNew<Node>();
	mPlayingAni->setPosition(WAVES_POSITION);
	mPlayingAni->add(SceneEffect::create(WAVES_EFFECT, {.removes = false}));

	auto &area = addNew<MenuItem>();
	area.setSize(size);
	area.setPosition(size.width / 2, size.height / 2);
	area.name = "voice";
	area.onTap = [this](int, MenuItem &) { requestVoice(); };
	changeToState(normal);
}

void VoiceButton::changeToState(State newState)
{
	currentState = newState;
	// States count from 1 and the array from 0: loading, which is 2, shows backgrounds[1].
	for(int i = 0; i < STATES; i++)
		backgrounds[i]->setVisible(i + 1 == newState);
	mPlayingAni->setVisible(newState == playing);
}

void VoiceButton::requestVoice()
{
	// Registered before the request goes out, so that even an immediate answer reaches the button.
	subscription = the<Event>().Register(ON_RECEIVE_VOICE_DATA, [this](int id, int ret) { onVoiceReceived(id, ret); });
	changeToState(loading);
	the<VoiceChat>().hear_voice(mVoiceId);

	// Without a connection for voice messages, there is no answer.
	constexpr double TIMEOUT_SECONDS = 15;
	// Drops the timeout of an earlier tap. Otherwise, after taps at 0 and 10 seconds, the second
	// wait would end after 5 seconds.
	stopActions();
	run(sequence(wait(TIMEOUT_SECONDS), call([this] {
					 if(currentState == loading)
						 changeToState(normal);
				 })));
}

void VoiceButton::onVoiceReceived(int id, int errorCode)
{
	// The event reports the answers for other messages too.
	if(id != mVoiceId)
		return;
	if(errorCode != 0)
		return changeToState(normal);
	changeToState(playing);
	subscription = the<Event>().Register(ON_VOICE_PLAY_COMPLETE, [this] {
		subscription.cancel();
		changeToState(normal);
	});
}
