#pragma once
#include "app/AssetManifest.h"
#include <vector>

// A file to download. `file` is its path in the manifest.
struct UpdateEntry : AssetManifest::File {
	std::string file;
};

bool isOnDevice(const std::string &file); // whether the downloaded tree or the package contains the file
bool isArmatureOrMap(const std::string &file); // files that a small package may lack
bool isIncrementalPkg();

std::vector<UpdateEntry> listFilesToDownload(const AssetManifest &active, const AssetManifest &newer);
