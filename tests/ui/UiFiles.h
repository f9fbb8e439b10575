#pragma once
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Layout.h"

// Makes the game's real resource files and texts available to the test.
inline void useGameFiles()
{
	const std::string root = SOURCE_ROOT "/res/";
	the<Files>().setSearchPaths({root, root + "ui/", root + "armature/"});
	the<MultiLang>().load();
	the<LayoutStyles>().findText = [](const std::string &key) { return the<MultiLang>().find(key); };
}
