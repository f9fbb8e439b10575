/*
 * Checks sound playback at two levels. Some tests drive the device from openAudioDevice directly
 * and ask SDL_mixer what is playing or which samples it mixed. Others drive the<Audio>(), which
 * passes orders on to the device that it was given: either a real one or a Recorder, whose text
 * shows the orders and their sequence. A Runtime must exist before the<Audio>() or the<Files>() is
 * used, and the driver must be chosen before a real device is opened.
 */
#include "engine/Audio.h"
#include "TestFiles.h"
#include "core/Format.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Theatre.h"
#include <SDL_mixer.h>
#include <SDL_timer.h>
#include <algorithm>
#include <gtest/gtest.h>
#include <span>

namespace {
// Writes a line for each order that it gets.
struct Recorder : AudioDevice {
	explicit Recorder(std::string &log) : log(log) {}
	// Logs just the file name, so that the expected text does not depend on the source folder.
	// Without a slash, rfind gives npos, npos + 1 is 0, and the whole path is kept; an empty path
	// logs "music ".
	void playMusic(const std::string &path) override { log += "music " + path.substr(path.rfind('/') + 1) + "\n"; }
	void setMusicPaused(bool paused) override { log += paused ? "pause\n" : "resume\n"; }
	bool playEffect(int id, const std::string &, bool loop) override
	{
		log += fillPlaceholders("effect %d %s\n", {id, loop});
		return true;
	}
	void stopEffect(int id) override { log += fillPlaceholders("stop %d\n", {id}); }
	void setVolumes(float music, float effects) override
	{
		log += fillPlaceholders("volumes %.1f %.1f\n", {music, effects});
	}
	std::string &log;
};
}

// Uses SDL's dummy device, which makes no sound.
TEST(Audio, PlaysEachFileTypeAndToleratesMissingFiles)
{
	// SDL reads this variable when its audio starts, so it must be set before the device is
	// opened.
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	Runtime run;
	const std::string root = SOURCE_ROOT "/res/sound/ui/";
	auto device = openAudioDevice();
	ASSERT_TRUE(device);
	EXPECT_TRUE(device->playEffect(1, root + "click.wav", false));
	EXPECT_TRUE(device->playEffect(2, root + "alert.mp3", true));
	EXPECT_FALSE(device->playEffect(3, root + "none.wav", false));

	the<Files>().setSearchPaths({root});
	auto &audio = the<Audio>();
	audio.setDevice(std::move(device));
	audio.playMusic("alert.mp3");
	audio.pauseMusic();
	audio.resumeMusic();
	audio.playMusic("none.mp3");

	const int click = audio.playEffect("click.wav", true);
	// A missing file still uses up an id, so callers can pass the result to stopEffect without
	// checking it.
	const int missingSound = audio.playEffect("none.wav");
	EXPECT_GT(click, 0);
	EXPECT_GT(missingSound, click);
	audio.stopEffect(click);
	audio.stopEffect(missingSound);
	audio.stopAllEffects();
}

TEST(Audio, MusicContinuesAfterTheDeviceIsReopened)
{
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/sound/ui/"});
	auto &audio = the<Audio>();
	audio.setDevice(openAudioDevice());
	audio.playMusic("alert.mp3");

	audio.reopenDevice();
	EXPECT_FALSE(Mix_PlayingMusic());

	// Reopening does not restart the tune by itself. It must be playing again once these ticks
	// have let 5 seconds pass.
	the<Theatre>().tick(0);
	the<Theatre>().tick(5);
	EXPECT_TRUE(Mix_PlayingMusic());
}

TEST(Audio, SameSoundIsNotPlayedManyTimesAtOnce)
{
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	const auto device = openAudioDevice();
	ASSERT_TRUE(device);
	// Every request must report success, even though fewer than six channels may end up playing.
	for(int id = 1; id <= 6; id++)
		EXPECT_TRUE(device->playEffect(id, SOURCE_ROOT "/res/sound/monster/232.wav", false));
	EXPECT_LT(Mix_Playing(-1), 6); // usually 1, more only if the machine was too slow

	device->stopEffect(1);
	device->playEffect(7, SOURCE_ROOT "/res/sound/monster/232.wav", false);
	EXPECT_GT(Mix_Playing(-1), 0) << "a sound can be played again after it was stopped";
}

TEST(Audio, SimultaneousSoundsAreNotClipped)
{
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	const auto device = openAudioDevice();
	ASSERT_TRUE(device);

	float loudest = 0;
	const auto updateLoudest = [](void *loudest, Uint8 *mixedSamples, int size) {
		auto &maximum = *static_cast<float *>(loudest);
		// The size is in bytes: 4096 bytes are 1024 samples. The cast is right only while the
		// device mixes in float format.
		for(const float sample : std::span(reinterpret_cast<float *>(mixedSamples), size / sizeof(float)))
			maximum = std::max(maximum, std::abs(sample));
	};
	Mix_SetPostMix(updateLoudest, &loudest);
	for(int weapon = 111; weapon <= 117; weapon++)
		EXPECT_TRUE(
			device->playEffect(weapon, fillPlaceholders(SOURCE_ROOT "/res/sound/skill/%d.wav", {weapon}), false));
	while(Mix_Playing(-1))
		SDL_Delay(10);
	// The callback writes to a local variable from the audio thread, so it is removed before that
	// variable is read or goes out of scope.
	Mix_SetPostMix(nullptr, nullptr);

	// The lower limit keeps silence from passing the test.
	EXPECT_GT(loudest, 0.5);
	EXPECT_LE(loudest, 1) << "samples above 1 would be clipped";
}

