/*
 * Shows a radio button's state by picture alone; callers track the selection.
 */
#pragma once
#include "engine/Sprite.h"

inline void setRadioButtonSelected(Sprite &button, bool selected)
{
	button.setFrame(selected ? "commonnew_danxuananniu_Selected.png" : "commonnew_danxuananniu_Normal.png");
}
