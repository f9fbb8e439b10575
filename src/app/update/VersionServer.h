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
	AssetManifest list; // the new manifest; only set for a hot upgrade
	std::vector<UpdateEntry> files; // the files to download; only set for a hot upgrade
};

// Asks the version server for the newest resources and decides whether this client needs them. Answers are checked
// before they are used. If the client has an update key, they must also be signed with it.
class VersionServer {
public:
	// `config` is null if the request failed.
	void downloadUpdateConfig(std::function<void(const UpdateDescription *config)> onDone);
	// Call this only after downloadUpdateConfig has succeeded, since it uses `update_config`.
	void check_assets(std::function<void(const AssetsCheck &check)> onDone);

	std::optional<UpdateDescription> update_config; // the last description that was downloaded

	static std::string savedFileListPath(); // where the newest file list is saved until its installation

private:
	struct Page {
		std::string path, query;
		const char *report; // name in diagnostic reports
		const char *failure; // log message for a failed download
		int redirects = 0;
	};
	// The content is null if the download failed, which is already reported.
	using Content = std::function<void(const std::string *content)>;
	void download(const Page &page, Content onDone);
	void downloadSigned(const Page &page, Content onDone);
	void reportParseError(const Page &page);

	std::optional<AssetManifest> saveAndParseFileList(const std::string &content) const;
	AssetsCheck compareWithActiveResources(AssetManifest list) const;
};
