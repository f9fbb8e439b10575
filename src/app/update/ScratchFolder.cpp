#include "app/update/ScratchFolder.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"

namespace {
std::string inDownloadedTree(const std::string &file)
{
	return the<Files>().writablePath() + "upd/" + file;
}

bool isFile(const std::string &path)
{
	return pathExists(path) && !isDirectory(path);
}
}

bool moveToDownloadedTree(const std::string &from, const std::string &file)
{
	const std::string to = inDownloadedTree(file);
	std::string reason;
	cclog("move file from %s to %s", from, to);
	if(makeDirectories(dirname(to), &reason) && renameFile(from, to, &reason))
		return true;
	ccwarn("rename file(%s) fail(%s)", from, reason);
	return false;
}

ScratchFolder::ScratchFolder(const std::string &name) : path(the<Files>().writablePath() + name) {}

void ScratchFolder::open(const std::string &revision)
{
	done.clear();
	if(readFile(path + "/version") == revision)
		readLog();
	if(done.empty())
		remove();
	makeDirectories(path + "/pkg");
	writeFile(path + "/version", revision);
	std::string log;
	for(auto &file : done)
		log += file + "\n";
	writeFile(path + "/downloaded.log", log);
}

void ScratchFolder::readLog()
{
	done.clear();
	for(auto &file : split(readFile(path + "/downloaded.log").value_or(""), "\n"))
		if(isCleanPath(file) && isFile(pathOf(file)))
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
	return std::all_of(done.begin(), done.end(), [](const std::string &file) {
		const std::string to = inDownloadedTree(file);
		std::string reason = "a folder is in its place";
		if(makeDirectories(dirname(to), &reason) && !isDirectory(to))
			return true;
		ccwarn("rename file(%s) fail(%s)", to, reason);
		return false;
	});
}

bool ScratchFolder::install(const std::string &manifest)
{
	// From the moment the manifest lies here, the installation is going to be finished.
	return makeDirectories(inDownloadedTree("res")) && canMove() && writeFile(path + "/assets", manifest) && finish();
}

bool ScratchFolder::finish()
{
	std::string reason;
	if(!moveFiles())
		return false;
	if(!renameFile(path + "/assets", inDownloadedTree("res/assets"), &reason)) {
		ccerr("the manifest of the update can't be installed: %s", reason);
		return false;
	}
	remove();
	return true;
}

void ScratchFolder::finishInstallation()
{
	ScratchFolder scratch(SCRATCH_HOT_UPDATE);
	if(!isFile(scratch.path + "/assets"))
		return;
	ccinfo("an update is installed to its end");
	scratch.readLog();
	scratch.finish();
}

void ScratchFolder::remove()
{
	std::string reason;
	if(!removeTree(path, &reason))
		ccwarn("remove dir(%s) fail(%s)", path, reason);
}
