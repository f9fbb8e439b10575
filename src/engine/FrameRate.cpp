#include "engine/FrameRate.h"
#include "engine/Label.h"
#include "engine/Painter.h"
#include <chrono>
#include <fmt/format.h>

FrameRate::FrameRate() = default;
FrameRate::~FrameRate() = default;

void FrameRate::draw(Painter &painter)
{
	frames++;
	const double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
	if(!label) {
		label = std::make_unique<Label>("", TextStyle{.size = 14, .outline = 2});
		label->setAnchor({0, 0});
		label->setPosition(6, 4);
	}
	if(now - since >= 0.5) {
		label->setText(fmt::format("{:.0f} fps  {} calls", frames / (now - since), painter.batches().size()));
		frames = 0;
		since = now;
	}
	label->drawOn(painter);
}
