#pragma once
#include "features/chat/VoiceBackend.h"
#include <optional>

// Voice messages. They use a connection of their own, so that they never delay the game. The messages of other players
// are downloaded when the player wants to hear them.
class VoiceChat {
public:
	static constexpr size_t MAX_BYTES = 65528; // of a message

	void start();

	int startVoiceRecorder(); // returns the recording's number
	void stopVoiceRecorder();
	void sendVoiceChat(); // sends the latest recording to everybody
	void sendGuildVoiceChat();
	void hear_voice(int id); // downloads and plays a message; ON_RECEIVE_VOICE_DATA reports whether that worked

	int latestRecordingNumber() const { return recordings; }
	std::string getRecorderFileName() const;
	std::string getPlaybackFileName() const;

	std::unique_ptr<VoiceBackend> backend; // created at the first use, unless a test has set another

private:
	VoiceBackend &getBackend();
	std::optional<std::string> readRecording() const; // nullopt if there is no recording, or if it is too long
	void playVoice(const std::string &data);

	int recordings = 0;
};
