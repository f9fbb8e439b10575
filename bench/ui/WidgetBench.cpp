/*
 * Measures two widgets on an otherwise empty stage: a list with many rows and a text with markup.
 * Screen prepares the stage and opens lists on it. The benchmarks either create and remove a
 * widget in each iteration or keep one list and scroll it, replacing it when it reaches its end.
 */
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Label.h"
#include "engine/Painter.h"
#include "engine/Theatre.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/List.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <numeric>

namespace {
struct Screen {
	Screen()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Frames>().addSheet("ui/common");
		the<Theatre>().showStage(std::make_shared<Stage>());
	}

	// 500 rows, five a page, each drawn from a layout file.
	List<int> &openList()
	{
		std::vector<int> rows(500);
		std::iota(rows.begin(), rows.end(), 1);
		auto &list = the<Theatre>().stage()->addNew<List<int>>(
			ListOptions{.width = 258, .height = 165, .repeat_y = 5, .direction = DIRECTION_VERTICAL});
		// Set before the data, so that it is in place when the first rows are rendered.
		list.renderItemHandler = [](ListItem &cell, int number) {
			Layout &row = cell.load("ui/worldboss/ranks_game_item");
			row.node<Label>("ttfRank").setText(std::to_string(number));
			row.node<Label>("ttfName").setText("青霜剑客");
		};
		list.set_data(std::move(rows));
		return list;
	}

	Runtime run;
};

void openListOf500(benchmark::State &state)
{
	Screen screen;
	for(auto _ : state) {
		screen.openList().remove();
		// The tick passes no time, so it adds the theatre's work for a frame without advancing it.
		the<Theatre>().tick(0);
	}
}
BENCHMARK(openListOf500)->Unit(benchmark::kMicrosecond);

// One frame of a fast scroll through all rows: it creates the rows that come into view and fills the vertex buffer. The
// longest frame is the one that the player notices.
void scrollListOf500(benchmark::State &state)
{
	Screen screen;
	Painter painter;
	List<int> *list = &screen.openList();
	double longest = 0;
	for(auto _ : state) {
		// The offset rises by 20 a frame towards 0. From -30 it goes to -10, where another step
		// would pass the end, so a new list is opened. The pause keeps this out of the benchmark's
		// time, and the frame's own clock starts only afterwards.
		if(list->offset().y > -20) {
			state.PauseTiming();
			list->remove();
			// The pointer must be replaced together with the list, because the removed one may no
			// longer exist.
			list = &screen.openList();
			state.ResumeTiming();
		}
		const auto start = std::chrono::steady_clock::now();
		list->setOffset(list->offset() + Vec2{0, 20});
		the<Theatre>().tick(1.0 / 60);
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
		longest = std::max(longest,
						   std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
	}
	state.counters["longest_us"] = longest;
}
BENCHMARK(scrollListOf500)->Unit(benchmark::kMicrosecond);

void richTextOf2000Characters(benchmark::State &state)
{
	Screen screen;
	Markup text;
	// Each sentence switches the colour on and off again for one character, so the text holds 100
	// coloured pieces between plain ones.
	for(int i = 0; i < 100; i++)
		text += Markup("灯火未灭，少年提<font color=\"red\">枪</font>走过长街，一言不发。");
	for(auto _ : state) {
		the<Theatre>().stage()->addNew<HtmlText>(text).remove();
		the<Theatre>().tick(0);
	}
}
BENCHMARK(richTextOf2000Characters)->Unit(benchmark::kMicrosecond);
}
