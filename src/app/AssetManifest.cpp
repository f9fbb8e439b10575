#include "app/AssetManifest.h"
#include "config/Notations.h"
#include "core/Format.h"

namespace {
// What a list from outside says, held to what its field can take.
template <class Whole> Whole held(const Literal &number, double most)
{
	const double value = number.num();
	return value > 0 ? static_cast<Whole>(std::min(value, most)) : 0;
}
}

Version readVersion(const std::string &text)
{
	auto numbers = digitRuns(text);
	numbers.resize(3);
	return {numbers[0], numbers[1], numbers[2]};
}

std::optional<AssetManifest> readManifest(const std::string &text)
{
	const auto read = readReturned(text);
	if(!read || read->kind() != Literal::Kind::table)
		return {};
	AssetManifest manifest;
	if((*read)["pkg_type"])
		manifest.pkg_type = held<int>((*read)["pkg_type"], INT32_MAX);
	manifest.revision = (*read)["revision"].text();
	for(auto &[path, entry] : (*read)["files"].fields()) {
		auto &file = manifest.files[path];
		file.size = held<uint64_t>(entry["size"], 1e12);
		file.rev = held<int>(entry["rev"], INT32_MAX);
		if(entry["crc"])
			file.crc = held<uint32_t>(entry["crc"], UINT32_MAX);
		if(entry["tag"])
			file.tag = held<int>(entry["tag"], INT32_MAX);
	}
	return manifest;
}

std::string writeManifest(const AssetManifest &manifest)
{
	std::string text = "return {\nfiles={\n";
	for(auto &[path, file] : manifest.files) {
		text += fill("[\"%s\"]={size=%d,rev=%d", {path, file.size, file.rev});
		if(file.crc)
			text += fill(",crc=%d", {*file.crc});
		if(file.tag)
			text += fill(",tag=%d", {*file.tag});
		text += "},\n";
	}
	return text + fill("},\npkg_type=%d,\nrevision=\"%s\",\n}\n", {manifest.pkg_type, manifest.revision});
}
