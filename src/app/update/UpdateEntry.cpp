#include "app/update/UpdateEntry.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

bool isOnDevice(const std::string &file)
{
	return the<Files>().has(file.starts_with("res/") ? file.substr(4) : file);
}

bool isArmatureOrMap(const std::string &file)
{
	return file.find("res/armature/") != file.npos || file.find("res/map/") != file.npos;
}

bool isIncrementalPkg()
{
	return the<GameCfg>().pkg_type == PkgType::eIncrementalPkg;
}

std::vector<UpdateEntry> listFilesToDownload(const AssetManifest &active, const AssetManifest &newer)
{
	const bool incremental = isIncrementalPkg();
	std::vector<UpdateEntry> chosen;
	for(auto &[path, file] : newer.files) {
		if(path == "res/assets") // not downloaded: the new manifest itself replaces this file
			continue;
		const auto held = active.files.find(path);
		const bool known = held != active.files.end();
		const bool changed = known && held->second.rev != file.rev && file.crc && held->second.crc != file.crc;
		bool wanted = !known || changed;
		if(incremental && isArmatureOrMap(path))
			wanted = isOnDevice(path) ? changed : file.tag == DEFAULT_INCREMENTAL_TAG;
		if(wanted)
			chosen.push_back({file, path});
	}
	return chosen;
}
