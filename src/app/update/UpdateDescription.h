#pragma once
#include "app/AssetManifest.h"

// The version server's description of the newest resources, reduced to the values for this client.
struct UpdateDescription {
	std::optional<Version> revision;
	Version minor_compatible_version; // older clients need a new application package
	int least_pf_sdk_ver = 0; // clients with an older store library need a new package, too
	std::string latest_pkg_url; // download URL of the new package; may be empty
	std::string root_path, secondary_root_path;
	std::string filelist, filelist_zip, filelist_unzip_name; // relative to the root path
};
std::optional<UpdateDescription> readUpdateDescription(const std::string &text); // nullopt if the text is invalid

std::string fileUrl(const std::string &rootPath, const std::string &file, int rev);
