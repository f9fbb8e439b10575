#include "scene/actors/Followers.h"
#include "battle/fighter/Obj.h"
#include "scene/brains/Brain.h"

void Followers::addFollower(Obj &obj)
{
	const auto same = [&](auto &it) { return it.get() == &obj; };
	if(std::any_of(followers.begin(), followers.end(), same))
		return;
	followers.push_back(std::static_pointer_cast<Obj>(obj.shared_from_this()));
	escapeNPCs += obj.getType() == ObjType::eEscapeNPC;
}

void Followers::removeFollower(Obj &obj)
{
	std::erase_if(followers, [&](auto &it) { return it.get() == &obj; });
}

void Followers::clearFollowers()
{
	followers.clear();
	escapeNPCs = deadEscapeNPCs = 0;
}

void Followers::updateFollowersActArea(const Rect &area)
{
	for(auto &it : followers)
		it->actArea = area;
}

void Followers::stopAI()
{
	for(auto &it : followers)
		if(it->brain)
			it->brain->stop();
}
