#pragma once
#include "config/Table.h"
#include <optional>

inline constexpr int BOSS_AUDIO_TYPE_RECOVER = 1; // it has stood up again
inline constexpr int BOSS_AUDIO_TYPE_RAMPAGE = 2; // it enters rage

struct BossAudio {
	std::string sound, line;
	std::optional<double> percent; // without it nothing is heard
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
