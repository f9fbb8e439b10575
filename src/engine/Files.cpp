#include "engine/Files.h"
#include "engine/FileSystem.h"

Files::Files() = default;
Files::~Files() = default;

std::string Files::resolve(const std::string &name) const
{
	if(!isCleanPath(name))
		return {};
	for(auto &path : paths)
		if(pathExists(path + name))
			return path + name;
	return {};
}

std::optional<std::string> Files::read(const std::string &name) const
{
	const std::string path = resolve(name);
	return path.empty() ? std::nullopt : readFile(path);
}

std::optional<std::string> Files::readPackaged(const std::string &name) const
{
	return isCleanPath(name) ? readFile(package + name) : std::nullopt;
}
