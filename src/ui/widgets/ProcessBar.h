#pragma once
#include "engine/Gauge.h"
#include <optional>

// The loading bar, with a light spot where it ends. Its frames lie in the sheet "ui/jiazai".
class ProcessBar : public Node {
public:
	ProcessBar();

	void setPercentage(float to); // at once, ending any progress
	float getPercentage() const { return bar->percent(); }
	// A progress that is still under way jumps to its end first.
	void progressToPercentage(double seconds, float to, std::function<void()> done = {});
	void stopProgress();

private:
	Vec2 spotAt(float percent) const;

	std::shared_ptr<Gauge> bar;
	std::shared_ptr<Sprite> spot;
	std::optional<float> target;
};
