#include "engine/Audio.h"
#include <SDL.h>
#include <SDL_mixer.h>
#include <span>

namespace {
// Several sounds together can be louder than the device can play. The device would cut off the peaks, which crackles.
// Instead, this class lowers the volume of all sounds for a moment. It delays them by a few milliseconds, so that the
// volume can fall before a peak is played, even if the peak only arrives with the next call.
class Limiter {
public:
	void limit(std::span<float> samples)
	{
		for(const float sample : samples) {
			const float allowedVolume = 1 / std::max(1.0f, std::abs(sample));
			volume = std::min(volume + RISE, allowedVolume);
			delayedSamples.push_back({sample, volume});
		}

		// Lower the volume in time before each peak.
		for(size_t i = delayedSamples.size() - 1; i > 0; i--) {
			float &previousVolume = delayedSamples[i - 1].volume;
			previousVolume = std::min(previousVolume, delayedSamples[i].volume + FALL);
		}

		for(size_t i = 0; i < samples.size(); i++)
			samples[i] = delayedSamples[i].sample * delayedSamples[i].volume;
		delayedSamples.erase(delayedSamples.begin(), delayedSamples.begin() + samples.size());
	}

private:
	// The delay in samples. It has to be a multiple of the number of speakers, otherwise the speakers would be swapped.
	// This number is a multiple of all numbers up to eight.
	static constexpr int DELAY = 840;
	static constexpr float FALL = 1.0f / DELAY, RISE = 1 / 20000.0f; // change of the volume per sample
	struct DelayedSample {
		float sample = 0, volume = 1;
	};

	std::vector<DelayedSample> delayedSamples = std::vector<DelayedSample>(DELAY);
	float volume = 1;
};

// Plays sounds with SDL's mixer. Recent sounds stay loaded, since the same few are played again and again.
class Mixer : public AudioDevice {
public:
	Mixer()
	{
		Mix_AllocateChannels(CHANNELS);
		const auto limitVolume = [](int, void *samples, int size, void *limiter) {
			static_cast<Limiter *>(limiter)->limit({static_cast<float *>(samples), size / sizeof(float)});
		};
		Mix_RegisterEffect(MIX_CHANNEL_POST, limitVolume, nullptr, &limiter);
	}

	~Mixer() override
	{
		Mix_HaltChannel(-1);
		Mix_HaltMusic();
		sounds.clear();
		for(auto &effect : playing)
			effect = {};
		music.reset();
		Mix_CloseAudio();
	}

	void playMusic(const std::string &path) override
	{
		Mix_HaltMusic();
		music.reset(path.empty() ? nullptr : Mix_LoadMUS(path.c_str()));
		if(music)
			Mix_PlayMusic(music.get(), -1);
	}

	void setMusicPaused(bool paused) override
	{
		if(paused)
			Mix_PauseMusic();
		else
			Mix_ResumeMusic();
	}

	bool playEffect(int id, const std::string &path, bool loop) override
	{
		const Sound sound = load(path);
		if(!sound)
			return false;
		if(!loop && hasJustBegun(sound))
			return true;
		const int channel = Mix_GroupAvailable(-1);
		if(channel < 0)
			return false;

		const int soundCount = Mix_Playing(-1) + 1;
		Mix_Volume(channel, effectVolume * std::min(1.0, MAX_LOUD_SOUNDS / soundCount));
		Mix_PlayChannel(channel, sound.get(), loop ? -1 : 0);
		playing[channel] = {id, sound, SDL_GetTicks()};
		return true;
	}

	void stopEffect(int id) override
	{
		for(int channel = 0; channel < CHANNELS; channel++)
			if(id == ALL_EFFECTS || playing[channel].id == id) {
				Mix_HaltChannel(channel);
				playing[channel] = {};
			}
	}

	void setVolumes(float newMusicVolume, float newEffectVolume) override
	{
		Mix_VolumeMusic(newMusicVolume * MIX_MAX_VOLUME);
		effectVolume = newEffectVolume * MIX_MAX_VOLUME;
		Mix_Volume(-1, effectVolume);
	}

private:
	using Sound = std::shared_ptr<Mix_Chunk>;
	static constexpr int CHANNELS = 48;
	// If more sounds than this play at once, new ones are quieter, so that a fight with many monsters isn't just noise.
	static constexpr double MAX_LOUD_SOUNDS = 6;
	struct PlayingEffect {
		int id = 0;
		Sound sound;
		Uint32 startTime = 0; // in milliseconds
	};

	// Whether the same sound began a moment ago. An attack on several targets plays the same sound for each of them in
	// the same frame. Together they would only be louder or distorted, so playing one is enough.
	bool hasJustBegun(const Sound &sound) const
	{
		constexpr Uint32 ONE_MOMENT = 40; // milliseconds
		return std::ranges::any_of(playing, [&](auto &effect) {
			return effect.sound == sound && SDL_GetTicks() - effect.startTime < ONE_MOMENT;
		});
	}

	Sound load(const std::string &path)
	{
		constexpr size_t MAX_LOADED_SOUNDS = 64; // beyond this number, sounds that aren't playing are freed
		auto &knownSound = sounds[path];
		if(!knownSound)
			knownSound = Sound(Mix_LoadWAV(path.c_str()), [](Mix_Chunk *chunk) { Mix_FreeChunk(chunk); });
		const Sound sound = knownSound; // keeps it from being freed in the next line
		if(sounds.size() > MAX_LOADED_SOUNDS)
			std::erase_if(sounds, [&](auto &entry) { return entry.second.use_count() == 1; });
		return sound;
	}

	std::unordered_map<std::string, Sound> sounds;
	PlayingEffect playing[CHANNELS];
	int effectVolume = MIX_MAX_VOLUME;
	Limiter limiter;
	std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> music{nullptr, Mix_FreeMusic};
};
}

std::unique_ptr<AudioDevice> openAudioDevice()
{
	if(const char *driver = SDL_GetCurrentAudioDriver()) {
		// Without this hint, SDL would use the sound card directly while the sound server is down.
		SDL_SetHint(SDL_HINT_AUDIODRIVER, driver);
		SDL_QuitSubSystem(SDL_INIT_AUDIO); // SDL doesn't reconnect to a sound server that was restarted
	}
	if(Mix_OpenAudio(44100, AUDIO_F32SYS, 2, 1024) != 0)
		return nullptr;
	return std::make_unique<Mixer>();
}
