/*
 * Fills the two labels with the skill and description given at construction.
 */
#include "features/mount/ZuoqiTrainShowUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"

void ZuoqiTrainShowUI::initUI()
{
	node<Label>("ttfSkill").setText(text("mount.active_skill") + skill);
	node<Label>("ttfDesc").setText(description);
}
