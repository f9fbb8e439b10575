#pragma once
#include "engine/Timers.h"
#include <functional>
#include <map>
#include <memory>
#include <string>

// A sound device. All paths are full paths. A missing file plays nothing, but a missing music file still ends the
// previous music.
class AudioDevice {
public:
	virtual ~AudioDevice() = default;
	// Plays the file again and again, in place of the previous music. An empty path stops the music.
	virtual void playMusic(const std::string &path) = 0;
	virtual void setMusicPaused(bool paused) = 0;
	virtual bool playEffect(int id, const std::string &path, bool loop) = 0;
	static constexpr int ALL_EFFECTS = 0; // for stopEffect; no effect has this id
	virtual void stopEffect(int id) = 0;
	virtual void setVolumes(float music, float effects) = 0;
};

std::unique_ptr<AudioDevice> openAudioDevice(); // null if the machine has no sound device

// Music and sound effects. Everything works the same without a device, only silent.
class Audio {
public:
	~Audio() { setDevice(nullptr); }
	// Null turns the sound off. The current music and looping effects start again on the new device.
	void setDevice(std::unique_ptr<AudioDevice> newDevice);
	void reopenDevice(); // call this if the device was lost; retries until a device can be opened

	void playMusic(const std::string &file);
	void pauseMusic() { setMusicPaused(true); }
	void resumeMusic() { setMusicPaused(false); }
	void stopMusic();
	int playEffect(const std::string &file, bool loop = false); // returns the effect's id
	int playEffectFile(const std::string &path); // takes a full path, for files outside the resources
	void stopEffect(int id);
	void stopAllEffects();
	void setMusicVolume(float to) { setVolumes(to, effectVolume); }
	void setEffectsVolume(float to) { setVolumes(musicVolume, to); }

	std::function<void(const std::string &file)> onPlay; // for tests: called with the name of each file to be played
	const std::string &currentMusic() const { return musicFile; }

private:
	void setMusicPaused(bool paused);
	void startEffect(int id, const std::string &file, bool loop);
	void setVolumes(float music, float effects);

	std::unique_ptr<AudioDevice> device;
	std::string musicFile;
	bool isMusicPaused = false;
	std::map<int, std::string> loopingEffects; // file names by id
	float musicVolume = 1, effectVolume = 1;
	int lastId = 0;
	Timer reopenTimer;
};
