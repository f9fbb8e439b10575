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

std::string chinese(std::minstd_rand &chance, int characters)
{
	std::u32string text;
	for(int i = 0; i < characters; i++)
		text += char32_t(0x4E00 + chance() % 5000);
	return encodeUtf8(text);
}

std::vector<std::string> manyWords()
{
	std::minstd_rand chance;
	std::vector<std::string> words;
	for(int i = 0; i < WORDS; i++)
		words.push_back(chinese(chance, 2 + chance() % 4));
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
	std::minstd_rand chance(7);
	const std::string line = chinese(chance, LINE);
	for(auto _ : state)
		benchmark::DoNotOptimize(filter.replace(line, "*"));
}

struct Talk {
	Talk()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Theatre>().showStage(std::make_shared<Stage>());
		panel = &the<Theatre>().stage()->addNew<ChatPanel>(Size{536, 422}, ChatPanelLook{.gap = 12, .bands = true});
		panel->setMessageSource([this] { return &lines; });
	}
	void say()
	{
		PlayerCard speaker;
		speaker.player_id = ObjId(7);
		speaker.name = "南山樵";
		lines.push_back({ChatChannelType::eChannelWorld, ChatChannelContentType::TEXT, speaker,
						 std::to_string(said++) + "今晚的灯影戏，谁来？#02#"});
		panel->scheduleUpdate();
	}

	Runtime run;
	ChatItems lines;
	ChatPanel *panel = nullptr;
	int said = 0;
};

// A frame in which the player drags through 500 lines.
void scrolling500Lines(benchmark::State &state)
{
	Talk talk;
	for(int i = 0; i < 500; i++)
		talk.say();
	the<Theatre>().tick(1 / 60.0);
	const float top = talk.panel->minOffset().y;
	if(top > -500 * ChatPanel::LINE_HEIGHT)
		return state.SkipWithError("the chat doesn't contain all lines");
	Painter painter;
	float y = 0;
	for(auto _ : state) {
		y = y < top ? 0 : y - 30;
		talk.panel->setOffset({0, y});
		the<Theatre>().tick(1 / 60.0);
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	}
	state.counters["batches"] = painter.batches().size();
}

// One frame while 1,000 lines a second arrive. The chat keeps the last 30.
void aFrameOfAFlood(benchmark::State &state)
{
	Talk talk;
	for(auto _ : state) {
		for(int i = 0; i < 17; i++) {
			talk.say();
			if(talk.lines.size() > 30)
				talk.lines.erase(talk.lines.begin());
		}
		the<Theatre>().tick(1 / 60.0);
	}
}
}
BENCHMARK(readingTheBlockedWords)->Unit(benchmark::kMillisecond);
BENCHMARK(maskingALine)->Unit(benchmark::kMicrosecond);
BENCHMARK(scrolling500Lines)->Unit(benchmark::kMicrosecond);
BENCHMARK(aFrameOfAFlood)->Unit(benchmark::kMicrosecond);
