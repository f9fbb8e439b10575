#include "app/AssetManifest.h"
#include "config/Literal.h"
#include "config/Notations.h"
#include "core/Log.h"
#include "engine/FileSystem.h"

namespace {
// An update writes files to the paths in a manifest, so every path must stay inside the resource tree.
bool staysInTree(const std::string &path)
{
	// res/assets is the manifest itself, so it must not become a folder.
	return isSafeRelativePath(path) && !path.starts_with("res/assets/");
}
}

Version readVersion(const std::string &text)
{
	auto numbers = parseIntegers(text);
	numbers.resize(3);
	return {numbers[0], numbers[1], numbers[2]};
}

std::optional<AssetManifest> readManifest(const std::string &text)
{
	const auto statement = parseReturnStatement(text);
	if(!statement || statement->kind() != Literal::Kind::table)
		return {};

	const Literal &table = *statement;
	AssetManifest manifest;
	if(table["pkg_type"])
		manifest.pkg_type = toClampedInteger<int>(table["pkg_type"], INT32_MAX);
	manifest.revision = table["revision"].text();
	for(auto &[path, entry] : table["files"].namedEntries()) {
		if(!staysInTree(path)) {
			ccerr("the file list is refused because of the path %s", path);
			return {};
		}

		// The entries are sorted by path, so each new file belongs at the end of the map.
		auto &file = manifest.files.try_emplace(manifest.files.end(), path)->second;
		file.size = toClampedInteger<uint64_t>(entry["size"], 1e12);
		file.rev = toClampedInteger<int>(entry["rev"], INT32_MAX);
		if(entry["crc"])
			file.crc = toClampedInteger<uint32_t>(entry["crc"], UINT32_MAX);
		if(entry["tag"])
			file.tag = toClampedInteger<int>(entry["tag"], INT32_MAX);
		file.sha256 = entry["sha256"].text();
	}
	return manifest;
}
