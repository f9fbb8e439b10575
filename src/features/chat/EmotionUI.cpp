#include "features/chat/EmotionUI.h"
#include "core/Format.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "features/chat/ChatEvents.h"

namespace {
constexpr int EMOTIONS = 48, IN_ROW = 8;
constexpr float CELL = 45, SCALE = 1.5f;
constexpr double LINGERS = 0.02; // seconds until the table closes after a tap that hits no emotion
}

void EmotionUI::showIn(Node &parent)
{
	parent.removeChildren();
	parent.addNew<EmotionUI>();
}

EmotionUI::EmotionUI()
{
	for(const char *sheet : {"images/emotion/emotion", "ui/common"})
		the<Frames>().addSheet(sheet);
	setScale(SCALE);
	addTouchListener({.began = [](const Touch &) { return true; },
					  .ended = [this](const Touch &) { run(sequence(wait(LINGERS), removeSelf())); }});
	auto &ground = addNew<Panel>("common_tipskuang.png", Size{8.5f * CELL, 6.5f * CELL});
	ground.setAnchor({0, 0});
	ground.setPosition(-0.75f * CELL, -0.75f * CELL);
	for(int number = 1; number <= EMOTIONS; number++) {
		const std::string digits = fillPlaceholders("%02d", {number}), frame = "emotion_" + digits + ".png";
		if(!the<Frames>().find(frame))
			continue;
		auto &icon = addNew<MenuItem>(frame);
		icon.setPosition((number - 1) % IN_ROW * CELL, (number - 1) / IN_ROW * CELL);
		icon.onTap = [digits](int, MenuItem &) {
			the<SoundManager>().playTabClickEffect();
			the<Event>().Trigger(ON_EMOTION_ITEM_SELECT, "#" + digits + "#");
		};
	}
}
