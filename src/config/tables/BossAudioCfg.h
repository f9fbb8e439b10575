#pragma once
#include "config/Table.h"
#include <optional>

inline constexpr int BOSS_AUDIO_TYPE_RECOVER = 1; // played when the boss stands up again
inline constexpr int BOSS_AUDIO_TYPE_RAMPAGE = 2; // played when the boss becomes enraged

struct BossAudio {
	std::string sound, line;
	std::optional<double> percent; // chance to play the sound, in percent; without a value it is never played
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
