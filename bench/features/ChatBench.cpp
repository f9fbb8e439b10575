/*
 * Measures the chat in two parts: the filter for blocked words, fed with random text, and the
 * panel, fed with generated lines. Chat owns the lines and lends them to the panel, which is told
 * of each addition and brought up to date by the theatre's tick. The panel benchmarks differ in
 * what changes per frame: the scroll offset or the lines themselves.
 */
#include "engine/Files.h"
#include "engine/Painter.h"
#include "engine/TextLayout.h"
#include "engine/Theatre.h"
#include "features/chat/BlockWordDFA.h"
#include "features/chat/ChatPanel.h"
#include <benchmark/benchmark.h>
#include <random>

namespace {
constexpr int WORDS = 20000, LINE = 200;

std::string randomText(std::minstd_rand &random, int characters)
{
	std::u32string text;
	// Picks Chinese characters from U+4E00 to U+6187. Each takes three bytes in UTF-8, so a line
	// of 200 characters has 600 bytes.
	for(int i = 0; i < characters; i++)
		text += char32_t(0x4E00 + random() % 5000);
	return encodeUtf8(text);
}

std::vector<std::string> manyWords()
{
	// The default seed gives the same words in every run, which keeps results comparable.
	std::minstd_rand random;
	std::vector<std::string> words;
	for(int i = 0; i < WORDS; i++)
		words.push_back(randomText(random, 2 + random() % 4));
	return words;
}

void readingTheBlockedWords(benchmark::State &state)
{
	const auto words = manyWords();
	for(auto _ : state)
		benchmark::DoNotOptimize(BlockWordDFA(words));
}

void maskingALine(benchmark::State &state)
{
	const BlockWordDFA filter(manyWords());
	std::minstd_rand random(7);
	const std::string line = randomText(random, LINE);
	for(auto _ : state)
		benchmark::DoNotOptimize(filter.replace(line, "*"));
}

struct Chat {
	Chat()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Theatre>().showStage(std::make_shared<Stage>());
		panel = &the<Theatre>().stage()->addNew<ChatPanel>(Size{536, 422}, ChatPanelLook{.gap = 12, .bands = true});
		// The panel gets a pointer to the member, so the lines must outlive its use of them and a
		// Chat must not be moved.
		panel->setMessageSource([this] { return &lines; });
	}
	void addLine()
	{
		PlayerCard speaker;
		speaker.player_id = ObjId(7);
		speaker.name = "南山樵";
		lines.push_back({ChatChannelType::eChannelWorld, ChatChannelContentType::TEXT, speaker,
						 std::to_string(lineCount++) + "今晚的灯影戏，谁来？#02#"});
		panel->scheduleUpdate();
	}

	Runtime run;
	ChatItems lines;
	ChatPanel *panel = nullptr;
	int lineCount = 0;
};

// A frame in which the player drags through 500 lines.
void scrolling500Lines(benchmark::State &state)
{
	Chat chat;
	for(int i = 0; i < 500; i++)
		chat.addLine();
	the<Theatre>().tick(1 / 60.0);
	const float top = chat.panel->minOffset().y;
	// The lowest offset is negative and grows with the content. If it is closer to zero than 500
	// line heights, lines are missing and the measurement would be meaningless.
	if(top > -500 * ChatPanel::LINE_HEIGHT)
		return state.SkipWithError("the chat doesn't contain all lines");

	Painter painter;
	float y = 0;
	for(auto _ : state) {
		// Moves 30 a frame and starts over once past the end. With top = -100, y runs through -30,
		// -60, -90, -120 and then 0.
		y = y < top ? 0 : y - 30;
		chat.panel->setOffset({0, y});
		the<Theatre>().tick(1 / 60.0);
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	}
	state.counters["batches"] = painter.batches().size();
}

// One frame while 1,000 lines a second arrive. The chat keeps the last 30.
void aFrameOfAFlood(benchmark::State &state)
{
	Chat chat;
	for(auto _ : state) {
		// 17 lines in each of 60 frames make 1,020 a second.
		for(int i = 0; i < 17; i++) {
			chat.addLine();
			if(chat.lines.size() > 30)
				chat.lines.erase(chat.lines.begin());
		}
		the<Theatre>().tick(1 / 60.0);
	}
}
}
BENCHMARK(readingTheBlockedWords)->Unit(benchmark::kMillisecond);
BENCHMARK(maskingALine)->Unit(benchmark::kMicrosecond);
BENCHMARK(scrolling500Lines)->Unit(benchmark::kMicrosecond);
BENCHMARK(aFrameOfAFlood)->Unit(benchmark::kMicrosecond);
