/*
 * Turns the version server's text into an UpdateDescription by picking the values for this
 * client's platform, and builds the URLs of single files. The text has to be a return statement
 * with a table; other text gives nullopt.
 */
#include "app/update/UpdateDescription.h"
#include "app/phone/NativeLayer.h"
#include "config/GameCfg.h"
#include "config/Literal.h"
#include "core/Texts.h"
#include "engine/Runtime.h"

namespace {
// The search goes on behind the inserted text, so a `newPart` that contains `oldPart` isn't
// replaced again. `oldPart` must not be empty, since an empty text is found at each position and
// the loop would not end.
void replaceAll(std::string &text, const std::string &oldPart, const std::string &newPart)
{
	size_t position = text.find(oldPart);
	while(position != text.npos) {
		text.replace(position, oldPart.size(), newPart);
		position = text.find(oldPart, position + newPart.size());
	}
}

// The URL is either one text for all platforms or a table with one text per platform.
std::string packageUrl(const Literal &url)
{
	const std::string &platform = the<GameCfg>().platform;
	std::string text = url.kind() == Literal::Kind::table ? url[platform].text() : url.text();
	replaceAll(text, "${client_platform}", platform);
	return text;
}

int requiredSdkVersion(const Literal &description)
{
	if(!isPhone())
		return 0;
	const Literal &versions = description[isAndroid() ? "android_pf_sdk_ver" : "ios_pf_sdk_ver"];
	return toClampedInteger<int>(versions[the<GameCfg>().platform], INT32_MAX);
}
}

std::optional<UpdateDescription> readUpdateDescription(const std::string &text)
{
	const auto statement = parseReturnStatement(text);
	if(!statement || statement->kind() != Literal::Kind::table)
		return {};

	const Literal &table = *statement;
	UpdateDescription description;
	// Without a revision the field stays nullopt, which equals no version, so StateCheckVersion
	// goes on to compare the file lists.
	if(table["revision"])
		description.revision = readVersion(table["revision"].text());
	description.minor_compatible_version = readVersion(table["minor_compatible_version"].text());
	description.least_pf_sdk_ver = requiredSdkVersion(table);
	description.latest_pkg_url = packageUrl(table["latest_pkg_url"]);
	description.root_path = table["root_path"].text();
	description.secondary_root_path = table["secondary_root_path"].text();
	description.filelist = table["filelist"].text();
	description.filelist_zip = table["filelist_zip"].text();
	description.filelist_unzip_name = table["filelist_unzip_name"].text();
	return description;
}

std::string fileUrl(const std::string &rootPath, const std::string &file, int rev)
{
	std::string url = rootPath;
	// The parts are encoded one by one to keep the slashes between them. With root "R", "res/a
	// b.png" in revision 7 becomes "R/res/a%20b.png?v=7".
	for(auto &part : split(file, "/")) {
		std::string name = urlencode(part);
		replaceAll(name, "+", "%20"); // in the path of a URL, a plus doesn't stand for a blank
		url += "/" + name;
	}
	return url + "?v=" + std::to_string(rev);
}
