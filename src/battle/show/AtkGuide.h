#pragma once
#include "battle/show/Graph.h"

// The arrow over a monster that tells a new player whom to attack.
class AtkGuide : public Graph {
public:
	static std::shared_ptr<AtkGuide> create(int resId, int guideId, const std::string &movement = {},
											const std::string &title = {});
	AtkGuide(int resId, int guideId, const std::string &title) : Graph(resId), guideId(guideId), title(title) {}

	int getGuideId() const { return guideId; }

protected:
	void initAfterResLoaded() override;

private:
	const int guideId;
	const std::string title;
};
