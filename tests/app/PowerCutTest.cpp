/*
 * Checks that an update can be interrupted at any point by a power cut and still recovers.
 * PowerCuts runs the update in a traced child process and collects the distinct states that the
 * device folder would have on disk. The tests then rebuild the folder from each state, restart the
 * client on it, check that the installed files are whole, and run the update again to the end.
 * Since the recorded work happens in a child, it changes the parent's files but not its objects.
 */
#include "app/UpdateTest.h"
#include "app/update/ScratchFolder.h"
#include "app/update/UpdateEntry.h"
#include "core/Enums.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include <fstream>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>

namespace fs = std::filesystem;

namespace {
// Runs a function in a child process. After each change to the folder it records what a power cut would leave there:
// all file names, but only the content that was flushed to disk.
class PowerCuts {
public:
	explicit PowerCuts(fs::path folder) : folder(std::move(folder)) {}

	using Disk = std::map<std::string, std::optional<std::string>>; // by path; a folder has no content
	std::vector<Disk> recordDisksDuring(const std::function<void()> &work)
	{
		const pid_t process = fork();
		if(process == 0) {
			if(ptrace(PTRACE_TRACEME, 0, 0, 0))
				_exit(1);
			// Stops the child until the parent has set its options; otherwise the first system
			// calls of the work could be missed.
			raise(SIGSTOP);
			work();
			// Leaves at once, without running the exit handlers and destructors that belong to the
			// parent's test run.
			_exit(0);
		}
		int status = 0, signal = 0;

		waitpid(process, &status, 0);
		// TRACESYSGOOD marks stops at system calls with 0x80, which tells them from real traps.
		// EXITKILL ends the child if the parent dies.
		ptrace(PTRACE_SETOPTIONS, process, 0, PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL);

		// Lets the child run to its next system call, entry or return, and hands on the signal
		// that stopped it. The loop ends when the child has exited.
		while(!ptrace(PTRACE_SYSCALL, process, 0, signal) && waitpid(process, &status, 0) && WIFSTOPPED(status)) {
			signal = WSTOPSIG(status);
			if(signal == (SIGTRAP | 0x80)) { // stopped at a system call
				recordDisk(process);
				// This stop came from the tracing, so there is no signal to deliver.
				signal = 0;
			}
		}
		EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0);
		return std::move(disks);
	}

private:
	void recordDisk(pid_t process)
	{
		__ptrace_syscall_info call{};
		ptrace(PTRACE_GET_SYSCALL_INFO, process, sizeof call, &call);
		// Looks at the folder before a call is carried out, so it sees the result of the calls
		// before. The last change is covered too, because exiting is itself a system call.
		if(call.op != PTRACE_SYSCALL_INFO_ENTRY)
			return;

		// The content of a file is safe up to the size that it had when it was last flushed.
		std::map<ino_t, uintmax_t> safeSizes;
		Disk disk;
		for(auto &entry : fs::recursive_directory_iterator(folder)) {
			// Creates the entry even for a folder, whose content then stays empty.
			auto &content = disk[entry.path().lexically_relative(folder)];
			struct stat status;
			if(!entry.is_regular_file() || stat(entry.path().c_str(), &status))
				continue;
			// Files that exist at the first look count as flushed. A later one starts at 0: "new
			// title" is recorded as an empty file until it is flushed, then with its 9 bytes. The
			// inode is the key, so a renamed file keeps its size.
			const uintmax_t safeSize = disks.empty() ? status.st_size : flushedSize[status.st_ino];
			safeSizes[status.st_ino] = safeSize;
			content = readFile(entry.path()).value_or("").substr(0, safeSize);
		}
		// Forgets the inodes of deleted files, since the system may use their numbers again for
		// new files.
		flushedSize = std::move(safeSizes);
		if(disks.empty() || disk != disks.back())
			disks.push_back(std::move(disk));

		if(call.entry.nr != SYS_fsync)
			return;
		struct stat status;
		const auto file = "/proc/" + std::to_string(process) + "/fd/" + std::to_string(call.entry.args[0]);
		// The size counts from the next look on, when the flush is done. The path below /proc
		// leads to the open file, whatever its name is by now.
		if(!stat(file.c_str(), &status))
			flushedSize[status.st_ino] = status.st_size;
	}

	const fs::path folder;
	std::map<ino_t, uintmax_t> flushedSize;
	std::vector<Disk> disks;
};

struct PowerCutTest : UpdateTest {
	PowerCutTest()
	{
		offer.addFile("res/title.jpg", "new title");
		offer.addFile("res/new/a", "content of a");
		offer.addFile("res/new/b", "content of b");
		offer.manifest.files["res/new/a"].crc.reset(); // without a checksum only flushing protects this file
		offer.publish("1.1.11", "http://server");
	}

	void restartWith(const PowerCuts::Disk &disk)
	{
		run.reset();
		removeTree(files.path("device"));
		// The paths are sorted, so a folder comes before its contents and exists when they are
		// written.
		for(auto &[path, content] : disk) {
			if(content)
				std::ofstream(files.path("device/" + path), std::ios::binary) << *content;
			else
				makeDirectories(files.path("device/" + path));
		}
		restartClient();
	}

