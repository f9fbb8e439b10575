#pragma once
#include "app/update/UpdateDescription.h"
#include "app/update/UpdateEntry.h"
#include <functional>

enum CheckAssetsRet {
	CHECK_ASSETS_RET_ERROR = 1,
	CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED = 2,
	CHECK_ASSETS_RET_UPGRADE_RUNTIME = 3,
	CHECK_ASSETS_RET_HOT_UPGRADE = 4
};

struct AssetsCheck {
	CheckAssetsRet result = CHECK_ASSETS_RET_ERROR;
	AssetManifest list; // of a hot upgrade
	std::vector<UpdateEntry> files; // what it has to fetch
};

// Asks the version server for the newest resources and judges whether this client needs them. Nothing it sends is used
// before it has been read, checked and, where the client has a key for that, found signed.
class VersionServer {
public:
	void check_update_config(std::function<void(const UpdateDescription *)> then); // null: failed
	void check_assets(std::function<void(const AssetsCheck &)> then); // by the description fetched last

	std::optional<UpdateDescription> update_config; // the last one fetched

	static std::string savedList(); // where the newest file list is kept until it is installed

private:
	struct Page {
		std::string path, query;
		const char *report; // its name in diagnostic reports
		const char *failure; // the log line when it doesn't come
		int redirects = 0;
	};
	using Content = std::function<void(const std::string *)>; // null: failed, and reported
	void get(const Page &page, Content then);
	void getSigned(const Page &page, Content then);
	void reportParseError(const Page &page);

	std::optional<AssetManifest> readList(const std::string &content) const;
	AssetsCheck judge(AssetManifest list) const;
};
