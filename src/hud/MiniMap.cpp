#include "hud/MiniMap.h"
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "scene/Scene.h"

namespace {
// Keeps a mark completely inside the picture. A mark that is wider than the picture is centred.
float inside(float at, float width, float whole)
{
	return width < whole ? std::clamp(at, width / 2, whole - width / 2) : whole / 2;
}
}

MiniMap::MiniMap(std::shared_ptr<Node> picture, Size realMap) : sizeRealMap(realMap)
{
	setMiniMap(std::move(picture));
	everyFrame([this](double) { updateDisplay(); });
}

void MiniMap::setMiniMap(std::shared_ptr<Node> picture)
{
	if(!picture)
		return cclog("setMiniMap parameters not correct");
	if(sprMiniMap)
		sprMiniMap->remove();
	sprMiniMap = std::move(picture);
	sprMiniMap->setAnchor({0, 0});
	const Rect its = sprMiniMap->boundsInParent();
	setSize({its.width, its.height});
	Node::add(sprMiniMap, -1);
}

void MiniMap::addLegend(std::shared_ptr<Node> mark, ObjId followedId)
{
	insertLegend({std::move(mark), followedId, {}, {}});
}

void MiniMap::addLegendWithSpecificLocation(std::shared_ptr<Node> mark, ObjId followedId,
											SpecificLocationType locationType, Vec2 at)
{
	insertLegend({std::move(mark), followedId, locationType, at});
}

void MiniMap::insertLegend(Legend legend)
{
	if(!legend.mark)
		return cclog("-------addLegend parameters not correct ---------");
	Node::add(legend.mark);
	legends.push_back(std::move(legend));
	updateDisplay();
}

void MiniMap::updateDisplay()
{
	std::erase_if(legends, [this](auto &legend) {
		const bool there = syncLegendPosition(legend);
		if(!there)
			legend.mark->remove();
		return !there;
	});
}

bool MiniMap::syncLegendPosition(const Legend &legend) const
{
	const Obj *obj = the<Scene>().findObj(legend.follows);
	if(obj && sizeRealMap.width > 0 && sizeRealMap.height > 0)
		legend.mark->setPosition(CorrectPosition(legend, obj->position()));
	return obj;
}

Vec2 MiniMap::CorrectPosition(const Legend &legend, Vec2 objPosition) const
{
	const Rect its = legend.mark->boundsInParent();
	if(legend.held == SPECIFIC_LOCATION)
		return legend.at;
	Vec2 at{inside(objPosition.x * size().width / sizeRealMap.width, its.width, size().width),
			inside(objPosition.y * size().height / sizeRealMap.height, its.height, size().height)};
	if(legend.held == CENTER_X || legend.held == CENTER)
		at.x = size().width / 2;
	if(legend.held == CENTER_Y || legend.held == CENTER)
		at.y = size().height / 2;
	return at;
}