	// Restarts the client with what a power cut left. The installed files must be intact, and the update must succeed
	// now.
	void expectRecoveryFrom(const PowerCuts::Disk &disk)
	{
		restartWith(disk);
		// Must run before the manifest is read, because it may install a newer one.
		ScratchFolder::completeInterruptedInstallation();

		const auto installedManifest = readFromDevice("upd/res/assets");
		// Without an installed manifest the package's own stays in use. An unreadable one makes
		// value() throw, so the test fails.
		if(installedManifest)
			the<BootRecord>().filesinfo = readManifest(*installedManifest).value();
		for(auto &[path, file] : the<BootRecord>().filesinfo.files) {
			const std::string content = the<Files>().read(path.substr(4)).value_or(""); // without "res/"
			EXPECT_EQ(content.size(), file.size) << path;
			EXPECT_TRUE(!file.crc || UpdateOffer::manifestEntry(content, 1).crc == file.crc) << path << ": " << content;
		}

		// If the recovery has already completed the installation, there is nothing left to update.
		const bool isUpToDate = the<BootRecord>().filesinfo.revision == offer.manifest.revision;
		EXPECT_EQ(runUpdate(), isUpToDate ? "EVENT_ALREADY_NEW" : "EVENT_COMPLETE");
		for(auto &[path, file] : offer.manifest.files)
			EXPECT_EQ(readFromDevice("upd/" + path), offer.pages["/cdn/" + path]);
	}

	void testPowerCutAtEachChange()
	{
		const auto disks = PowerCuts(files.path("device")).recordDisksDuring([&] { runUpdate(); });
		// Guards against a recording that caught next to nothing, with which the loop would prove
		// little.
		EXPECT_GT(disks.size(), 30u);
		for(auto &disk : disks) {
			expectRecoveryFrom(disk);
			std::string names;
			for(auto &[path, content] : disk)
				names += path + ": " + content.value_or("(folder)") + "\n";
			// Stops at the first state that fails and prints its files.
			ASSERT_FALSE(HasFailure()) << names;
		}
	}
};
}

TEST_F(PowerCutTest, UpdateSurvivesAPowerCutAtAnyMoment)
{
	testPowerCutAtEachChange();
}

TEST_F(PowerCutTest, NewerRevisionReplacesAnUnfinishedInstallation)
{
	// An installation that failed because one file couldn't be written.
	files.write("device/tmp/assets", offer.pages["/cdn/list"]);
	// The unfinished installation is of 1.1.11, and its list was copied above, before 1.1.12 is
	// published.
	files.write("device/tmp/version", "1.1.11");
	files.write("device/tmp/downloaded.log", "res/new/a\nres/title.jpg\n");
	for(const char *path : {"res/new/a", "res/title.jpg"})
		files.write(std::string("device/tmp/pkg/") + path, offer.pages[std::string("/cdn/") + path]);

	// This file is in place already and therefore missing from the log.
	files.write("device/upd/res/new/b", offer.pages["/cdn/res/new/b"]);

	offer.addFile("res/title.jpg", "newest title", 3);
	offer.publish("1.1.12", "http://server");
	testPowerCutAtEachChange();
}

TEST_F(PowerCutTest, UpdateReplacesAFileByAFolderAndAFolderByAFile)
{
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	// Clears just the list; the old pages stay on the server but are no longer offered.
	offer.manifest.files.clear();
	offer.addFile("res/new", "a file now", 3);
	offer.addFile("res/title.jpg/a", "in a folder now", 3);
	offer.publish("1.1.12", "http://server");
	restartClient();
	testPowerCutAtEachChange();
}

TEST_F(PowerCutTest, OnDemandFilesAreNeverHalfInstalled)
{
	offer.manifest.files.clear();
	const std::string paths[] = {"res/map/a", "res/map/b"};
	for(const std::string &path : paths)
		offer.addFile(path, path);
	package.files.merge(offer.manifest.files);
	// merge() has moved the entries into the package's manifest, so the published list doesn't
	// name these files, while their pages can still be downloaded.
	offer.publish("1.1.10", "http://server");

	const auto downloadFiles = [&] {
		the<GameCfg>().pkg_type = PkgType::eIncrementalPkg;
		runUpdate();
		// One file is requested directly; the other is left to the background download.
		the<UpdateController>().check_incremental_assets({{package.files["res/map/a"], "res/map/a"}});
		tick(2);
		the<UpdateController>().resume_silent_update();
		the<UpdateController>().start_silent_update();
		tick(5);
	};

	restartClient();
	const auto disks = PowerCuts(files.path("device")).recordDisksDuring(downloadFiles);
	EXPECT_GT(disks.size(), 15u);
	for(auto &disk : disks) {
		restartWith(disk);
		// A file may be missing, which value_or() lets pass, but if it exists it must be complete.
		// Its content is its path.
		for(const std::string &path : paths)
			EXPECT_EQ(readFromDevice("upd/" + path).value_or(path), path);
		// The same steps must then complete the installation from what was left.
		downloadFiles();
		for(const std::string &path : paths)
			EXPECT_EQ(readFromDevice("upd/" + path), path);
	}
}
