#pragma once
#include "engine/Gauge.h"
#include <optional>

// The loading bar, with a light spot at its end. Its frames are in the sheet "ui/jiazai".
class ProcessBar : public Node {
public:
	ProcessBar();

	void setPercentage(float to); // without an animation; ends the current one
	float getPercentage() const { return bar->percent(); }
	// If an animation is still running, it jumps to its end first.
	void progressToPercentage(double seconds, float to, std::function<void()> done = {});
	void stopProgress();

private:
	Vec2 spotAt(float percent) const;

	std::shared_ptr<Gauge> bar;
	std::shared_ptr<Sprite> spot;
	std::optional<float> target;
};
