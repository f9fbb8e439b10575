/*
 * Counts its own calls and renews the label's text about twice a second.
 */
#include "engine/FrameRate.h"
#include "engine/Label.h"
#include "engine/Painter.h"
#include <chrono>

FrameRate::FrameRate() = default;
FrameRate::~FrameRate() = default;

void FrameRate::draw(Painter &painter)
{
	constexpr double INTERVAL = 0.5; // seconds between two measurements
	if(!label) {
		label = std::make_unique<Label>("", TextStyle{.size = 14, .outline = 2});
		label->setAnchor({0, 0});
		label->setPosition(6, 4);
	}

	frames++;
	const double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
	const double seconds = now - measuredSince;
	// Dividing by the time that really passed keeps the rate right when a frame comes late: 31
	// frames in 0.52 seconds give 60 fps.
	if(seconds >= INTERVAL) {
		label->setText(std::to_string(std::lround(frames / seconds)) + " fps  " +
					   std::to_string(painter.batches().size()) + " calls");
		frames = 0;
		measuredSince = now;
	}
	label->drawOn(painter);
}
