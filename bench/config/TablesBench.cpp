/*
 * Times the loading of all configuration tables from enlarged copies of the real files. The
 * enlarged files are written to a temporary folder before the timed loop, each iteration loads
 * them in a new Runtime, and the folder is deleted at the end.
 */
#include "config/GameCfg.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <sstream>

// Loads all tables with 1, 10 and 100 copies of each file's rows. The time should grow linearly.
namespace {
// Repeats the rows of a file. Each copy gets new ids.
std::string copyRows(const std::string &text, int64_t copies)
{
	constexpr int FIRST_FREE_ID = 500'000'000;
	std::string all = text + "\n";
	for(int64_t copy = 1, id = FIRST_FREE_ID; copy < copies; copy++) {
		std::istringstream lines(text);
		// Only lines that start with a bracket are renumbered. With three copies of a file of two
		// such lines, the first copy keeps its ids and the others get 500000000 to 500000003.
		for(std::string line; std::getline(lines, line);)
			all += (line.starts_with('[') ? "[" + std::to_string(id++) + "]" : line) + "\n";
	}
	return all;
}

void loadingAllTables(benchmark::State &state)
{
	const auto folder = std::filesystem::temp_directory_path() / "client-bench-tables";
	makeDirectories((folder / "ini").string());
	int64_t bytes = 0;
	for(const std::string &name : listDirectory(SOURCE_ROOT "/res/ini")) {
		const std::string text = copyRows(readFile(SOURCE_ROOT "/res/ini/" + name).value_or(""), state.range(0));
		writeFile((folder / "ini" / name).string(), text);
		bytes += static_cast<int64_t>(text.size());
	}
	for(auto _ : state) {
		Runtime run;
		the<Files>().setSearchPaths({folder.string() + "/"});
		the<GameCfg>().loadAllTablesAtOnce();
	}
	// The bytes are those of one load, so they are multiplied by the iterations.
	state.SetBytesProcessed(state.iterations() * bytes);
	state.SetComplexityN(state.range(0));
	removeTree(folder.string());
}
}
BENCHMARK(loadingAllTables)->Arg(1)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond)->Complexity(benchmark::oN);
