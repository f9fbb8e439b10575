#pragma once
#include "app/AssetManifest.h"

// What the version server says of the newest resources, as it concerns this client.
struct UpdateDescription {
	std::optional<Version> revision;
	Version minor_compatible_version; // older clients need a new application package
	int least_pf_sdk_ver = 0; // the same for the store's library
	std::string latest_pkg_url; // where that package lies; may be empty
	std::string root_path, secondary_root_path;
	std::string filelist, filelist_zip, filelist_unzip_name; // below the root path
};
std::optional<UpdateDescription> readUpdateDescription(const std::string &text); // nothing when it does not read

// One file below such a root path.
std::string fileUrl(const std::string &rootPath, const std::string &file, int rev);
