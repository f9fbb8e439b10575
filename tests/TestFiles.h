#pragma once
#include <filesystem>
#include <string>

// The path for a screenshot that people can look at after the tests.
std::string screenshotPath(const std::string &name);

// A temporary folder for one test, deleted at its end. The current Runtime, if there is one, looks for its files here.
class TestFiles {
public:
	TestFiles();
	~TestFiles();

	std::string path(const std::string &name) const;
	void write(const std::string &name, const std::string &content) const;
	void preventFolderCreation(const std::string &name) const; // creating a folder with this name will fail

private:
	std::filesystem::path root;
};
