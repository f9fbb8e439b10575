#include "app/AssetManifest.h"
#include "config/Notations.h"
#include "core/Format.h"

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
	manifest.pkg_type = (*read)["pkg_type"].num(1);
	manifest.revision = (*read)["revision"].text();
	for(auto &[path, entry] : (*read)["files"].fields()) {
		auto &file = manifest.files[path];
		file.size = std::max(0.0, entry["size"].num());
		file.rev = entry["rev"].num();
		if(entry["crc"])
			file.crc = entry["crc"].num();
		if(entry["tag"])
			file.tag = entry["tag"].num();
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
