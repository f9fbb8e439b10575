#include "features/chat/VoiceBackend.h"
#include "app/PlatformSdk.h"
#include "app/phone/PhoneEvents.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/Format.h"
#include "core/SoundManager.h"
#include "engine/Audio.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "engine/Timers.h"
#include "features/role/RoleController.h"
#include <utility>

namespace {
class PhoneVoice : public VoiceBackend {
	void startRecording(const std::string &file) override { the<PlatformSdk>().start_record_audio(file); }
	void stopRecording() override { the<PlatformSdk>().stop_record_audio(); }
	void play(const std::string &file) override { the<PlatformSdk>().start_play_audio(file); }
};

// Whether a sound has the format that `startRecording` produces. Players could send other formats, in which a few bytes
// can contain hours of sound. The mixer would decode all of it before it plays.
bool isMp3(std::string_view sound)
{
	constexpr size_t HEADER_SIZE = 4;
	if(sound.size() < HEADER_SIZE || !sound.starts_with("\xFF\xFB"))
		return false;
	// The third byte contains the indices of the bit rate and of the sample rate. The excluded values are invalid.
	const int bitRate = uint8_t(sound[2]) >> 4;
	const int sampleRate = sound[2] >> 2 & 3;
	return bitRate > 0 && bitRate < 15 && sampleRate < 3;
}

// Without a microphone, a recording contains the hero's voice.
class ComputerVoice : public VoiceBackend {
	void startRecording(const std::string &file) override { recordedFile = file; }

	void stopRecording() override
	{
		if(recordedFile.empty())
			return;
		const auto &hero = the<RoleController>();
		const int voice = the<RoleTpltCfg>().getByCareerGender(hero.get_career(), hero.get_gender()).role_audio;
		const std::string heroSound = "sound/role/" + std::to_string(voice) + ".mp3";
		writeFile(std::exchange(recordedFile, {}), the<Files>().read(heroSound).value_or(""));
		the<Theatre>().callInNextTick([] { the<Event>().Trigger(ON_RECORD_AUDIO_COMPLETE); });
	}

	// The mixer identifies sounds by file name, so each one is copied to a file with a new name.
	void play(const std::string &file) override
	{
		constexpr double PLAYBACK_SECONDS = 2; // after this time, the playback counts as finished
		the<SoundManager>().pauseMusic();

		playedSounds++;
		const std::string copy = the<Files>().writablePath() + fillPlaceholders("voice_%d.tmp", {playedSounds});
		const std::string sound = readFile(file).value_or("");
		writeFile(copy, sound);
		if(isMp3(sound))
			the<Audio>().playEffectFile(copy);

		the<Timers>().after(PLAYBACK_SECONDS, [copy] {
			removeFile(copy);
			the<Event>().Trigger(ON_VOICE_PLAY_COMPLETE);
			the<SoundManager>().resumeMusic();
		});
	}

	std::string recordedFile; // empty while nothing is being recorded
	int playedSounds = 0;
};
}

std::unique_ptr<VoiceBackend> openVoiceBackend()
{
	if(isPhone())
		return std::make_unique<PhoneVoice>();
	return std::make_unique<ComputerVoice>();
}
