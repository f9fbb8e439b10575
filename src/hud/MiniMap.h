#pragma once
#include "engine/Node.h"
#include "net/ObjId.h"
#include <optional>

// A small picture of the whole battlefield with marks that follow objects in the scene. A mark is removed when its
// object leaves the scene.
class MiniMap : public Node {
public:
	// Fixes the position of a mark, or one of its coordinates, regardless of the object.
	enum SpecificLocationType { SPECIFIC_LOCATION, CENTER_X, CENTER_Y, CENTER };

	MiniMap(std::shared_ptr<Node> picture, Size realMap);

	void setMiniMap(std::shared_ptr<Node> picture);
	void setRealMapSize(Size to) { sizeRealMap = to; }

	void addLegend(std::shared_ptr<Node> mark, ObjId followedId);
	void addLegendWithSpecificLocation(std::shared_ptr<Node> mark, ObjId followedId, SpecificLocationType locationType,
									   Vec2 at = {});
	void updateDisplay(); // called each frame

private:
	struct Legend {
		std::shared_ptr<Node> mark;
		ObjId followedId;
		std::optional<SpecificLocationType> locationType;
		Vec2 specificLocation;
	};
	void insertLegend(Legend legend);
	bool syncLegendPosition(const Legend &legend) const; // false when the object of the mark has left the scene
	Vec2 CorrectPosition(const Legend &legend, Vec2 objPosition) const;

	std::shared_ptr<Node> sprMiniMap;
	std::vector<Legend> legends;
	Size sizeRealMap;
};
