#pragma once
#include "engine/Sprite.h"

// The mark of one of several, of which one is chosen.
inline void showChoice(Sprite &mark, bool chosen)
{
	mark.setFrame(chosen ? "commonnew_danxuananniu_Selected.png" : "commonnew_danxuananniu_Normal.png");
}
