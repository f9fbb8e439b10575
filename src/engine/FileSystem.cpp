/*
 * Wraps file access so that failures come back as return values, with the system's message in
 * `reason` where a function offers it. The calls to std::filesystem get an `error_code`, which
 * keeps them from throwing filesystem errors. Writing a file goes through a temporary file and
 * renameFile, so a reader of the path finds either the old content or the new one.
 */
#include "engine/FileSystem.h"
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include <zip.h>
#include <zlib.h>

namespace fs = std::filesystem;

namespace {
void storeReason(const std::error_code &error, std::string *reason)
{
	if(error && reason)
		*reason = error.message();
}
}

std::optional<std::string> readFile(const std::string &path)
{
	std::ifstream in(path, std::ios::binary);
	std::error_code error;
	// Opening a directory as a stream can succeed, so it needs its own check.
	if(!in || fs::is_directory(path, error))
		return {};

	const uintmax_t size = fs::file_size(path, error);
	std::string content(error ? 0 : size, '\0');
	in.read(content.data(), std::streamsize(content.size()));
	// The file may have become shorter since its size was read.
	content.resize(in.gcount());
	if(in) // the file may continue: pipes, for example, report a size of 0
		content.append(std::istreambuf_iterator<char>(in), {});
	return content;
}

bool writeFile(const std::string &path, const std::string &content, std::string *reason)
{
	const std::string temporaryPath = path + ".new";
	std::FILE *out = std::fopen(temporaryPath.c_str(), "wb");
	bool isWritten = out && std::fwrite(content.data(), 1, content.size(), out) == content.size();
	if(out) {
		// The calls come before `isWritten`, so that they also run after a failed write. fflush
		// hands the data to the system and fsync puts it on the disk; this has to happen before
		// the renaming, or a power cut could leave an incomplete file under the final name.
		isWritten = std::fflush(out) == 0 && fsync(fileno(out)) == 0 && isWritten;
		isWritten = std::fclose(out) == 0 && isWritten;
	}
	if(!isWritten) {
		storeReason(std::error_code(errno, std::generic_category()), reason);
		removeFile(temporaryPath);
		return false;
	}
	return renameFile(temporaryPath, path, reason);
}

bool appendFile(const std::string &path, const std::string &content)
{
	std::ofstream out(path, std::ios::binary | std::ios::app);
	out << content << std::flush;
	return bool(out);
}

bool flushToDisk(const std::string &path)
{
	// Read access is enough for fsync, and it also allows `path` to be a directory.
	const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
	if(file < 0)
		return false;
	const bool isFlushed = fsync(file) == 0;
	close(file);
	return isFlushed;
}

bool renameFile(const std::string &from, const std::string &to, std::string *reason)
{
	std::error_code error;
	fs::rename(from, to, error);
	storeReason(error, reason);
	return !error;
}

bool removeFile(const std::string &path, std::string *reason)
{
	std::error_code error;
	const bool isRemoved = fs::remove(path, error);
	// fs::remove doesn't treat a missing path as an error, but this function does.
	if(!isRemoved && !error)
		error = std::make_error_code(std::errc::no_such_file_or_directory);
	storeReason(error, reason);
	return !error;
}

bool pathExists(const std::string &path)
{
	std::error_code error;
	return fs::exists(path, error);
}

bool isDirectory(const std::string &path)
{
	std::error_code error;
	// Doesn't follow links: a link to a directory is neither a directory nor a file here, although
	// pathExists follows it.
	return fs::symlink_status(path, error).type() == fs::file_type::directory;
}

bool isFile(const std::string &path)
{
	std::error_code error;
	return fs::symlink_status(path, error).type() == fs::file_type::regular;
}

std::vector<std::string> listDirectory(const std::string &path)
{
	std::vector<std::string> names;
	std::error_code error;
	// `++it` would throw on an error. Here an error ends the loop, and the names found so far are
	// returned.
	for(fs::directory_iterator it(path, error), end; !error && it != end; it.increment(error))
		names.push_back(it->path().filename());
	// The system lists the entries in no particular order.
	std::sort(names.begin(), names.end());
	return names;
}

bool makeDirectories(const std::string &path, std::string *reason)
{
	std::error_code error;
	fs::create_directories(path, error);
	storeReason(error, reason);
	return !error;
}

bool removeDirectory(const std::string &path, std::string *reason)
{
	// Fails if the directory isn't empty, unlike removeTree.
	return removeFile(path, reason);
}

bool removeTree(const std::string &path, std::string *reason)
{
	std::error_code error;
	fs::remove_all(path, error); // for a link, removes only the link itself
	storeReason(error, reason);
	return !error;
}

std::optional<uint32_t> fileCrc32(const std::string &path)
{
	std::ifstream in(path, std::ios::binary);
	if(!in)
		return {};

	uLong crc = crc32(0, nullptr, 0);
	std::vector<char> buffer(1 << 16);
	while(true) {
		in.read(buffer.data(), buffer.size());
		// The last block is usually shorter and already sets the stream's fail state, so the loop
		// looks at the count instead. A file of 100000 bytes comes as 65536, 34464 and 0.
		if(in.gcount() <= 0)
			break;
		crc = crc32(crc, reinterpret_cast<const Bytef *>(buffer.data()), in.gcount());
	}
	return in.bad() ? std::nullopt : std::optional<uint32_t>(crc);
}

std::optional<std::string> readZipEntry(const std::string &archivePath, const std::string &entryName, size_t maxBytes)
{
	// Declared before `file`, so that the entry is closed before its archive.
	const std::unique_ptr<zip_t, decltype(&zip_discard)> zip(zip_open(archivePath.c_str(), ZIP_RDONLY, nullptr),
															 zip_discard);
	if(!zip)
		return {};
	const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen(zip.get(), entryName.c_str(), 0),
																  zip_fclose);
	if(!file)
		return {};

	std::string content;
	std::vector<char> buffer(1 << 16);
	while(true) {
		const zip_int64_t size = zip_fread(file.get(), buffer.data(), buffer.size());
		if(size == 0)
			return content;
		// Counts the bytes that were really unpacked. Beyond the limit the result is empty, not a
		// shortened text.
		if(size < 0 || content.size() + size > maxBytes)
			return {};
		content.append(buffer.data(), size);
	}
}

bool isSafeRelativePath(const std::string &path)
{
	const auto isForbidden = [](unsigned char c) { return c < 32 || c == 127 || c == '\\'; };
	if(std::any_of(path.begin(), path.end(), isForbidden))
		return false;

	size_t start = 0;
	// With `<=`, the empty part after a final slash is checked too: "a/" gives "a" and then "",
	// and is refused. The same test refuses an empty path and one that starts with a slash.
	while(start <= path.size()) {
		const size_t end = std::min(path.find('/', start), path.size());
		const auto part = std::string_view(path).substr(start, end - start);
		if(part.empty() || part == "." || part == "..")
			return false;
		start = end + 1;
	}
	return true;
}
