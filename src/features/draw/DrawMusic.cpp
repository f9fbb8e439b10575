/*
 * Plays the lottery's music as a looping effect while the town's music is paused. It remembers
 * whether it has paused the town's music, so repeated calls of play() or stop() pause and resume
 * it only once.
 */
#include "features/draw/DrawMusic.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"

void DrawMusic::play()
{
	// Otherwise the loop of the previous draw would play on, and its id would be lost.
	silenceUntilNextDraw();
	if(!isTownMusicPaused) {
		isTownMusicPaused = true;
		the<SoundManager>().pauseMusic();
	}
	constexpr bool LOOP = true;
	effectId = the<SoundManager>().playEffect("sound/ui/draw_bgm.mp3", LOOP);
	the<SoundManager>().playEffect("sound/ui/draw_start.mp3");
}

void DrawMusic::silenceUntilNextDraw()
{
	the<SoundManager>().stopEffect(effectId);
	effectId = 0;
}

void DrawMusic::stop()
{
	silenceUntilNextDraw();
	if(isTownMusicPaused) {
		isTownMusicPaused = false;
		the<SoundManager>().resumeMusic();
	}
}
