#pragma once
#include "TestFiles.h"
#include "app/AssetManifest.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "engine/Http.h"
#include <zlib.h>

inline std::string manifestToText(const AssetManifest &manifest)
{
	std::string text = "return {\nfiles={\n";
	for(auto &[path, file] : manifest.files) {
		text += fillPlaceholders("[\"%s\"]={size=%d,rev=%d", {path, file.size, file.rev});
		if(file.crc)
			text += fillPlaceholders(",crc=%d", {*file.crc});
		if(file.tag)
			text += fillPlaceholders(",tag=%d", {*file.tag});
		if(!file.sha256.empty())
			text += fillPlaceholders(",sha256=\"%s\"", {file.sha256});
		text += "},\n";
	}
	return text + fillPlaceholders("},\npkg_type=%d,\nrevision=\"%s\",\n}\n", {manifest.pkg_type, manifest.revision});
}

// Links the game's resources into a test package. The test has to add the manifest.
inline void linkResources(const TestFiles &files)
{
	std::filesystem::create_directories(files.path("package/res"));
	for(auto &entry : std::filesystem::directory_iterator(SOURCE_ROOT "/res"))
		if(entry.path().filename() != "assets")
			std::filesystem::create_symlink(std::filesystem::absolute(entry.path()),
											files.path("package/res/" + entry.path().filename().string()));
}

// The pages of a version server, by path: /release/update.txt, the file list and the files below /cdn/.
struct UpdateOffer {
	std::map<std::string, std::string> pages;
	AssetManifest manifest;

	static AssetManifest::File manifestEntry(const std::string &content, int revision, std::optional<int> tag = {})
	{
		const auto bytes = reinterpret_cast<const Bytef *>(content.data());
		return {content.size(), revision, uint32_t(crc32(0, bytes, content.size())), tag};
	}
	void addFile(const std::string &path, const std::string &content, int revision = 2)
	{
		manifest.files[path] = manifestEntry(content, revision);
		pages["/cdn/" + path] = content;
	}
	// `extraEntries` are added to update.txt, and override its usual entries of the same name.
	void publish(const std::string &revision, const std::string &host, const std::string &extraEntries = {})
	{
		manifest.revision = revision;
		pages["/cdn/list"] = manifestToText(manifest);
		pages["/release/update.txt"] = fillPlaceholders(
			"return {revision=\"%s\", root_path=\"%s/cdn\", filelist=\"list\", %s}", {revision, host, extraEntries});
	}

	static std::string urlPath(const std::string &url) // without host and query
	{
		const size_t start = url.find('/', url.find("//") + 2);
		return start == url.npos ? "" : url.substr(start, url.find('?', start) - start);
	}
	HttpAnswer respondTo(const std::string &url) const
	{
		const auto page = pages.find(urldecode(urlPath(url)));
		return page == pages.end() ? HttpAnswer{.status = 404} : HttpAnswer{.status = 200, .body = page->second};
	}
};
