/*
 * Gives a test its own temporary folder, which lives as long as the TestFiles object, and names
 * the place for screenshots, which outlive it in the build folder.
 */
#include "TestFiles.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include <unistd.h>

std::string screenshotPath(const std::string &name)
{
	std::filesystem::create_directories(BINARY_ROOT "/screens");
	return BINARY_ROOT "/screens/" + name + ".png";
}

TestFiles::TestFiles()
{
	static int number = 0;
	// The process id separates test programs running at once, the counter the objects within one,
	// as in client-test-4711-0 and client-test-4711-1.
	root = std::filesystem::temp_directory_path() /
		   ("client-test-" + std::to_string(getpid()) + "-" + std::to_string(number++));
	std::filesystem::remove_all(root); // may be left by a killed run with the same process id
	std::filesystem::create_directories(root);
	if(Runtime::current())
		the<Files>().setSearchPaths({path("")});
}

TestFiles::~TestFiles()
{
	std::filesystem::remove_all(root);
}

std::string TestFiles::path(const std::string &name) const
{
	return (root / name).string();
}

void TestFiles::write(const std::string &name, const std::string &content) const
{
	std::filesystem::create_directories((root / name).parent_path());
	writeFile(path(name), content);
}

void TestFiles::preventFolderCreation(const std::string &name) const
{
	std::filesystem::create_directories((root / name).parent_path());
	// The link leads nowhere, so it occupies the name without being a folder, and creating one
	// there fails.
	std::filesystem::create_symlink("nowhere", root / name);
}
