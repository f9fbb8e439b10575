#include "app/update/ScratchFolder.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"

namespace {
constexpr const char *MANIFEST = "res/assets";

std::string downloadedTreePath(const std::string &file)
{
	return the<Files>().writablePath() + "upd/" + file;
}

// Older resources may have a folder where the new file goes, or a file where its folder goes. Returns the path of this
// obstacle, or an empty text.
std::string findObstacle(const std::string &newFile)
{
	if(isDirectory(newFile))
		return newFile;
	std::string closestExisting = dirname(newFile);
	while(!pathExists(closestExisting))
		closestExisting = dirname(closestExisting);
	return isFile(closestExisting) ? closestExisting : "";
}

// Whether a file that was downloaded earlier still matches the manifest.
bool matchesManifest(const std::string &path, const std::string &file, const AssetManifest &manifest)
{
	const auto listed = manifest.files.find(file);
	if(listed == manifest.files.end() || !isFile(path))
		return false;
	const auto &expectedCrc = listed->second.crc;
	return !expectedCrc || fileCrc32(path) == expectedCrc;
}
}

bool moveToDownloadedTree(const std::string &from, const std::string &file)
{
	const std::string to = downloadedTreePath(file);
	cclog("move file from %s to %s", from, to);
	const std::string obstacle = findObstacle(to);
	if(!obstacle.empty())
		removeTree(obstacle);

	std::string reason;
	if(makeDirectories(dirname(to), &reason) && renameFile(from, to, &reason))
		return true;
	ccwarn("rename file(%s) fail(%s)", from, reason);
	return false;
}

ScratchFolder::ScratchFolder(const std::string &name) : path(the<Files>().writablePath() + name) {}

void ScratchFolder::prepareFor(const AssetManifest &manifest)
{
	finishedFiles.clear();
	removeFile(path + "/assets"); // this download replaces an unfinished installation
	const bool isSameRevision = isDirectory(path) && readFile(path + "/version") == manifest.revision;
	if(isSameRevision)
		readDownloadLog();
	std::erase_if(finishedFiles,
				  [&](const std::string &file) { return !matchesManifest(downloadPath(file), file, manifest); });
	if(finishedFiles.empty())
		removeFolder();

	makeDirectories(path + "/pkg");
	writeFile(path + "/version", manifest.revision);
	writeDownloadLog();
}

bool ScratchFolder::writeDownloadLog() const
{
	std::string log;
	for(auto &file : finishedFiles)
		log += file + "\n";
	return writeFile(path + "/downloaded.log", log);
}

void ScratchFolder::readDownloadLog()
{
	finishedFiles.clear();
	for(auto &file : split(readFile(path + "/downloaded.log").value_or(""), "\n"))
		if(isFile(downloadPath(file)))
			finishedFiles.push_back(file);
}

void ScratchFolder::markDownloaded(const std::string &file)
{
	cclog("mark_file_downloaded=>%s", file);
	finishedFiles.push_back(file);
	appendFile(path + "/downloaded.log", file + "\n");
}

bool ScratchFolder::moveFilesToDownloadedTree()
{
	bool areAllMoved = true;
	for(auto &file : finishedFiles) {
		const bool isMoved = moveToDownloadedTree(downloadPath(file), file);
		areAllMoved = areAllMoved && isMoved;
	}
	return areAllMoved;
}

// Creates the folders to which the finished files will be moved. Returns false if that fails or if a file is missing.
bool ScratchFolder::createTargetFolders() const
{
	const auto createFolder = [](const std::string &file) {
		const std::string to = downloadedTreePath(file);
		std::string reason;
		if(!findObstacle(to).empty() || makeDirectories(dirname(to), &reason))
			return true;
		ccwarn("rename file(%s) fail(%s)", to, reason);
		return false;
	};
	const auto isHere = [this](const std::string &file) { return isFile(downloadPath(file)); };
	return createFolder(MANIFEST) && std::all_of(finishedFiles.begin(), finishedFiles.end(), isHere) &&
		   std::all_of(finishedFiles.begin(), finishedFiles.end(), createFolder);
}

// Whether every downloaded file is either still here or already installed. Only then may the manifest be installed.
bool ScratchFolder::hasAllDownloadedFiles() const
{
	const auto manifest = readManifest(readFile(path + "/assets").value_or(""));
	if(!manifest)
		return false;
	for(auto &file : split(readFile(path + "/downloaded.log").value_or(""), "\n")) {
		const bool isHere = isFile(downloadPath(file));
		if(!isHere && !matchesManifest(downloadedTreePath(file), file, *manifest))
			return false;
	}
	return true;
}

bool ScratchFolder::installUpdate(const std::string &manifestText)
{
	if(!createTargetFolders() || !writeDownloadLog())
		return false;
	// Once the manifest is in this folder, the installation will be completed, if necessary by the next start.
	const bool isManifestSaved = writeFile(path + "/assets", manifestText) && flushToDisk(path);
	return isManifestSaved && moveFilesAndRemoveFolder();
}

bool ScratchFolder::moveFilesAndRemoveFolder()
{
	if(!moveFilesToDownloadedTree() || !moveToDownloadedTree(path + "/assets", MANIFEST))
		return false;
	removeFolder();
	return true;
}

void ScratchFolder::completeInterruptedInstallation()
{
	ScratchFolder scratch(SCRATCH_HOT_UPDATE);
	const std::string manifestPath = scratch.path + "/assets";
	if(!isFile(manifestPath))
		return;
	if(!scratch.hasAllDownloadedFiles()) {
		ccwarn("an interrupted installation can't be completed: some files are missing and are downloaded again");
		removeFile(manifestPath);
		return;
	}
	ccinfo("an interrupted installation is completed");
	scratch.readDownloadLog();
	scratch.moveFilesAndRemoveFolder();
}

void ScratchFolder::removeFolder()
{
	std::string reason;
	if(!removeTree(path, &reason))
		ccwarn("remove dir(%s) fail(%s)", path, reason);
}
