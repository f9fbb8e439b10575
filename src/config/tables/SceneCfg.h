#pragma once
#include "config/Table.h"
#include <cstdint>

struct SceneRow {
	int sceneId = 0;
	std::string name;
	int sceneType = 0; // a SceneType
	double bornX = 0, bornY = 0; // start position of the hero, unless a story sets another one
	std::string music_path; // background music of a town, in sound/scene/
};

// Returns the id of a scene's row in the table. The higher digits of a scene id distinguish several copies of the
// scene.
inline int sceneRowId(int64_t sceneId)
{
	return int(sceneId % 1000000000);
}

class SceneCfg : public Table<SceneRow> {
public:
	void load() override;
	const SceneRow *get(int64_t sceneId) const { return findRow(rows, sceneRowId(sceneId)); }
};