TEST(Audio, VolumeIsLoweredGraduallyBeforeALoudPeak)
{
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	const auto device = openAudioDevice();
	ASSERT_TRUE(device);

	constexpr size_t SAMPLES_PER_CALL = 2048, PEAK = SAMPLES_PER_CALL + 100; // numbers of samples
	std::vector<float> sound(3 * SAMPLES_PER_CALL, 0.5f), played;
	// One sample at twice the full level, in the second of three blocks. It must come out as 1, so
	// the volume has to be halved by then.
	sound[PEAK] = 2;
	const auto recordSamples = [](void *played, Uint8 *mixedSamples, int size) {
		for(const float sample : std::span(reinterpret_cast<float *>(mixedSamples), size / sizeof(float)))
			static_cast<std::vector<float> *>(played)->push_back(sample);
	};
	Mix_SetPostMix(recordSamples, &played);
	// SDL_mixer does not copy these samples, so the vector must outlive the chunk.
	const std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)> chunk(
		Mix_QuickLoad_RAW(reinterpret_cast<Uint8 *>(sound.data()), sound.size() * sizeof(float)), Mix_FreeChunk);
	Mix_PlayChannel(-1, chunk.get(), 0);
	while(Mix_Playing(-1))
		SDL_Delay(10);
	Mix_SetPostMix(nullptr, nullptr);

	const size_t peak = std::ranges::max_element(played) - played.begin();
	ASSERT_NEAR(played[peak], 1, 0.001);
	// Only drops are limited; the rise from silence to the sound is allowed. Halving the volume at
	// once would take a sample from 0.5 to 0.25 and fail, while a slow fade stays within 0.01 per
	// sample.
	for(size_t i = 1; i < peak; i++)
		ASSERT_GT(played[i], played[i - 1] - 0.01) << "the volume drops at sample " << i;
}

TEST(Audio, ClickIsPlayedWhileManySoundsAreLooping)
{
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	const auto device = openAudioDevice();
	ASSERT_TRUE(device);
	const std::string root = SOURCE_ROOT "/res/sound/";

	int id = 0;
	// The results are ignored, because a looping sound may be refused here. Only the click
	// afterwards has to be accepted.
	for(auto &sound : listDirectory(root + "monster"))
		device->playEffect(++id, root + "monster/" + sound, true);
	EXPECT_GT(id, 24);
	EXPECT_TRUE(device->playEffect(++id, root + "ui/click.wav", false));
}

TEST(Audio, NewDeviceReceivesTheVolumesAndAllLaterChanges)
{
	// The recorder keeps a reference to this string, so it is declared before the runtime and
	// outlives it.
	std::string log;

	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/sound/ui/"});
	auto &audio = the<Audio>();
	audio.setMusicVolume(0.5);
	audio.setDevice(std::make_unique<Recorder>(log));
	// 7 is limited to 1, so the second "volumes" line equals the first, which was sent when the
	// device was set.
	audio.setEffectsVolume(7);

	audio.playMusic("alert.mp3");
	audio.pauseMusic();
	audio.resumeMusic();
	const int effect = audio.playEffect("click.wav", true);
	audio.stopEffect(effect);
	// The device has no order for stopping music; it gets playMusic with an empty path, logged as
	// "music " without a name.
	audio.stopMusic();
	EXPECT_EQ(log, "volumes 0.5 1.0\nvolumes 0.5 1.0\nmusic alert.mp3\npause\nresume\neffect 1 true\nstop 1\nmusic \n");
}

TEST(Audio, NewDeviceContinuesWhatTheLostOnePlayed)
{
	std::string log;
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/sound/ui/"});
	auto &audio = the<Audio>();
	audio.playMusic("alert.mp3");
	audio.pauseMusic();
	// The three effects get the ids 1, 2 and 3 although no device is set. The first does not loop
	// and the second is stopped, so the new device is asked for number 3 alone.
	audio.playEffect("click.wav");
	audio.stopEffect(audio.playEffect("click.wav", true));
	audio.playEffect("click.wav", true);

	audio.setDevice(std::make_unique<Recorder>(log));
	EXPECT_EQ(log, "volumes 1.0 1.0\nmusic alert.mp3\npause\neffect 3 true\n");
}

// An MP3 has a short silence at both ends. The player can skip it only if the encoder noted its length in a LAME
// header.
TEST(Audio, TunesLoopWithoutAGap)
{
	const std::string folder = SOURCE_ROOT "/res/sound/scene";
	const auto tunes = listDirectory(folder);
	EXPECT_GE(tunes.size(), 3u);
	for(auto &tune : tunes)
		if(tune.ends_with(".mp3")) {
			// A file without the word fails too, because find then returns npos, the largest
			// possible value.
			EXPECT_LT(readFile(folder + "/" + tune)->find("LAME"), 500u) << tune;
		}
}
