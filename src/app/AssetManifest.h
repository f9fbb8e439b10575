#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>

// A revision of the resources or the client, "1.1.20443"; missing numbers are 0.
struct Version {
	int x = 0, y = 0, z = 0;
	auto operator<=>(const Version &) const = default;
};
Version readVersion(const std::string &text);

// The files of a resource tree. Their paths are relative to the root of the package.
struct AssetManifest {
	struct File {
		uint64_t size = 0;
		int rev = 0;
		std::optional<uint32_t> crc;
		std::optional<int> tag; // download group
		std::string sha256; // in hexadecimal digits; signed updates need it
	};
	std::map<std::string, File> files;
	int pkg_type = 1; // a PkgType
	std::string revision;
};

// Returns nullopt if the text is invalid or names a path outside the resource tree.
std::optional<AssetManifest> readManifest(const std::string &text);
