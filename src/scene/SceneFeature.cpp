/*
 * Picks the object that speaks for a mode: the fight created for the scene type, else the
 * registered controller, else a shared default. createBout replaces the fight and notes the visit,
 * and onReturnedToTown later uses up these notes to choose which screens reopen.
 */
#include "scene/SceneFeature.h"
#include "engine/Errors.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "scene/Game.h"
#include "scene/Victory.h"
#include <utility>

Victory SceneFeature::getVictoryRewards()
{
	return {};
}

void SceneFeature::leaveAfterResult()
{
	the<DungeonController>().leaveDungeon();
}

SceneFeatures::SceneFeatures() = default;
SceneFeatures::~SceneFeatures() = default;

void SceneFeatures::registerMode(Kinds kinds, SceneFeature &feature)
{
	for(auto kind : kinds)
		features[kind] = &feature;
}

void SceneFeatures::registerMode(Kinds kinds, MakeBout make)
{
	for(auto kind : kinds)
		boutMakers[kind] = make;
}

SceneFeature &SceneFeatures::getFeature(int sceneType)
{
	if(bout && boutType == sceneType)
		return *bout;
	const auto it = features.find(sceneType);
	return it == features.end() ? defaultFeature : *it->second;
}

SceneFeature &SceneFeatures::getCurrentFeature()
{
	return getFeature(the<Game>().getSceneType());
}

// Destroys the last fight before it creates the next, so that nothing of the old one can affect the new one.
void SceneFeatures::createBout(int sceneType)
{
	// Compared before boutType is cleared below, because a maker reads the flag to decide whether
	// the last challenge may serve again.
	isSameFightAgain = boutType == sceneType;
	if(bout) {
		bout = nullptr;
		boutType = 0;
	}
	visited.insert(sceneType);

	const auto maker = boutMakers.find(sceneType);
	if(maker != boutMakers.end())
		bout = maker->second();
	if(!bout)
		return;
	boutType = sceneType;
	// boutType stays set here, so that createBout recognizes the same type after a reconnect.
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { bout = nullptr; });
}

void SceneFeatures::reopenOnReturnToTown(int order, Kinds fromKinds, std::function<void()> reopen)
{
	returns[order] = {std::move(reopen), {fromKinds.begin(), fromKinds.end()}};
}

void SceneFeatures::onReturnedToTown()
{
	// Takes the visits out first, so that scenes entered from now on count for the next return.
	const auto visitedTypes = std::exchange(visited, {});
	const auto wasVisited = [&](int sceneType) { return visitedTypes.contains(sceneType); };
	for(auto &[order, entry] : returns)
		if(entry.from.empty() || std::any_of(entry.from.begin(), entry.from.end(), wasVisited))
			callSafely(entry.reopen);
}
