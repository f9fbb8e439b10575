#include "engine/Audio.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

void Audio::use(std::unique_ptr<AudioDevice> its)
{
	device = std::move(its);
	setVolumes(musicVolume, effectVolume);
	if(device && !playing.empty())
		device->music(the<Files>().resolve(playing));
}

void Audio::reopen()
{
	use(nullptr);
	reopening = the<Timers>().every(2, [this](double) {
		use(openAudioDevice());
		if(device)
			reopening.stop();
	});
}

void Audio::playMusic(const std::string &file)
{
	playing = file;
	if(onPlay)
		onPlay(file);
	if(device)
		device->music(the<Files>().resolve(file));
}

void Audio::stopMusic()
{
	playing.clear();
	if(device)
		device->music({});
}

void Audio::pause(bool paused)
{
	if(device)
		device->pauseMusic(paused);
}

int Audio::playEffect(const std::string &file, bool loop)
{
	if(onPlay)
		onPlay(file);
	const std::string path = device ? the<Files>().resolve(file) : std::string();
	if(!path.empty())
		device->effect(lastId + 1, path, loop);
	return ++lastId;
}

int Audio::playFile(const std::string &path)
{
	if(device)
		device->effect(lastId + 1, path, false);
	return ++lastId;
}

void Audio::stopEffect(int id)
{
	if(device)
		device->stopEffect(id);
}

void Audio::stopAllEffects()
{
	stopEffect(0);
}

void Audio::setVolumes(float music, float effects)
{
	musicVolume = std::clamp(music, 0.0f, 1.0f);
	effectVolume = std::clamp(effects, 0.0f, 1.0f);
	if(device)
		device->volumes(musicVolume, effectVolume);
}
