#pragma once
#include "engine/Node.h"
#include "net/ObjId.h"
#include <optional>

// A small picture of the whole battlefield on which marks follow those who stand in the scene. A mark goes when
// whom it follows has left.
class MiniMap : public Node {
public:
	// Where a mark stands whatever its object does.
	enum SpecificLocationType { SPECIFIC_LOCATION, CENTER_X, CENTER_Y, CENTER };

	MiniMap(std::shared_ptr<Node> picture, Size realMap);

	void setMiniMap(std::shared_ptr<Node> picture);
	void setRealMapSize(Size to) { sizeRealMap = to; }

	void addLegend(std::shared_ptr<Node> mark, ObjId follows);
	void addLegendWithSpecificLocation(std::shared_ptr<Node> mark, ObjId follows, SpecificLocationType held,
									   Vec2 at = {});
	void updateDisplay(); // each frame

private:
	struct Legend {
		std::shared_ptr<Node> mark;
		ObjId follows;
		std::optional<SpecificLocationType> held;
		Vec2 at;
	};
	void add(Legend legend);
	bool syncLegendPosition(const Legend &legend) const; // false when its object has left
	Vec2 CorrectPosition(const Legend &legend, Vec2 follows) const;

	std::shared_ptr<Node> sprMiniMap;
	std::vector<Legend> legends;
	Size sizeRealMap;
};
