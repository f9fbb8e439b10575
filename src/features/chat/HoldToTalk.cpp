#include "features/chat/HoldToTalk.h"
#include "app/phone/PhoneEvents.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/chat/ChatController.h"
#include "features/chat/VoiceChat.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Button.h"

namespace {
constexpr double HOLD = 0.1; // seconds until a touch starts the recording
}

HoldToTalk::HoldToTalk(Node &indicator, std::function<void()> onRecorded)
	: indicator(indicator), recorded(std::move(onRecorded))
{
	indicator.setVisible(false);
	subscription = the<Event>().Register(ON_RECORD_AUDIO_COMPLETE, [this] { onRecordingComplete(); });
}

void HoldToTalk::onEnterStage()
{
	Button::registerLongPressHandler(
		button(), {.onHold = whileAlive(*this, [this](bool begins) { begins ? beginRecording() : endRecording(); }),
				   .delay = HOLD});
}

void HoldToTalk::beginRecording()
{
	if(the<RoleController>().get_lv() < ChatController::LEAST_LEVEL)
		return showFailMsg(text("chat.not_enought_lv"));
	held = true;
	button().setFrame("liaotian_yuyin_Selected.png");
	indicator.setVisible(true);
	the<SoundManager>().pauseMusic();
	recording = the<VoiceChat>().startVoiceRecorder();
}

void HoldToTalk::endRecording()
{
	if(!std::exchange(held, false))
		return;
	button().setFrame("liaotian_yuyin_Normal.png");
	indicator.setVisible(false);
	the<VoiceChat>().stopVoiceRecorder();
	the<SoundManager>().resumeMusic();
}

void HoldToTalk::onRecordingComplete()
{
	const int mine = std::exchange(recording, 0);
	// Ignore recordings of other buttons. `mine` may also be the number of an older recording that failed.
	if(!mine || mine != the<VoiceChat>().latestRecordingNumber())
		return;
	endRecording(); // the device may end the recording while the button is still held
	callIfSet(recorded);
}
