#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Whole files and folders by full path. What fails gives nothing or false, and says why in `reason` where one is given.

std::optional<std::string> readFile(const std::string &path);
// Writes beside the file, flushes, then renames: the file is never half written.
bool writeFile(const std::string &path, const std::string &content, std::string *reason = nullptr);
bool appendFile(const std::string &path, const std::string &content);
bool flushToDisk(const std::string &path); // a file or a folder's names, so that they outlive a power cut
bool renameFile(const std::string &from, const std::string &to, std::string *reason = nullptr);
bool removeFile(const std::string &path, std::string *reason = nullptr);

bool pathExists(const std::string &path);
bool isDirectory(const std::string &path); // a link to a folder is none
bool isFile(const std::string &path); // nor is a link a file
std::vector<std::string> listDirectory(const std::string &path);
bool makeDirectories(const std::string &path, std::string *reason = nullptr);
bool removeDirectory(const std::string &path, std::string *reason = nullptr); // an empty one
bool removeTree(const std::string &path, std::string *reason = nullptr); // with all it holds, if it exists

std::optional<uint32_t> crcOfFile(const std::string &path); // as in ZIP files
// One entry of a ZIP archive; refuses what unpacks to more than the limit.
std::optional<std::string> zipEntry(const std::string &archive, const std::string &entry, size_t limit = 64 << 20);

// Whether a name from outside may be joined to a folder: relative, without "..", backslashes and control characters.
bool isCleanPath(const std::string &path);
