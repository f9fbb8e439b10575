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
	if(sound.size() < 4 || !sound.starts_with("\xFF\xFB"))
		return false;
	const int bitRate = uint8_t(sound[2]) >> 4, sampleRate = sound[2] >> 2 & 3;
	return bitRate > 0 && bitRate < 15 && sampleRate < 3;
}

// Without a microphone, a recording contains the hero's voice.
class DeskVoice : public VoiceBackend {
	static constexpr const char *PLAYED = "voice_%d.tmp";
	static constexpr double LASTS = 2; // seconds after which the playback counts as finished

	void startRecording(const std::string &to) override { file = to; }

	void stopRecording() override
	{
		if(file.empty())
			return;
		const auto &hero = the<RoleController>();
		const int his = the<RoleTpltCfg>().getByCareerGender(hero.get_career(), hero.get_gender()).role_audio;
		const std::string word = "sound/role/" + std::to_string(his) + ".mp3";
		writeFile(std::exchange(file, {}), the<Files>().read(word).value_or(""));
		the<Theatre>().callInNextTick([] { the<Event>().Trigger(ON_RECORD_AUDIO_COMPLETE); });
	}

	// The mixer identifies sounds by file name, so each one gets a new name.
	void play(const std::string &from) override
	{
		the<SoundManager>().pauseMusic();
		const std::string copy = the<Files>().writablePath() + fillPlaceholders(PLAYED, {++number});
		const std::string sound = readFile(from).value_or("");
		writeFile(copy, sound);
		if(isMp3(sound))
			the<Audio>().playEffectFile(copy);
		the<Timers>().after(LASTS, [copy] {
			removeFile(copy);
			the<Event>().Trigger(ON_VOICE_PLAY_COMPLETE);
			the<SoundManager>().resumeMusic();
		});
	}

	std::string file; // the file being recorded
	int number = 0;
};
}

std::unique_ptr<VoiceBackend> openVoiceBackend()
{
	if(the<PlatformSdk>().is_phone())
		return std::make_unique<PhoneVoice>();
	return std::make_unique<DeskVoice>();
}
