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
	void fit(std::span<float> samples)
	{
		for(const float sample : samples) {
			gain = std::min(gain + RISE, 1 / std::max(1.0f, std::abs(sample)));
			waiting.push_back({sample, gain});
		}
		for(size_t i = waiting.size(); i-- > 1;)
			waiting[i - 1].gain = std::min(waiting[i - 1].gain, waiting[i].gain + FALL);
		for(size_t i = 0; i < samples.size(); i++)
			samples[i] = waiting[i].sample * waiting[i].gain;
		waiting.erase(waiting.begin(), waiting.begin() + samples.size());
	}

private:
	// The delay in samples. It has to be a multiple of the number of speakers, otherwise the speakers would be swapped.
	// This number is a multiple of all numbers up to eight.
	static constexpr int AHEAD = 840;
	static constexpr float FALL = 1.0f / AHEAD, RISE = 1 / 20000.0f; // change of the volume per sample
	struct Waiting {
		float sample = 0, gain = 1;
	};

	std::vector<Waiting> waiting = std::vector<Waiting>(AHEAD);
	float gain = 1;
};

// Plays sounds with SDL's mixer. Recent sounds stay loaded, since the same few are played again and again.
class Mixer : public AudioDevice {
public:
	Mixer()
	{
		Mix_AllocateChannels(CHANNELS);
		const auto fit = [](int, void *sum, int size, void *limiter) {
			static_cast<Limiter *>(limiter)->fit({static_cast<float *>(sum), size / sizeof(float)});
		};
		Mix_RegisterEffect(MIX_CHANNEL_POST, fit, nullptr, &limiter);
	}

	~Mixer() override
	{
		Mix_HaltChannel(-1);
		Mix_HaltMusic();
		sounds.clear();
		for(auto &it : playing)
			it = {};
		track.reset();
		Mix_CloseAudio();
	}

	void playMusic(const std::string &path) override
	{
		Mix_HaltMusic();
		track.reset(path.empty() ? nullptr : Mix_LoadMUS(path.c_str()));
		if(track)
			Mix_PlayMusic(track.get(), -1);
	}

	void setMusicPaused(bool paused) override { paused ? Mix_PauseMusic() : Mix_ResumeMusic(); }

	bool playEffect(int id, const std::string &path, bool loop) override
	{
		const auto sound = load(path);
		if(sound && !loop && hasJustBegun(sound))
			return true;
		const int channel = sound ? Mix_GroupAvailable(-1) : -1;
		if(channel < 0)
			return false;
		Mix_Volume(channel, loudness * std::min(1.0, CLEAR / (Mix_Playing(-1) + 1.0)));
		Mix_PlayChannel(channel, sound.get(), loop ? -1 : 0);
		playing[channel] = {id, sound, SDL_GetTicks()};
		return true;
	}

	void stopEffect(int id) override // 0 stops all effects
	{
		for(int channel = 0; channel < CHANNELS; channel++)
			if(id == 0 || playing[channel].id == id) {
				Mix_HaltChannel(channel);
				playing[channel] = {};
			}
	}

	void setVolumes(float music, float effects) override
	{
		Mix_VolumeMusic(music * MIX_MAX_VOLUME);
		loudness = effects * MIX_MAX_VOLUME;
		Mix_Volume(-1, loudness);
	}

private:
	using Sound = std::shared_ptr<Mix_Chunk>;
	static constexpr int CHANNELS = 48;
	// If more sounds than this play at once, new ones are quieter, so that a fight with many monsters isn't just noise.
	static constexpr double CLEAR = 6;
	static constexpr size_t KEPT = 64;
	struct Playing {
		int id = 0;
		Sound sound;
		Uint32 since = 0; // when the sound began, in milliseconds
	};

	// Whether the same sound began a moment ago. An attack on several targets plays the same sound for each of them in
	// the same frame. Together they would only be louder or distorted, so playing one is enough.
	bool hasJustBegun(const Sound &sound) const
	{
		constexpr Uint32 AT_ONCE = 40; // milliseconds
		return std::ranges::any_of(playing,
								   [&](auto &it) { return it.sound == sound && SDL_GetTicks() - it.since < AT_ONCE; });
	}

	Sound load(const std::string &path)
	{
		auto &sound = sounds[path];
		if(!sound)
			sound = Sound(Mix_LoadWAV(path.c_str()), [](Mix_Chunk *chunk) { Mix_FreeChunk(chunk); });
		const Sound found = sound;
		if(sounds.size() > KEPT)
			std::erase_if(sounds, [&](auto &entry) { return entry.second.use_count() == 1; });
		return found;
	}

	std::unordered_map<std::string, Sound> sounds;
	Playing playing[CHANNELS];
	int loudness = MIX_MAX_VOLUME;
	Limiter limiter;
	std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> track{nullptr, Mix_FreeMusic};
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
