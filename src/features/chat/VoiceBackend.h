#pragma once
#include <memory>
#include <string>

// The device's microphone and player, by whole files. The end of either is an event of the phone: see PhoneEvents.h.
class VoiceBackend {
public:
	virtual ~VoiceBackend() = default;
	virtual void record(const std::string &file) = 0;
	virtual void stopRecording() = 0;
	virtual void play(const std::string &file) = 0; // the music rests meanwhile
};

// The phone's own. A computer without one says a word of its own in place of the player's, and plays through the mixer.
std::unique_ptr<VoiceBackend> openVoiceBackend();
