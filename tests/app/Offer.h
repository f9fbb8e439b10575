#pragma once
#include "app/AssetManifest.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "engine/Http.h"
#include <zlib.h>

// What a version server offers, by path: /release/update.txt, the file list and the files below /cdn/.
struct Offer {
	std::map<std::string, std::string> pages;
	AssetManifest list;

	static AssetManifest::File file(const std::string &content, int rev, std::optional<int> tag = {})
	{
		const auto bytes = reinterpret_cast<const Bytef *>(content.data());
		return {content.size(), rev, uint32_t(crc32(0, bytes, content.size())), tag};
	}
	void add(const std::string &path, const std::string &content, int rev = 2)
	{
		list.files[path] = file(content, rev);
		pages["/cdn/" + path] = content;
	}
	// `more` are further entries of the description; those written last count.
	void publish(const std::string &revision, const std::string &host, const std::string &more = {})
	{
		list.revision = revision;
		pages["/cdn/list"] = writeManifest(list);
		pages["/release/update.txt"] =
			fill("return {revision=\"%s\", root_path=\"%s/cdn\", filelist=\"list\", %s}", {revision, host, more});
	}

	static std::string pathOf(const std::string &url) // without host and query
	{
		const size_t start = url.find('/', url.find("//") + 2);
		return start == url.npos ? "" : url.substr(start, url.find('?', start) - start);
	}
	HttpAnswer answer(const std::string &url) const
	{
		const auto page = pages.find(urldecode(pathOf(url)));
		return page == pages.end() ? HttpAnswer{.status = 404} : HttpAnswer{.status = 200, .body = page->second};
	}
};
