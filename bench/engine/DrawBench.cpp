/*
 * Measures the engine's basic work on a large screen: ticking a tree of nodes, drawing it, and
 * laying out a long text. Tree builds the same rows for the first two benchmarks, which time
 * either the tick or the drawing alone. The text benchmark needs no stage, only a Runtime and a
 * label.
 */
#include "DrawStage.h"
#include "engine/Action.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/Shapes.h"

namespace {
// 5,000 nodes like those of a real screen: 500 rows with a panel, an icon, a number, a button with its caption, and a
// bar.
struct Tree {
	Tree()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		for(const char *sheet : {"ui/common", "ui/commonnew", "images/goodsIcon/goodIcons"})
			the<Frames>().addSheet(sheet);
		the<Theatre>().showStage(std::make_shared<Stage>());
		for(int i = 0; i < 500; i++)
			addRow(i);
	}

	void addRow(int number)
	{
		auto &row = the<Theatre>().stage()->addNew<Node>();
		// Ten rows stand side by side: number 123 is at x = 3 * 90 = 270, y = 12 * 12 = 144. The
		// panels are higher than this spacing, so they overlap.
		row.setPosition(number % 10 * 90, number / 10 * 12);
		row.setScale(0.9f);
		row.addNew<Panel>("common_row.png", Size{90, 60});
		auto &icon = row.addNew<Sprite>("gold.png");
		// Endless actions give every tick work to do in each of the 500 rows.
		icon.run(forever(sequence(rotateBy(1, 360), moveBy(1, {5, 0}), moveBy(1, {-5, 0}))));
		row.addNew<Label>("战力 " + std::to_string(number), 14);
		auto &button = row.addNew<Node>();
		button.addNew<Panel>("common_btn_red.png", Size{60, 30});
		button.addNew<Label>("强化", TextStyle{.size = 14, .outline = 2});
		// This empty node brings the row to ten nodes, itself included, and the tree to 5,000.
		button.addNew<Node>();
		row.addNew<Gauge>("common_bar_red.png").setPercent(number % 100);
		row.addNew<Fill>(Size{3, 3}, Rgb{});
	}

	Runtime run;
};

void updateFiveThousandNodes(benchmark::State &state)
{
	Tree tree;
	for(auto _ : state)
		the<Theatre>().tick(1.0 / 60);
}
BENCHMARK(updateFiveThousandNodes)->Unit(benchmark::kMicrosecond);

void drawFiveThousandNodes(benchmark::State &state)
{
	Tree tree;
	drawStage(state);
}
BENCHMARK(drawFiveThousandNodes)->Unit(benchmark::kMicrosecond);

void layOutLongText(benchmark::State &state)
{
	Runtime run;
	std::string text;
	for(int i = 0; i < 100; i++)
		text += "影戏开场，灯火未灭。少年提枪（名曰“破军”）走过长街；The lantern-keeper watched him go，一言不发！\n";
	Label label("", 16);
	label.setWrapWidth(400);
	for(auto _ : state) {
		// Emptying the label first makes the next call a real change of text in each iteration.
		label.setText("");
		label.setText(text);
	}
	state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(layOutLongText)->Unit(benchmark::kMicrosecond);
}
