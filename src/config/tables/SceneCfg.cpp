/*
 * Fills the scene table from its ini file, pairing each key with a SceneRow field.
 */
#include "config/tables/SceneCfg.h"

template <class Fields> void fields(Fields &key, SceneRow &row)
{
	key.rowId(row.sceneId);
	key("name", row.name);
	key("sceneType", row.sceneType);
	key("bornX", row.bornX);
	key("bornY", row.bornY);
	key("music_path", row.music_path);
}

void SceneCfg::load()
{
	readMainFile("ini/base_scene.ini");
}
