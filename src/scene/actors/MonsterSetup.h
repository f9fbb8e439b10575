#pragma once
#include "core/Enums.h"
#include <map>
#include <optional>
#include <string>

// A monster's initial properties from the map or the server, all as text.
using SceneConfig = std::map<std::string, std::string>;

// The properties of a SceneConfig that monsters understand. Those that are missing are empty or 0.
struct MonsterSetup {
	explicit MonsterSetup(const SceneConfig &config);

	std::optional<ObjOrientation::Value> facing;
	std::optional<int> initState; // a MonsterInitState
	std::string initStateParam; // the meaning depends on `initState`
	double reviveDuration = 0; // seconds; 0 if the monster isn't revived
	int reviveGroup = 0;
	std::optional<int> dialogInVision;
	std::optional<int> attackGuide; // id of the guide arrow over the monster
	int dropGuide = 0; // id of the guide arrow over the items that it drops
	std::optional<int> camp, team3v3AttackSeq;

private:
	void setExtraParam(std::string text);
};
