#include "app/update/UpdateDescription.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "config/Literal.h"
#include "core/Texts.h"
#include "engine/Runtime.h"

namespace {
void replaceAll(std::string &text, const std::string &what, const std::string &by)
{
	for(size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
		text.replace(at, what.size(), by);
}

std::string packageUrl(const Literal &url)
{
	const std::string &platform = the<GameCfg>().platform;
	std::string text = url.kind() == Literal::Kind::table ? url[platform].text() : url.text();
	replaceAll(text, "${client_platform}", platform);
	return text;
}

int requiredSdkVersion(const Literal &read)
{
	auto &sdk = the<PlatformSdk>();
	if(!sdk.is_phone())
		return 0;
	return toClampedInteger<int>(
		read[sdk.is_android() ? "android_pf_sdk_ver" : "ios_pf_sdk_ver"][the<GameCfg>().platform], INT32_MAX);
}
}

std::optional<UpdateDescription> readUpdateDescription(const std::string &text)
{
	const auto read = parseReturnStatement(text);
	if(!read || read->kind() != Literal::Kind::table)
		return {};
	UpdateDescription description;
	if((*read)["revision"])
		description.revision = readVersion((*read)["revision"].text());
	description.minor_compatible_version = readVersion((*read)["minor_compatible_version"].text());
	description.least_pf_sdk_ver = requiredSdkVersion(*read);
	description.latest_pkg_url = packageUrl((*read)["latest_pkg_url"]);
	description.root_path = (*read)["root_path"].text();
	description.secondary_root_path = (*read)["secondary_root_path"].text();
	description.filelist = (*read)["filelist"].text();
	description.filelist_zip = (*read)["filelist_zip"].text();
	description.filelist_unzip_name = (*read)["filelist_unzip_name"].text();
	return description;
}

std::string fileUrl(const std::string &rootPath, const std::string &file, int rev)
{
	std::string url = rootPath;
	for(auto &part : split(file, "/")) {
		std::string name = urlencode(part);
		replaceAll(name, "+", "%20"); // in the path of a URL, a plus doesn't stand for a blank
		url += "/" + name;
	}
	return url + "?v=" + std::to_string(rev);
}
