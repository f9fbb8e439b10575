#include "features/chat/VoiceButton.h"
#include "app/phone/PhoneEvents.h"
#include "battle/show/SceneEffect.h"
#include "engine/Controls.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/VoiceChat.h"

namespace {
constexpr const char *FRAMES[] = {"commonnew_yuyintiao_Normal.png", "commonnew_yuyintiao_Selected.png",
								  "commonnew_yuyintiao_Disabled.png"};
constexpr int WAVES = 1301;
constexpr Vec2 WAVES_AT{50, 20};
}

VoiceButton::VoiceButton(int voiceId, Size size) : mVoiceId(voiceId)
{
	setSize(size);
	for(int i = 0; i < playing; i++) {
		looks[i] = &addNew<Panel>(FRAMES[i], size);
		looks[i]->setPosition(size.width / 2, size.height / 2);
	}
	mPlayingAni = &addNew<Node>();
	mPlayingAni->setPosition(WAVES_AT);
	mPlayingAni->add(SceneEffect::create(WAVES, {.removes = false}));
	auto &area = addNew<MenuItem>();
	area.setSize(size);
	area.setPosition(size.width / 2, size.height / 2);
	area.name = "voice";
	area.onTap = [this](int, MenuItem &) { requestVoice(); };
	changeToState(normal);
}

void VoiceButton::changeToState(State to)
{
	currentState = to;
	for(int i = 0; i < playing; i++)
		looks[i]->setVisible(i + 1 == to);
	mPlayingAni->setVisible(to == playing);
}

void VoiceButton::requestVoice()
{
	subscription = the<Event>().Register(ON_RECEIVE_VOICE_DATA, [this](int id, int ret) { onVoiceReceived(id, ret); });
	changeToState(loading);
	the<VoiceChat>().hear_voice(mVoiceId);
}

void VoiceButton::onVoiceReceived(int id, int errorCode)
{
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
