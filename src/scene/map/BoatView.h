#pragma once
#include "scene/map/View.h"
#include <map>

// For fights on a boat: the ground moves up and down, and the land passes by.
class BoatView : public View {
public:
	explicit BoatView(Leaving &leaving);
	~BoatView() override;
	void follow(double dt) override;
	void addProps(); // adds the props that move with the backgrounds

private:
	// The x positions of a background's pictures within each of its two copies. Each copy has every other picture;
	// together they always cover the whole map.
	static std::vector<float> turns(int number);
	void pass(float step);
	void bob(double dt);
	Vec2 target() const;

	Leaving &leaving;
	std::map<int, std::shared_ptr<Node>> banks; // two copies of each background, by `tagOf`
	bool up = true;
};
