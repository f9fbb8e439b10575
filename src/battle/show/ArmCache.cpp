#include "battle/show/ArmCache.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Armature.h"
#include "engine/Textures.h"

namespace {
constexpr bool PERSISTENT = true;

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

// ---------------------------------------------------------------- creating figures in advance

int ArmCache::init()
{
	preloadResInfos.clear();
	for(auto &[id, res] : the<ResCfg>().all())
		if(res.mType == ResourceType::eBoneAnimate)
			for(int i = 0; i < res.mNeedPreload; i++)
				preloadResInfos.push_back(&res);
	return preloadResInfos.size();
}

void ArmCache::preload(int number)
{
	if(number >= 1 && number <= static_cast<int>(preloadResInfos.size()))
		addOne(*preloadResInfos[number - 1], 1, PERSISTENT);
}

void ArmCache::addResourceId(int resId, int count)
{
	const ResRow *res = the<ResCfg>().get(resId);
	if(!res)
		return;
	addOne(*res, count, !PERSISTENT);
	startLoadingPictures(res->mPath); // otherwise an attack would be over before its light has loaded
}

// Adds `count` figures of one kind.
void ArmCache::addOne(const ResRow &res, int count, bool isPersistent)
{
	if(!loadFile(res.mPath))
		return ccwarn("Res preload failed %s", res.mPath);
	Kind &kind = getOrCreateKind(res);
	for(int i = 0; i < count; i++) {
		kind.figures.push_back({std::make_shared<Armature>(res.mPath), isPersistent});
		cclog("Res preloaded %s", res.mPath);
	}
}

ArmCache::Kind &ArmCache::getOrCreateKind(const ResRow &res)
{
	return kinds.try_emplace(res.mPath, Kind{res.mId, {}}).first->second;
}

// ---------------------------------------------------------------- using figures

std::shared_ptr<Armature> ArmCache::takeOrCreate(const ResRow &res)
{
	const auto freeFigure = isInCache(res.mPath) ? requestArmature(res.mPath) : nullptr;
	if(freeFigure)
		return freeFigure;

	// A clean-up may have unloaded the file since it was requested.
	const bool isFileLoaded = loadFile(res.mPath);
	auto newFigure = std::make_shared<Armature>(res.mPath);
	if(isFileLoaded)
		getOrCreateKind(res).figures.push_back({newFigure});
	else
		ccwarn("unable to create armature %s", res.mPath);
	return newFigure;
}

bool ArmCache::isInCache(const std::string &path) const
{
	const auto kind = kinds.find(path);
	return kind != kinds.end() && !kind->second.figures.empty();
}

std::shared_ptr<Armature> ArmCache::requestArmature(const std::string &path)
{
	if(isInCache(path)) {
		auto &figures = kinds[path].figures;
		const auto freeFigure = std::ranges::find(figures, false, &Figure::isInUse);
		if(freeFigure != figures.end()) {
			freeFigure->armature->resetForReuse();
			return freeFigure->armature;
		}
	}
	cclog("armature cache missed %s", path);
	return nullptr;
}

// ---------------------------------------------------------------- cleaning up

void ArmCache::removeAllTemp(bool keepInUse)
{
	const auto &attackLights = the<ResCfg>().getProjectileResIds();
	for(auto &[path, kind] : kinds) {
		const bool isAttackLight = attackLights.contains(kind.id);
		std::erase_if(kind.figures, [&](const Figure &figure) {
			const bool isStillNeeded = keepInUse && (figure.isInUse() || isAttackLight);
			return !figure.isPersistent && !isStillNeeded;
		});

		// A kind without figures stays in the map, and each clean-up unloads its file again. The file may have been
		// loaded since the last one, for a figure that was removed before it appeared.
		if(kind.figures.empty()) {
			cclog("ArmCache.removeAllTemp, all cache removed %s id %d", path, kind.id);
			the<Armatures>().unload(path);
		}
	}
}
