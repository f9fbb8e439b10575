/*
 * Fetches the update description and the file list from the version server and decides what this
 * client has to do. Both requests pass through downloadSigned, which adds a signature check if
 * there is an update key, and hand null to their callback on failure. downloadUpdateConfig stores
 * the description in `update_config`, which check_assets and its helpers read, so it must succeed
 * first. The file list stays saved on the device for the installation.
 */
#include "app/update/VersionServer.h"
#include "app/Boot.h"
#include "app/update/Signature.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "features/system/SweerController.h"

namespace {
void reportDiagnostic(const char *type, const std::string &content)
{
	the<SweerController>().curl_report_diagnostic_log(type, content);
}

// A query that differs each time, so that the server answers and not a cache.
std::string uniqueQuery()
{
	// The second number lies between 999 + 1 = 1000 and 999 + 9000 = 9999, so two requests at the
	// same time rarely share a query.
	return fillPlaceholders("?v=v%d-%d", {int64_t(the<WallClock>().now()), 999 + the<ShowRandom>().fromOneTo(9000)});
}

// Boot uses an installed update only if the third number of its revision is higher than the package's. Without this
// check, any other update would be downloaded again at every start.
bool isInstalledButUnused(const Version &newest)
{
	const auto text = readFile(the<Files>().writablePath() + "upd/res/assets");
	const auto installed = text ? readManifest(*text) : std::nullopt;
	// A missing or unreadable manifest, or one of another revision, means that the newest update
	// isn't installed yet.
	if(!installed || readVersion(installed->revision) != newest)
		return false;
	ccerr("update %s is installed but unused: its third number must exceed the package's", installed->revision);
	return true;
}
}

std::string VersionServer::savedFileListPath()
{
	return the<Files>().writablePath() + "tmp_assets";
}

void VersionServer::download(const Page &page, Content onDone)
{
	const std::string url = page.path + page.query;
	// The lambda keeps copies of the page and the URL, because the answer arrives after the
	// caller's variables may be gone.
	const auto onComplete = [url, page, onDone](const HttpAnswer &answer) {
		cclog("download complete. code=%d", answer.status);
		// Any other status counts as a failure. The body is passed as a pointer into the answer,
		// so a receiver that needs it later must copy it.
		if(answer.status == 200)
			return onDone(&answer.body);
		cclog(page.failure);
		reportDiagnostic(page.report, fillPlaceholders("url=%s, err_code=%d,curlCode=%d",
													   {url, answer.status, answer.transportCode}));
		onDone(nullptr);
	};
	the<Http>().perform({.url = url, .maxRedirects = page.redirects, .complete = onComplete});
}

void VersionServer::downloadSigned(const Page &page, Content onDone)
{
	download(page, [=, this](const std::string *content) {
		const std::string key = the<GameCfg>().update_public_key;
		// A failed download is passed on as null, and without a key there is no signature to
		// fetch.
		if(!content || key.empty())
			return onDone(content);

		Page signaturePage = page;
		// The ending belongs to the path, so the query still follows it: "update.txt.sig?v=...".
		signaturePage.path += ".sig";
		// The content is copied, since the pointer belongs to the first answer and the signature
		// arrives with a second one.
		download(signaturePage, [=, content = *content](const std::string *signature) {
			const bool isValid = signature && isSignedBy(key, content, *signature);
			if(!isValid)
				ccerr("%s is not signed with the update key", page.path);
			onDone(isValid ? &content : nullptr);
		});
	});
}

void VersionServer::reportParseError(const Page &page)
{
	reportDiagnostic(page.report, "parse error, url=" + page.path + page.query);
}

void VersionServer::downloadUpdateConfig(std::function<void(const UpdateDescription *)> onDone)
{
	const auto &cfg = the<GameCfg>();
	const char *folder = cfg.channel == "test_channel" ? "/test_channel" : "/release";
	const Page page{.path = cfg.versionServer + folder + "/update.txt",
					.query = uniqueQuery(),
					.report = "ckeck_update_config",
					.failure = "download update.txt error"};
	cclog("fetching update config from %s", page.path + page.query);

	downloadSigned(page, [=, this](const std::string *content) {
		if(!content)
			return onDone(nullptr);
		auto description = readUpdateDescription(*content);
		if(!description) {
			cclog("parse update.txt error");
			reportParseError(page);
			return onDone(nullptr);
		}
		// The description moves into the member before the callback gets its address, so the
		// pointer stays valid after the callback, until another description replaces it. A failed
		// request leaves the previous one in place.
		update_config = std::move(description);
		onDone(&*update_config);
	});
}

void VersionServer::check_assets(std::function<void(const AssetsCheck &)> onDone)
{
	const UpdateDescription &config = *update_config;
	// The zipped list is preferred if the server offers one.
	const std::string &fileList = config.filelist_zip.empty() ? config.filelist : config.filelist_zip;
	const Page page{.path = config.root_path + "/" + fileList,
					.report = "check_assets",
					.failure = "CHECK_ASSETS_RET_ERROR: download error",
					.redirects = 1};
	ccinfo("check_assets=>%s", page.path);

	downloadSigned(page, [=, this](const std::string *content) {
		if(!content)
			return onDone({});
		auto newManifest = saveAndParseFileList(*content);
		if(!newManifest) {
			reportParseError(page);
			return onDone({});
		}
		onDone(compareWithActiveResources(std::move(*newManifest)));
	});
}

std::optional<AssetManifest> VersionServer::saveAndParseFileList(const std::string &content) const
{
	// The content is saved even if it is compressed, because readZipEntry reads from a file.
	if(!writeFile(savedFileListPath(), content))
		return {};
	const bool isCompressed = !update_config->filelist_zip.empty();
	if(!isCompressed)
		return readManifest(content);

	const auto text = readZipEntry(savedFileListPath(), update_config->filelist_unzip_name);
	// The unzipped text replaces the archive under the same path, so after success the saved file
	// is a plain list in both cases.
	if(!text || !writeFile(savedFileListPath(), *text))
		return {};
	return readManifest(*text);
}

AssetsCheck VersionServer::compareWithActiveResources(AssetManifest list) const
{
	const AssetManifest &active = the<BootRecord>().filesinfo;
	const Version newest = readVersion(list.revision);
	// This comes first, since new files are no use to a program that is too old for them.
	if(readVersion(the<GameCfg>().runtime_ver) < update_config->minor_compatible_version)
		return {CHECK_ASSETS_RET_UPGRADE_RUNTIME};
	// An active revision above the server's also needs no update, so the client never goes back to
	// older files.
	if(readVersion(active.revision) >= newest || isInstalledButUnused(newest))
		return {CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED};
	auto files = listFilesToDownload(active, list);
	// The revision may be newer although no file has to be fetched, for instance if only files
	// were removed.
	if(files.empty())
		return {CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED};
	// The list is moved only now, after listFilesToDownload has read it.
	return {CHECK_ASSETS_RET_HOT_UPGRADE, std::move(list), std::move(files)};
}
