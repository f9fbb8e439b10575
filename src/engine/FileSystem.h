#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Functions for whole files and folders, by full path. A function that fails returns false or nothing, and stores the
// cause in `reason` if this isn't null.

std::optional<std::string> readFile(const std::string &path);
// Writes a new file beside the old one, flushes it to the disk and then renames it. So the file is never half written.
bool writeFile(const std::string &path, const std::string &content, std::string *reason = nullptr);
bool appendFile(const std::string &path, const std::string &content);
// Flushes a file's content or a folder's entries to the disk, so that they survive a power failure.
bool flushToDisk(const std::string &path);
bool renameFile(const std::string &from, const std::string &to, std::string *reason = nullptr);
bool removeFile(const std::string &path, std::string *reason = nullptr);

bool pathExists(const std::string &path);
bool isDirectory(const std::string &path); // false for symbolic links
bool isFile(const std::string &path); // false for symbolic links
std::vector<std::string> listDirectory(const std::string &path);
bool makeDirectories(const std::string &path, std::string *reason = nullptr);
bool removeDirectory(const std::string &path, std::string *reason = nullptr); // the folder must be empty
// Removes a folder with its content. Also succeeds if there is no such folder.
bool removeTree(const std::string &path, std::string *reason = nullptr);

std::optional<uint32_t> fileCrc32(const std::string &path); // the CRC-32 checksum, as in ZIP files
// Reads one file from a ZIP archive. Fails if its content is larger than the limit, in bytes.
std::optional<std::string> readZipEntry(const std::string &archivePath, const std::string &entryName,
										size_t maxBytes = 64 << 20);

// Whether a path from an untrusted source may be appended to a folder's path. It must be relative, without "..",
// backslashes and control characters.
bool isSafeRelativePath(const std::string &path);
