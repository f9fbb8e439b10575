#pragma once
#include "engine/Gauge.h"
#include <optional>

// The loading bar, with a light spot at its end. Its frames are in the sheet "ui/jiazai".
class ProcessBar : public Node {
public:
	ProcessBar();

	void setPercentage(float percent); // without an animation; ends the current one
	float getPercentage() const { return bar->percent(); }
	// If an animation is still running or was stopped, the bar jumps to its end first.
	void progressToPercentage(double seconds, float percent, std::function<void()> onDone = {});
	void stopProgress(); // the bar stays where it is

private:
	Vec2 lightPosition(float percent) const;

	std::shared_ptr<Gauge> bar;
	std::shared_ptr<Sprite> light;
	std::optional<float> target; // of the last animation; empty once it has reached its end
};
