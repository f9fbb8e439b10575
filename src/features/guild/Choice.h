#pragma once
#include "engine/Sprite.h"

// Shows a radio button as selected or not.
inline void showChoice(Sprite &mark, bool chosen)
{
	mark.setFrame(chosen ? "commonnew_danxuananniu_Selected.png" : "commonnew_danxuananniu_Normal.png");
}
