#include "app/update/ScratchFolder.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"

namespace {
constexpr const char *MANIFEST = "res/assets";

std::string inDownloadedTree(const std::string &file)
{
	return the<Files>().writablePath() + "upd/" + file;
}

// Older resources may have a folder where the new file goes, or a file where its folder goes. Returns the path of this
// obstacle, or an empty text.
std::string inTheWay(const std::string &to)
{
	if(isDirectory(to))
		return to;
	std::string folder = dirname(to);
	while(!pathExists(folder))
		folder = dirname(folder);
	return isFile(folder) ? folder : "";
}

// Whether a file that was downloaded earlier still matches the manifest.
bool isAsListed(const std::string &path, const std::string &file, const AssetManifest &manifest)
{
	const auto listed = manifest.files.find(file);
	return listed != manifest.files.end() && isFile(path) &&
		   (!listed->second.crc || fileCrc32(path) == listed->second.crc);
}
}

bool moveToDownloadedTree(const std::string &from, const std::string &file)
{
	const std::string to = inDownloadedTree(file);
	std::string reason;
	cclog("move file from %s to %s", from, to);
	if(const std::string old = inTheWay(to); !old.empty())
		removeTree(old);
	if(makeDirectories(dirname(to), &reason) && renameFile(from, to, &reason))
		return true;
	ccwarn("rename file(%s) fail(%s)", from, reason);
	return false;
}

ScratchFolder::ScratchFolder(const std::string &name) : path(the<Files>().writablePath() + name) {}

void ScratchFolder::open(const AssetManifest &manifest)
{
	done.clear();
	removeFile(path + "/assets"); // this download replaces an unfinished installation
	if(isDirectory(path) && readFile(path + "/version") == manifest.revision)
		readLog();
	std::erase_if(done, [&](const std::string &file) { return !isAsListed(pathOf(file), file, manifest); });
	if(done.empty())
		remove();
	makeDirectories(path + "/pkg");
	writeFile(path + "/version", manifest.revision);
	writeLog();
}

bool ScratchFolder::writeLog() const
{
	std::string log;
	for(auto &file : done)
		log += file + "\n";
	return writeFile(path + "/downloaded.log", log);
}

void ScratchFolder::readLog()
{
	done.clear();
	for(auto &file : split(readFile(path + "/downloaded.log").value_or(""), "\n"))
		if(isFile(pathOf(file)))
			done.push_back(file);
}

void ScratchFolder::markDownloaded(const std::string &file)
{
	cclog("mark_file_downloaded=>%s", file);
	done.push_back(file);
	appendFile(path + "/downloaded.log", file + "\n");
}

bool ScratchFolder::moveFiles()
{
	bool all = true;
	for(auto &file : done)
		all = moveToDownloadedTree(pathOf(file), file) && all;
	return all;
}

bool ScratchFolder::canMove() const
{
	const auto hasPlace = [](const std::string &file) {
		const std::string to = inDownloadedTree(file);
		std::string reason;
		if(!inTheWay(to).empty() || makeDirectories(dirname(to), &reason))
			return true;
		ccwarn("rename file(%s) fail(%s)", to, reason);
		return false;
	};
	const auto isHere = [this](const std::string &file) { return isFile(pathOf(file)); };
	return hasPlace(MANIFEST) && std::all_of(done.begin(), done.end(), isHere) &&
		   std::all_of(done.begin(), done.end(), hasPlace);
}

// Whether every downloaded file is either still here or already installed. Only then may the manifest be installed.
bool ScratchFolder::lostNothing() const
{
	const auto manifest = readManifest(readFile(path + "/assets").value_or(""));
	const auto finished = split(readFile(path + "/downloaded.log").value_or(""), "\n");
	return manifest && std::all_of(finished.begin(), finished.end(), [&](const std::string &file) {
			   return isFile(pathOf(file)) || isAsListed(inDownloadedTree(file), file, *manifest);
		   });
}

bool ScratchFolder::install(const std::string &manifest)
{
	// Once the manifest is in this folder, the installation will be completed, if necessary by the next start.
	return canMove() && writeLog() && writeFile(path + "/assets", manifest) && flushToDisk(path) && finish();
}

bool ScratchFolder::finish()
{
	if(!moveFiles() || !moveToDownloadedTree(path + "/assets", MANIFEST))
		return false;
	remove();
	return true;
}

void ScratchFolder::finishInstallation()
{
	ScratchFolder scratch(SCRATCH_HOT_UPDATE);
	if(!isFile(scratch.path + "/assets"))
		return;
	if(!scratch.lostNothing()) {
		ccwarn("an interrupted installation can't be completed: some files are missing and are downloaded again");
		return (void)removeFile(scratch.path + "/assets");
	}
	ccinfo("an interrupted installation is completed");
	scratch.readLog();
	scratch.finish();
}

void ScratchFolder::remove()
{
	std::string reason;
	if(!removeTree(path, &reason))
		ccwarn("remove dir(%s) fail(%s)", path, reason);
}
