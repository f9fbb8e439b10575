#include "TestFiles.h"
#include "app/AssetManifest.h"
#include "config/Literal.h"
#include "engine/FileSystem.h"
#include <filesystem>

// Checks the lists in res/ that tools/manifest.py writes. The build runs that script first when files in res/ changed.
namespace {
const std::string ROOT = SOURCE_ROOT "/";

std::map<std::string, std::string> updatableResources() // files by path, without those that updates never replace
{
	const std::set<std::string> own{ROOT + "res/assets", ROOT + "res/game.ini", ROOT + "res/platform.ini"};
	std::map<std::string, std::string> found;
	for(auto &entry : std::filesystem::recursive_directory_iterator(ROOT + "res")) {
		const auto &path = entry.path();
		const std::string ending = path.extension();
		if(entry.is_regular_file() && ending != ".md" && ending != ".sig" && !own.contains(path))
			found[path.string().substr(ROOT.size())] = path;
	}
	return found;
}
}

TEST(Manifest, ReadsShortVersionNumbersAndLimitsInvalidSizes)
{
	const std::pair<const char *, Version> revisions[] = {
		{"1.1.20443", {1, 1, 20443}}, {"1.1", {1, 1, 0}}, {"", {}}, {"2/3-4", {2, 3, 4}}, {"1.2.3.4", {1, 2, 3}}};
	for(auto &[text, version] : revisions)
		EXPECT_EQ(readVersion(text), version) << text;
	EXPECT_LT(readVersion("1.1.20443"), readVersion("1.2.0"));
	const auto read =
		readManifest("return {files={a={size=5,rev=2,crc=4294967295,tag=1},b={size=-5,rev=1e300}},pkg_type=1e300}");
	ASSERT_TRUE(read);
	const auto &a = read->files.at("a"), &b = read->files.at("b");
	EXPECT_EQ(a.crc, 4294967295);
	EXPECT_EQ(a.tag, 1);
	EXPECT_FALSE(b.crc || b.tag);
	EXPECT_EQ(b.size, 0u);
	EXPECT_EQ(b.rev, INT32_MAX);
}

TEST(Manifest, ListsEveryFileWithItsSizeAndChecksum)
{
	const auto manifest = readManifest(readFile(ROOT + "res/assets").value());
	ASSERT_TRUE(manifest);
	EXPECT_GT(readVersion(manifest->revision), Version());
	auto left = manifest->files;
	for(auto &[path, full] : updatableResources()) {
		const auto listed = left.extract(path);
		ASSERT_TRUE(listed) << path;
		EXPECT_EQ(listed.mapped().size, std::filesystem::file_size(full)) << path;
		EXPECT_EQ(listed.mapped().crc, fileCrc32(full)) << path;
		EXPECT_GE(listed.mapped().rev, 1) << path;
	}
	EXPECT_TRUE(left.empty()) << left.begin()->first << " is in the list, but the file doesn't exist";
}

TEST(Manifest, RevisionRisesOnlyWhenAListedFileChanges)
{
	const TestFiles files;
	files.write("tools/manifest.py", readFile(ROOT + "tools/manifest.py").value());
	for(const char *table : {"resources", "monster", "npc"})
		files.write(std::string("res/ini/") + table + ".ini", "[1]\nname=影\n");
	files.write("res/armature/1.ExportJson", "{\"bones\": []}");
	const auto publish = [&](const std::string &options = "") {
		const std::string elsewhere = "LC_ALL=C PYTHONUTF8=0 PYTHONCOERCECLOCALE=0 "; // a system without UTF-8
		const std::string command = elsewhere + "python3 '" + files.path("tools/manifest.py") + "'" + options;
		EXPECT_EQ(std::system((command + " > /dev/null").c_str()), 0);
		return readManifest(readFile(files.path("res/assets")).value_or("")).value_or(AssetManifest());
	};
	const auto first = publish();
	files.write("res/assets.sig", "signature");
	EXPECT_EQ(publish().revision, first.revision);
	files.write("res/new", "picture");
	const auto second = publish();
	const int z = readVersion(first.revision).z;
	EXPECT_EQ(readVersion(second.revision).z, z + 1);
	EXPECT_EQ(second.files.size(), first.files.size() + 1);
	EXPECT_EQ(second.files.at("res/new").rev, z + 1);
	EXPECT_EQ(second.files.at("res/ini/npc.ini").rev, z);

	std::filesystem::rename(files.path("res/assets"), files.path("published"));
	files.write("res/new", "another picture");
	const auto release = publish(" --since '" + files.path("published") + "'"); // a fresh working copy has no list yet
	EXPECT_EQ(readVersion(release.revision).z, z + 2);
	EXPECT_EQ(release.files.at("res/new").rev, z + 2);
	EXPECT_EQ(release.files.at("res/ini/npc.ini").rev, z);
}

TEST(Manifest, FiguresAndMapsAreListedAndTheirPicturesExist)
{
	const auto sheets = parseReturnStatement(readFile(ROOT + "res/json_png").value());
	const auto scenes = parseReturnStatement(readFile(ROOT + "res/manifest").value());
	ASSERT_TRUE(sheets && scenes);
	for(auto &[path, full] : updatableResources()) {
		const std::filesystem::path file = path;
		const std::string name = file.stem();
		const bool figure = file.extension() == ".ExportJson", map = file.extension() == ".tmx";
		EXPECT_TRUE(!figure || ((*sheets)[name] && (*scenes)["armature_tag"][name])) << path;
		EXPECT_TRUE(!map || (*scenes)["scenes"][name]) << path;
	}
	for(auto &[id, names] : sheets->namedEntries())
		for(auto &sheet : names.list())
			EXPECT_TRUE(pathExists(ROOT + "res/armature/" + sheet.text())) << sheet.text();
	for(auto &[id, scene] : (*scenes)["scenes"].namedEntries()) {
		for(auto &image : scene["image"].list())
			EXPECT_TRUE(pathExists(ROOT + "res/map/" + image.text())) << id << " " << image.text();
		for(auto &armature : scene["armature"].list())
			EXPECT_TRUE((*sheets)[armature.text()]) << id << " " << armature.text();
	}
}
