/*
 * Fills a grid with emotion icons, each of which sends its code as an event, so the table needs no
 * access to the input line.
 */
#include "features/chat/EmotionUI.h"
#include "core/Format.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "features/chat/ChatEvents.h"

namespace {
constexpr int EMOTIONS = 48, COLUMNS = 8;
constexpr float CELL = 45;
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
	setScale(1.5f);

	// Close the table after a tap that hits no emotion.
	constexpr double CLOSE_DELAY = 0.02;
	addTouchListener({.began = [](const Touch &) { return true; },
					  .ended = [this](const Touch &) { run(sequence(wait(CLOSE_DELAY), removeSelf())); }});

	// The icons span 7 by 5 cells from the first position to the last. With 0.75 cells on each
	// side, that makes 8.5 by 6.5.
	auto &background = addNew<Panel>("common_tipskuang.png", Size{8.5f * CELL, 6.5f * CELL});
	background.setAnchor({0, 0});
	background.setPosition(-0.75f * CELL, -0.75f * CELL);

	for(int index = 0; index < EMOTIONS; index++) {
		// Numbers start at 1 and have two digits: index 0 uses "emotion_01.png" and sends "#01#".
		const std::string digits = fillPlaceholders("%02d", {index + 1});
		const std::string frame = "emotion_" + digits + ".png";
		if(!the<Frames>().find(frame))
			continue;
		auto &icon = addNew<MenuItem>(frame);
		// Index 10 is in row 1, column 2, at (90, 45). Rows are counted from the bottom, and a
		// missing frame leaves its cell empty.
		const int row = index / COLUMNS, column = index % COLUMNS;
		icon.setPosition(column * CELL, row * CELL);
		icon.onTap = [digits](int, MenuItem &) {
			the<SoundManager>().playTabClickEffect();
			the<Event>().Trigger(ON_EMOTION_ITEM_SELECT, "#" + digits + "#");
		};
	}
}
