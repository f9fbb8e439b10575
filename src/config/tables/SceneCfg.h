#pragma once
#include "config/Table.h"
#include <cstdint>

struct SceneRow {
	int sceneId = 0;
	std::string name;
	int sceneType = 0; // SceneType
	double bornX = 0, bornY = 0; // where the hero starts when scene entry does not say
	std::string music_path; // of a town, in sound/scene/
};

// Of a scene in play. What its id has beyond that tells the copies of one scene apart.
inline int sceneRowOf(int64_t scene)
{
	return int(scene % 1000000000);
}

class SceneCfg : public Table<SceneRow> {
public:
	void load() override;
	const SceneRow *get(int64_t scene) const { return findRow(rows, sceneRowOf(scene)); }
};
