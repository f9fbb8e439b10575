#pragma once
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include <filesystem>
#include <unistd.h>

// Where the tests leave a picture for people to look at.
inline std::string screenPath(const std::string &name)
{
	std::filesystem::create_directories(BINARY_ROOT "/screens");
	return BINARY_ROOT "/screens/" + name + ".png";
}

// A folder of its own for one test, gone with it. Files written here are found by the run's search paths.
class TestFiles {
public:
	TestFiles()
	{
		static int number = 0;
		root = std::filesystem::temp_directory_path() /
			   ("client-test-" + std::to_string(getpid()) + "-" + std::to_string(number++));
		std::filesystem::create_directories(root);
		if(Runtime::current())
			the<Files>().setSearchPaths({path("")});
	}
	~TestFiles() { std::filesystem::remove_all(root); }

	std::string path(const std::string &name) const { return (root / name).string(); }
	void write(const std::string &name, const std::string &content) const
	{
		std::filesystem::create_directories((root / name).parent_path());
		writeFile(path(name), content);
	}
	void block(const std::string &folder) const // nothing can be put there until it is removed
	{
		std::filesystem::create_directories((root / folder).parent_path());
		std::filesystem::create_symlink("nowhere", root / folder);
	}

private:
	std::filesystem::path root;
};
