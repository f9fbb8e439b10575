#pragma once
#include "app/AssetManifest.h"
#include <vector>

// A file to fetch, by its path in the manifest.
struct UpdateEntry : AssetManifest::File {
	std::string file;
};

bool isOnDevice(const std::string &file); // in the downloaded tree or the package
bool isArmatureOrMap(const std::string &file); // what a small package may leave out
bool isIncrementalPkg();

// What a hot update from the active resources to those of a newer list has to fetch.
std::vector<UpdateEntry> chooseFiles(const AssetManifest &active, const AssetManifest &newer);
