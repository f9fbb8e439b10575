#pragma once
#include "scene/map/View.h"
#include <array>
#include <map>

// For fights on a boat: the ground moves up and down, and the land passes by.
class BoatView : public View {
public:
	explicit BoatView(LeavingLayers &leaving);
	~BoatView() override;
	void update(double dt) override;
	void addProps(); // adds the props that move with the backgrounds

private:
	// A background consists of two copies with gaps. The pictures of one copy fill the gaps of the other. Returns the x
	// positions of the pictures within a copy.
	static std::vector<float> getPictureOffsets(int background);
	std::shared_ptr<Node> createBank(int background, int copy);
	void moveLand(float step);
	void rockBoat(double dt);
	Vec2 cameraTarget() const;

	LeavingLayers &leaving;
	std::map<int, std::array<std::shared_ptr<Node>, 2>> banks; // two copies of each background, by number
	bool isRising = true;
};
