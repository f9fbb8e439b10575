#include "features/draw/DrawMusic.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"
#include <utility>

void DrawMusic::play()
{
	hush();
	if(!std::exchange(inPlace, true))
		the<SoundManager>().pauseMusic();
	tune = the<SoundManager>().playEffect("sound/ui/draw_bgm.mp3", true);
	the<SoundManager>().playEffect("sound/ui/draw_start.mp3");
}

void DrawMusic::hush()
{
	the<SoundManager>().stopEffect(std::exchange(tune, 0));
}

void DrawMusic::stop()
{
	hush();
	if(std::exchange(inPlace, false))
		the<SoundManager>().resumeMusic();
}
