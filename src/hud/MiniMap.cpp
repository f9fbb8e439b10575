/*
 * Scales the positions of scene objects down to the picture and moves their marks along. In each
 * frame updateDisplay looks up every followed object by its id, then either places the mark or
 * drops it with its legend. No pointer to an object is kept between frames, so objects may
 * disappear at any time.
 */
#include "hud/MiniMap.h"
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "scene/Scene.h"

namespace {
// Keeps a mark completely inside the picture. A mark that is wider than the picture is centred.
float clampToPicture(float position, float markWidth, float pictureWidth)
{
	// std::clamp needs a lower bound that isn't above the upper one. A mark 30 wide in a picture
	// 20 wide would give 15 and 5.
	if(markWidth >= pictureWidth)
		return pictureWidth / 2;
	return std::clamp(position, markWidth / 2, pictureWidth - markWidth / 2);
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
	const Rect box = sprMiniMap->boundsInParent();
	setSize({box.width, box.height});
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
	// Places the mark at once instead of in the next frame. If its object isn't in the scene, the
	// mark is removed again right here.
	updateDisplay();
}

void MiniMap::updateDisplay()
{
	std::erase_if(legends, [this](auto &legend) {
		const bool isObjectInScene = syncLegendPosition(legend);
		if(!isObjectInScene)
			legend.mark->remove();
		return !isObjectInScene;
	});
}

bool MiniMap::syncLegendPosition(const Legend &legend) const
{
	const Obj *obj = the<Scene>().findObj(legend.followedId);
	// Until the map's size is known, the mark stays where it is, which avoids a division by zero.
	// The legend is kept, as the result depends on the object alone.
	const bool isMapSizeKnown = sizeRealMap.width > 0 && sizeRealMap.height > 0;
	if(obj && isMapSizeKnown)
		legend.mark->setPosition(CorrectPosition(legend, obj->position()));
	return obj;
}

Vec2 MiniMap::CorrectPosition(const Legend &legend, Vec2 objPosition) const
{
	const auto locationType = legend.locationType;
	if(locationType == SPECIFIC_LOCATION)
		return legend.specificLocation;

	const Rect mark = legend.mark->boundsInParent();
	// With a map 2000 wide and a picture 200 wide, x = 500 becomes 50. For x = 20 the result is 2,
	// which a mark 10 wide raises to 5.
	Vec2 position{clampToPicture(objPosition.x * size().width / sizeRealMap.width, mark.width, size().width),
				  clampToPicture(objPosition.y * size().height / sizeRealMap.height, mark.height, size().height)};
	if(locationType == CENTER_X || locationType == CENTER)
		position.x = size().width / 2;
	if(locationType == CENTER_Y || locationType == CENTER)
		position.y = size().height / 2;
	return position;
}
