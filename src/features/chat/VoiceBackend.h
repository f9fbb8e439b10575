#pragma once
#include <memory>
#include <string>

// Records and plays sound files on the device. When a recording or a playback ends, the phone triggers an event: see
// PhoneEvents.h.
class VoiceBackend {
public:
	virtual ~VoiceBackend() = default;
	virtual void startRecording(const std::string &file) = 0;
	virtual void stopRecording() = 0;
	virtual void play(const std::string &file) = 0; // the music pauses meanwhile
};

// Uses the phone's functions. On a computer, a recording contains the hero's voice instead of the player's, and the
// mixer plays the files.
std::unique_ptr<VoiceBackend> openVoiceBackend();
