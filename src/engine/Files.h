#pragma once
#include <optional>
#include <string>
#include <vector>

// The game's resource files. The package is the folder with the resources that came with the game. The writable folder
// contains settings and downloaded files. A file is looked up in the search paths, where a downloaded file takes
// precedence over the one in the package.
class Files {
public:
	Files();
	~Files();

	void setPackageFolder(std::string folder) { package = folder + "/"; }
	void setWritableFolder(std::string folder) { writableFolder = folder + "/"; }
	const std::string &packagePath() const { return package; }
	const std::string &writablePath() const { return writableFolder; } // ends in a slash

	void setSearchPaths(std::vector<std::string> folders) { paths = std::move(folders); }

	bool has(const std::string &name) const { return !findPath(name).empty(); }
	std::string findPath(const std::string &name) const; // the full path; empty if there is no such file
	std::optional<std::string> read(const std::string &name) const;
	std::optional<std::string> readFromPackage(const std::string &name) const;

private:
	std::string package, writableFolder;
	std::vector<std::string> paths; // each ending in a slash
};
