#include "scene/SceneFeature.h"
#include "engine/Errors.h"

void SceneFeatures::enter(std::initializer_list<SceneType::Value> kinds, SceneFeature &feature)
{
	for(auto kind : kinds)
		features[kind] = &feature;
}

SceneFeature &SceneFeatures::of(int sceneType)
{
	const auto it = features.find(sceneType);
	return it == features.end() ? common : *it->second;
}

void SceneFeatures::returnedToTown()
{
	for(auto &[place, reopen] : returns)
		trapped(reopen);
}
