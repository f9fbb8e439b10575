/*
 * Turns resource names into full paths, rejecting unsafe names before the disk is touched.
 */
#include "engine/Files.h"
#include "engine/FileSystem.h"

Files::Files() = default;
Files::~Files() = default;

std::string Files::findPath(const std::string &name) const
{
	if(!isSafeRelativePath(name))
		return {};
	// The first folder that has the file wins, so the order given to `setSearchPaths` decides the
	// precedence.
	for(auto &path : paths)
		if(pathExists(path + name))
			return path + name;
	return {};
}

std::optional<std::string> Files::read(const std::string &name) const
{
	const std::string path = findPath(name);
	return path.empty() ? std::nullopt : readFile(path);
}

std::optional<std::string> Files::readFromPackage(const std::string &name) const
{
	return isSafeRelativePath(name) ? readFile(package + name) : std::nullopt;
}
