#pragma once
#include <string>

// Music and sound effects, at the volumes that the player has set.
class SoundManager {
public:
	void playMusic(const std::string &file); // repeats the music forever
	int playEffect(const std::string &file, bool loop = false);
	void stopEffect(int id);
	void stopAllEffect();
	void setMusicVolume(float volume);
	void setEffectsVolume(float volume);
	void stopMusic();
	void pauseMusic();
	void resumeMusic();

	void playButtonClickEffect() { playEffect("sound/ui/click.wav"); }
	void playTabClickEffect() { playEffect("sound/ui/tab.wav"); }
	void playFlipEffect() { playEffect("sound/ui/flip.mp3"); }
	int playMainRoleEffect(int number) { return playEffect("sound/role/" + std::to_string(number) + ".mp3"); }
	int playBossEffect(int number) { return playEffect("sound/boss/" + std::to_string(number) + ".mp3"); }
};
