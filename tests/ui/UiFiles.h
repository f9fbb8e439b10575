#pragma once
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Layout.h"

// The run finds the game's own files and texts.
inline void useGameFiles()
{
	const std::string root = SOURCE_ROOT "/res/";
	the<Files>().setSearchPaths({root, root + "ui/", root + "armature/"});
	the<MultiLang>().load();
	the<LayoutStyles>().text = [](const std::string &key) { return the<MultiLang>().find(key); };
}
