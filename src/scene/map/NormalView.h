#pragma once
#include "scene/map/View.h"

// The usual view: the camera follows the hero through the current area, and on to the next.
class NormalView : public View {
public:
	void update(double dt) override;
	void moveLayers(Vec2 at); // moves the game layer, the backgrounds and the foreground

private:
	Vec2 cameraTarget() const;
};
