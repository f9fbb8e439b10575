#pragma once
#include "features/chat/VoiceBackend.h"
#include <optional>

// Spoken lines. They go their own way to the server, so that they never hold up the game. What others say is fetched
// when the player wants to hear it.
class VoiceChat {
public:
	static constexpr size_t LONGEST = 65528; // bytes that one message carries

	void start();

	int startVoiceRecorder(); // which recording it is
	void stopVoiceRecorder();
	void sendVoiceChat(); // what was recorded last, to everybody
	void sendGuildVoiceChat();
	void hear_voice(int id); // ON_RECEIVE_VOICE_DATA tells whether it comes; then it plays

	int latestRecording() const { return recordings; }
	std::string getRecorderFileName() const;
	std::string getPlaybackFileName() const;

	std::unique_ptr<VoiceBackend> backend; // the device's, unless a test has set its own

private:
	VoiceBackend &device();
	std::optional<std::string> recording() const; // nothing when there is none that can be sent
	void playVoice(const std::string &data);

	int recordings = 0;
};
