/*
 * Records while the button is held and reports the result once the recording is complete.
 * Releasing the button only stops the recorder; `onRecorded` waits for the completion event, whose
 * recording must have this button's number.
 */
#include "features/chat/HoldToTalk.h"
#include "app/phone/PhoneEvents.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/chat/ChatController.h"
#include "features/chat/VoiceChat.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Button.h"

HoldToTalk::HoldToTalk(Node &indicator, std::function<void()> onRecorded)
	: indicator(indicator), onRecorded(std::move(onRecorded))
{
	indicator.setVisible(false);
	subscription = the<Event>().Register(ON_RECORD_AUDIO_COMPLETE, [this] { onRecordingComplete(); });
}

// The handler belongs to the parent sprite, which the constructor doesn't know yet.
void HoldToTalk::onEnterStage()
{
	constexpr double SECONDS_UNTIL_RECORDING = 0.1;
	const auto onHold = [this](bool isBeginning) {
		if(isBeginning)
			beginRecording();
		else
			endRecording();
	};
	Button::registerLongPressHandler(button(), {.onHold = whileAlive(*this, onHold), .delay = SECONDS_UNTIL_RECORDING});
}

void HoldToTalk::beginRecording()
{
	// Returns before `isHeld` is set, so the release that follows changes neither the recorder nor
	// the music.
	if(the<RoleController>().get_lv() < ChatController::REQUIRED_LEVEL)
		return showFailMsg(text("chat.not_enought_lv"));

	isHeld = true;
	button().setFrame("liaotian_yuyin_Selected.png");
	indicator.setVisible(true);
	the<SoundManager>().pauseMusic();
	recordingNumber = the<VoiceChat>().startVoiceRecorder();
}

void HoldToTalk::endRecording()
{
	// A release, leaving the stage and a completed recording all lead here. Only the first of them
	// after a beginning has an effect.
	if(!isHeld)
		return;
	isHeld = false;

	button().setFrame("liaotian_yuyin_Normal.png");
	indicator.setVisible(false);
	the<VoiceChat>().stopVoiceRecorder();
	the<SoundManager>().resumeMusic();
}

void HoldToTalk::onRecordingComplete()
{
	// Resetting the number makes sure that a recording is reported once at most: a second event
	// finds 0 and is ignored.
	const int ownRecording = std::exchange(recordingNumber, 0);
	// Ignore recordings of other buttons. `ownRecording` may also be the number of an older recording that failed.
	if(!ownRecording || ownRecording != the<VoiceChat>().latestRecordingNumber())
		return;

	endRecording(); // the device may end the recording while the button is still held
	callIfSet(onRecorded);
}
