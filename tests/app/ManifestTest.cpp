/*
 * Tests how versions and manifests are read, compares the lists in res/ with the files on disk,
 * and runs the script on a small set of files to see how revisions rise. The list checks go both
 * ways: each file must be listed, and each listed file must exist. The script test works in a
 * temporary folder with its own copy of the script.
 */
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
	const std::set<std::string> excludedFiles{ROOT + "res/assets", ROOT + "res/game.ini", ROOT + "res/platform.ini"};
	std::map<std::string, std::string> files;
	for(auto &entry : std::filesystem::recursive_directory_iterator(ROOT + "res")) {
		const auto &path = entry.path();
		const std::string ending = path.extension();
		// The paths compared here are full ones, while the keys lose ROOT, so that they look like
		// those in the manifest, such as "res/title.jpg".
		if(entry.is_regular_file() && ending != ".md" && ending != ".sig" && !excludedFiles.contains(path))
			files[path.string().substr(ROOT.size())] = path;
	}
	return files;
}
}

TEST(Manifest, ReadsShortVersionNumbersAndLimitsInvalidSizes)
{
	// Missing numbers are 0, a fourth one is ignored, and "/" or "-" separate numbers as well as a
	// dot. Versions are compared from left to right, so 1.1.20443 is older than 1.2.0.
	EXPECT_EQ(readVersion("1.1.20443"), (Version{1, 1, 20443}));
	EXPECT_EQ(readVersion("1.1"), (Version{1, 1, 0}));
	EXPECT_EQ(readVersion(""), Version{});
	EXPECT_EQ(readVersion("2/3-4"), (Version{2, 3, 4}));
	EXPECT_EQ(readVersion("1.2.3.4"), (Version{1, 2, 3}));
	EXPECT_LT(readVersion("1.1.20443"), readVersion("1.2.0"));

	// The largest 32-bit checksum must arrive unchanged. A negative size becomes 0 and a huge
	// revision INT32_MAX, since converting a double to an integer type that can't hold it is
	// undefined in C++.
	const auto manifest =
		readManifest("return {files={a={size=5,rev=2,crc=4294967295,tag=1},b={size=-5,rev=1e300}},pkg_type=1e300}");
	ASSERT_TRUE(manifest);
	const auto &a = manifest->files.at("a"), &b = manifest->files.at("b");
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

	// Each file found on disk is taken out of this copy. What is left at the end is listed but
	// doesn't exist.
	auto unmatchedFiles = manifest->files;
	for(auto &[path, fullPath] : updatableResources()) {
		const auto listedFile = unmatchedFiles.extract(path);
		ASSERT_TRUE(listedFile) << path;
		EXPECT_EQ(listedFile.mapped().size, std::filesystem::file_size(fullPath)) << path;
		EXPECT_EQ(listedFile.mapped().crc, fileCrc32(fullPath)) << path;
		EXPECT_GE(listedFile.mapped().rev, 1) << path;
	}
	// The message is evaluated only on failure, so begin() is never read from an empty map.
	EXPECT_TRUE(unmatchedFiles.empty()) << unmatchedFiles.begin()->first
										<< " is in the list, but the file doesn't exist";
}

TEST(Manifest, RevisionRisesOnlyWhenAListedFileChanges)
{
	const TestFiles files;
	files.write("tools/manifest.py", readFile(ROOT + "tools/manifest.py").value());
	// The name isn't ASCII, so the script fails here if it relies on the encoding of the locale
	// that is set below.
	for(const char *table : {"resources", "monster", "npc"})
		files.write(std::string("res/ini/") + table + ".ini", "[1]\nname=影\n");
	files.write("res/armature/1.ExportJson", "{\"bones\": []}");

	// Runs the script and returns the list it wrote, or an empty manifest if there is none to
	// read. An exit status other than 0 fails the test.
	const auto publish = [&](const std::string &options = "") {
		const std::string otherLocale = "LC_ALL=C PYTHONUTF8=0 PYTHONCOERCECLOCALE=0 "; // a system without UTF-8
		const std::string command = otherLocale + "python3 '" + files.path("tools/manifest.py") + "'" + options;
		EXPECT_EQ(std::system((command + " > /dev/null").c_str()), 0);
		return readManifest(readFile(files.path("res/assets")).value_or("")).value_or(AssetManifest());
	};

	const auto firstManifest = publish();
	// A signature is not a listed file, so adding one must not raise the revision.
	files.write("res/assets.sig", "signature");
	EXPECT_EQ(publish().revision, firstManifest.revision);

	files.write("res/new", "picture");
	const auto secondManifest = publish();
	const int firstRevision = readVersion(firstManifest.revision).z;
	EXPECT_EQ(readVersion(secondManifest.revision).z, firstRevision + 1);
	EXPECT_EQ(secondManifest.files.size(), firstManifest.files.size() + 1);
	EXPECT_EQ(secondManifest.files.at("res/new").rev, firstRevision + 1);
	// A file that didn't change keeps the revision in which it last did.
	EXPECT_EQ(secondManifest.files.at("res/ini/npc.ini").rev, firstRevision);

	std::filesystem::rename(files.path("res/assets"), files.path("published"));
	files.write("res/new", "another picture");
	// The numbers continue from the list given here: the changed file gets the next revision, and
	// the others keep theirs.
	const auto release = publish(" --since '" + files.path("published") + "'"); // a fresh working copy has no list yet
	EXPECT_EQ(readVersion(release.revision).z, firstRevision + 2);
	EXPECT_EQ(release.files.at("res/new").rev, firstRevision + 2);
	EXPECT_EQ(release.files.at("res/ini/npc.ini").rev, firstRevision);
}

TEST(Manifest, FiguresAndMapsAreListedAndTheirPicturesExist)
{
	const auto sheets = parseReturnStatement(readFile(ROOT + "res/json_png").value());
	const auto scenes = parseReturnStatement(readFile(ROOT + "res/manifest").value());
	ASSERT_TRUE(sheets && scenes);
	for(auto &[path, fullPath] : updatableResources()) {
		const std::filesystem::path file = path;
		const std::string name = file.stem();
		const bool isFigure = file.extension() == ".ExportJson", isMap = file.extension() == ".tmx";
		// Written as "not a figure, or listed", so files of other kinds pass. For
		// res/armature/1.ExportJson the name to look up is "1".
		EXPECT_TRUE(!isFigure || ((*sheets)[name] && (*scenes)["armature_tag"][name])) << path;
		EXPECT_TRUE(!isMap || (*scenes)["scenes"][name]) << path;
	}

	// Now the other direction: what the lists name must exist.
	for(auto &[id, names] : sheets->namedEntries())
		for(auto &sheet : names.list())
			EXPECT_TRUE(pathExists(ROOT + "res/armature/" + sheet.text())) << sheet.text();

	for(auto &[id, scene] : (*scenes)["scenes"].namedEntries()) {
		for(auto &image : scene["image"].list())
			EXPECT_TRUE(pathExists(ROOT + "res/map/" + image.text())) << id << " " << image.text();
		// A scene may only use figures that have an entry in the list of sheets.
		for(auto &armature : scene["armature"].list())
			EXPECT_TRUE((*sheets)[armature.text()]) << id << " " << armature.text();
	}
}
