/*
 * Measures how fast network messages are turned into bytes and back. The templates ask an overload
 * of message for a filled sample of their type; encoding writes it repeatedly, while decoding
 * writes it once and then reads it repeatedly.
 */
#include "net/Codec.h"
#include "net/messages/pt_10.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include <benchmark/benchmark.h>

namespace {
// The unnamed parameter only selects the overload. A new message type needs such a function before
// it can be measured.
OwnHero message(OwnHero)
{
	return {.ga = {.name = "影中客", .career = 1, .gender = 2, .guild_name = "灯影会"},
			.ba = {.hp = 1200, .hpLim = 1200}};
}

SceneEntered message(SceneEntered)
{
	SceneEntered entry{.scene = ObjId(40010001), .self = DATA_SCENE_SELF{480, 120}};
	for(int i = 0; i < 50; i++)
		entry.roles.push_back({.player_id = ObjId(1000 + i), .name = "影中客" + std::to_string(i), .career = 1});
	return entry;
}

HeartbeatAnswered message(HeartbeatAnswered)
{
	return {.check = 7};
}

void count(benchmark::State &state, size_t frame)
{
	state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * frame));
	state.SetItemsProcessed(static_cast<int64_t>(state.iterations()));
}

template <class M> void encoding(benchmark::State &state)
{
	const M sent = message(M());
	std::string buffer;
	for(auto _ : state) {
		// Without clearing, frames would pile up in the buffer, and its final size would no longer
		// be that of one frame.
		buffer.clear();
		encode(sent, buffer);
		benchmark::DoNotOptimize(buffer.data());
	}
	count(state, buffer.size());
}

template <class M> void decoding(benchmark::State &state)
{
	std::string frame;
	encode(message(M()), frame);
	// The decoder takes the body alone, so the header is cut off here, though the byte count below
	// includes it.
	for(auto _ : state)
		benchmark::DoNotOptimize(decode<M>(std::string_view(frame).substr(FRAME_HEADER)));
	count(state, frame.size());
}
}

BENCHMARK(encoding<OwnHero>)->Name("encode/role record");
BENCHMARK(encoding<SceneEntered>)->Name("encode/scene with 50 players");
BENCHMARK(encoding<HeartbeatAnswered>)->Name("encode/heartbeat");
BENCHMARK(decoding<OwnHero>)->Name("decode/role record");
BENCHMARK(decoding<SceneEntered>)->Name("decode/scene with 50 players");
BENCHMARK(decoding<HeartbeatAnswered>)->Name("decode/heartbeat");
