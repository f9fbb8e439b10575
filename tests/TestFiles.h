#pragma once
#include <filesystem>
#include <string>

// Where the tests leave a picture for people to look at.
std::string screenPath(const std::string &name);

// A folder of its own for one test, gone with it. Files written here are found by the run's search paths.
class TestFiles {
public:
	TestFiles();
	~TestFiles();

	std::string path(const std::string &name) const;
	void write(const std::string &name, const std::string &content) const;
	void block(const std::string &folder) const; // nothing can be put there until it is removed

private:
	std::filesystem::path root;
};
