#pragma once
#include "config/Table.h"
#include <optional>

inline constexpr int BOSS_AUDIO_TYPE_RECOVER = 1; // when the boss has stood up again
inline constexpr int BOSS_AUDIO_TYPE_RAMPAGE = 2; // when the boss enters rage

struct BossAudio {
	std::string sound, line;
	std::optional<double> percent; // probability of the sound; never played without it
};

struct BossAudioRow {
	int boss_res_id = 0;
	BossAudio recover_audio, rampage_audio;
};

class BossAudioCfg : public Table<BossAudioRow> {
public:
	void load() override;
	const BossAudio *get_boss_audio(int resId, int type) const;
};
