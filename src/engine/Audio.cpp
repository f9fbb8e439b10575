/*
 * Remembers the music, its pause, the volumes and the looping effects, and passes them on to a
 * device if there is one. Because this state is kept without a device too, setDevice can restore
 * it on a new one. Effects that don't loop aren't remembered, so they are lost without a device.
 */
#include "engine/Audio.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

void Audio::setDevice(std::unique_ptr<AudioDevice> newDevice)
{
	device = std::move(newDevice);
	if(!device)
		return;

	// Before any sound starts, so that nothing is heard at the wrong volume.
	setVolumes(musicVolume, effectVolume);
	if(!musicFile.empty())
		device->playMusic(the<Files>().findPath(musicFile));
	if(isMusicPaused)
		device->setMusicPaused(true);
	constexpr bool LOOP = true;
	// Keeps the ids that playEffect returned, so that callers can still stop these effects.
	for(auto &[id, file] : loopingEffects)
		startEffect(id, file, LOOP);
}

void Audio::reopenDevice()
{
	setDevice(nullptr);
	reopenTimer = the<Timers>().every(2, [this](double) {
		setDevice(openAudioDevice());
		if(device)
			reopenTimer.stop();
	});
}

void Audio::playMusic(const std::string &file)
{
	musicFile = file;
	isMusicPaused = false;
	if(onPlay)
		onPlay(file);
	if(device)
		device->playMusic(the<Files>().findPath(file));
}

void Audio::stopMusic()
{
	musicFile.clear();
	if(device)
		device->playMusic({});
}

void Audio::setMusicPaused(bool paused)
{
	isMusicPaused = paused;
	if(device)
		device->setMusicPaused(paused);
}

int Audio::playEffect(const std::string &file, bool loop)
{
	if(onPlay)
		onPlay(file);
	// Counts up before use, so the first id is 1 and 0 stays free for ALL_EFFECTS.
	lastId++;
	if(loop)
		loopingEffects[lastId] = file;
	startEffect(lastId, file, loop);
	return lastId;
}

void Audio::startEffect(int id, const std::string &file, bool loop)
{
	const std::string path = device ? the<Files>().findPath(file) : std::string();
	if(!path.empty())
		device->playEffect(id, path, loop);
}

int Audio::playEffectFile(const std::string &path)
{
	lastId++;
	if(device)
		device->playEffect(lastId, path, false);
	return lastId;
}

void Audio::stopEffect(int id)
{
	if(id == AudioDevice::ALL_EFFECTS)
		loopingEffects.clear();
	else
		loopingEffects.erase(id);
	if(device)
		device->stopEffect(id);
}

void Audio::stopAllEffects()
{
	stopEffect(AudioDevice::ALL_EFFECTS);
}

void Audio::setVolumes(float music, float effects)
{
	musicVolume = std::clamp(music, 0.0f, 1.0f);
	effectVolume = std::clamp(effects, 0.0f, 1.0f);
	if(device)
		device->setVolumes(musicVolume, effectVolume);
}
