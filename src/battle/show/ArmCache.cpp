#include "battle/show/ArmCache.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Armature.h"
#include "engine/Textures.h"

namespace {
bool loadFile(const std::string &path)
{
	try {
		return the<Armatures>().load(path);
	} catch(const std::exception &error) {
		ccerr("call addOne fail. path=%s: %s", path, error.what());
		return false;
	}
}

// Loads the pictures of a figure, and of the figures in it, in the background.
void startLoadingPictures(const std::string &path, int nesting = 0)
{
	constexpr int MAX_NESTING = 4; // figures may contain themselves
	const ArmatureDataPtr data = the<Armatures>().data(path);
	for(auto &bone : data->bones)
		for(auto &display : bone.displays) {
			if(display.frame)
				the<Textures>().preload(*display.frame);
			if(!display.armature.empty() && nesting < MAX_NESTING)
				startLoadingPictures(display.armature, nesting + 1);
		}
}
}

int ArmCache::init()
{
	preloadResInfos.clear();
	for(auto &[id, res] : the<ResCfg>().all())
		if(res.mType == ResourceType::eBoneAnimate)
			preloadResInfos.insert(preloadResInfos.end(), std::max(0, res.mNeedPreload), &res);
	return preloadResInfos.size();
}

void ArmCache::preload(int number)
{
	if(number >= 1 && number <= static_cast<int>(preloadResInfos.size()))
		addOne(*preloadResInfos[number - 1], 1, true);
}

void ArmCache::addResourceId(int resId, int count)
{
	const ResRow *res = the<ResCfg>().get(resId);
	if(!res)
		return;
	addOne(*res, count, false);
	startLoadingPictures(res->mPath); // otherwise an attack would be over before its light has loaded
}

void ArmCache::addOne(const ResRow &res, int count, bool persistent)
{
	if(!loadFile(res.mPath))
		return ccwarn("Res preload failed %s", res.mPath);
	auto &kind = cache.try_emplace(res.mPath, Kind{res.mId, {}}).first->second;
	for(int i = 0; i < count; i++) {
		kind.table.push_back({std::make_shared<Armature>(res.mPath), persistent});
		cclog("Res preloaded %s", res.mPath);
	}
}

bool ArmCache::isInCache(const std::string &path) const
{
	const auto kind = cache.find(path);
	return kind != cache.end() && !kind->second.table.empty();
}

std::shared_ptr<Armature> ArmCache::requestArmature(const std::string &path)
{
	const auto kind = cache.find(path);
	if(kind != cache.end())
		for(auto &figure : kind->second.table)
			if(!figure.inUse()) {
				figure.armature->resetForReuse();
				return figure.armature;
			}
	cclog("armature cache missed %s", path);
	return nullptr;
}

std::shared_ptr<Armature> ArmCache::takeOrCreate(const ResRow &res)
{
	if(isInCache(res.mPath))
		if(auto freeFigure = requestArmature(res.mPath))
			return freeFigure;

	// A clean-up may have unloaded the file since it was requested.
	const bool isFileLoaded = loadFile(res.mPath);
	auto newFigure = std::make_shared<Armature>(res.mPath);
	if(isFileLoaded)
		cache.try_emplace(res.mPath, Kind{res.mId, {}}).first->second.table.push_back({newFigure});
	else
		ccwarn("unable to create armature %s", res.mPath);
	return newFigure;
}

void ArmCache::removeAllTemp(bool keepInUse)
{
	const auto &attackLights = the<ResCfg>().getProjectileResIds();
	for(auto &[path, kind] : cache) {
		const bool isAttackLight = attackLights.contains(kind.id);
		std::erase_if(kind.table, [&](const Pooled &figure) {
			const bool isStillNeeded = keepInUse && (figure.inUse() || isAttackLight);
			return !figure.persistent && !isStillNeeded;
		});
		if(!kind.table.empty())
			continue;
		cclog("ArmCache.removeAllTemp, all cache removed %s id %d", path, kind.id);
		the<Armatures>().unload(path);
	}
}

double resourceMovementSeconds(int resId, const std::string &movement)
{
	const ResRow *res = the<ResCfg>().get(resId);
	if(!res || res->mPath.empty())
		return 0;
	auto &files = the<Armatures>();
	if(!files.isLoaded(res->mPath) && !loadFile(res->mPath))
		return 0;

	const auto data = files.data(res->mPath);
	const auto *found = data->findMovement(movement);
	return found ? found->length : 0;
}
