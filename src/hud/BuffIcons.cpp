#include "hud/BuffIcons.h"
#include "battle/fighter/Obj.h"
#include "config/tables/SkillCfg.h"

namespace {
constexpr int IN_A_ROW = 6;
constexpr float APART = 48;
}

BuffIcons::BuffIcons(std::initializer_list<Node *> markers, int direction)
{
	the<Frames>().addSheet("images/skillIcons/buff");
	for(Node *marker : markers)
		for(int i = 0; marker && i < IN_A_ROW; i++) {
			auto &slot = marker->addNew<Sprite>();
			slot.setX(direction * i * APART);
			slot.setVisible(false);
			slots.push_back(&slot);
		}
}

void BuffIcons::showBuffsOf(const Obj &fighter)
{
	hide();
	auto slot = slots.begin();
	for(const SkillBuffRow *buff : fighter.buffs.activeBuffs())
		if(const FramePtr icon = the<Frames>().find(buff->icon); icon && slot != slots.end()) {
			(*slot)->setFrame(icon);
			(*slot++)->setVisible(true);
		}
}

void BuffIcons::hide()
{
	for(Sprite *slot : slots)
		slot->setVisible(false);
}
