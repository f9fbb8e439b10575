/*
 * Passes sound requests on to the engine's Audio object and keeps no state of its own.
 */
#include "core/SoundManager.h"
#include "core/FunctionMonitor.h"
#include "core/SettingManager.h"
#include "engine/Audio.h"
#include "engine/Runtime.h"

void SoundManager::playMusic(const std::string &file)
{
	the<Audio>().playMusic(file);
	// Reads the setting at each start of music, which replaces a volume set earlier through
	// setMusicVolume. The result can be dereferenced because this key has a row in the settings
	// table.
	setMusicVolume(*the<SettingManager>().getSettingByKey(SETTING_KEY_MUSIC_VOLUME));
}

int SoundManager::playEffect(const std::string &file, bool loop)
{
	const Monitored here("SoundManager::playEffect");
	return the<Audio>().playEffect(file, loop);
}

void SoundManager::stopEffect(int id)
{
	if(id > 0) // 0 stands for no effect
		the<Audio>().stopEffect(id);
}

void SoundManager::stopAllEffect()
{
	the<Audio>().stopAllEffects();
}
void SoundManager::setMusicVolume(float volume)
{
	the<Audio>().setMusicVolume(volume);
}
void SoundManager::setEffectsVolume(float volume)
{
	the<Audio>().setEffectsVolume(volume);
}
void SoundManager::stopMusic()
{
	the<Audio>().stopMusic();
}
void SoundManager::pauseMusic()
{
	the<Audio>().pauseMusic();
}
void SoundManager::resumeMusic()
{
	the<Audio>().resumeMusic();
}
