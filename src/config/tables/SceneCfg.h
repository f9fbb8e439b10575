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

class SceneCfg : public Table<SceneRow> {
public:
	void load() override;
	// A scene's unique id carries further digits above the id of the table.
	const SceneRow *get(int64_t id) const { return findRow(rows, static_cast<int>(id % 1000000000)); }
};
