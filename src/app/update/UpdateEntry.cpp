/*
 * Compares two manifests to find the files that an update must download, with special rules for
 * the armatures and maps that a small package may lack. Files that exist only in the active
 * manifest are ignored.
 */
#include "app/update/UpdateEntry.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

bool isOnDevice(const std::string &file)
{
	// Files looks up paths without the leading "res/": "res/map/a" is searched as "map/a".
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
	const bool isIncremental = isIncrementalPkg();
	std::vector<UpdateEntry> filesToDownload;
	for(auto &[path, newFile] : newer.files) {
		if(path == "res/assets") // not downloaded: the new manifest itself replaces this file
			continue;

		const auto activeFile = active.files.find(path);
		const bool isNew = activeFile == active.files.end();
		// A higher or lower revision alone isn't enough: the new entry must also have a crc, and
		// it must differ from the active one.
		const bool hasChanged =
			!isNew && activeFile->second.rev != newFile.rev && newFile.crc && activeFile->second.crc != newFile.crc;
		bool isNeeded = isNew || hasChanged;
		if(isIncremental && isArmatureOrMap(path))
			isNeeded = isOnDevice(path) ? hasChanged : newFile.tag == DEFAULT_INCREMENTAL_TAG;
		if(isNeeded)
			filesToDownload.push_back({newFile, path});
	}
	return filesToDownload;
}
