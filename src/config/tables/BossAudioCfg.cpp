/*
 * Reads the sounds for a boss's recovery and rampage, each packed into one text, and hands out the
 * one that matches a resource id and a type constant.
 */
#include "config/tables/BossAudioCfg.h"
#include "core/Texts.h"

// Parses "sound#line#percent". Missing parts at the end remain empty.
static BossAudio readAudio(const std::string &text)
{
	std::vector<std::string> parts = split(text, "#");
	// Pads a short text and cuts a long one to three parts, so that parts[1] and parts[2] exist
	// even for "roar".
	parts.resize(3);
	BossAudio audio{parts[0], parts[1]};
	const auto percent = parseIntegers(parts[2]);
	// Without a number, `percent` keeps no value, which is not the same as 0.
	if(!percent.empty())
		audio.percent = percent[0];
	return audio;
}

template <class Fields> void fields(Fields &key, BossAudioRow &row)
{
	key.rowId(row.boss_res_id);
	key("recover_audio", row.recover_audio, readAudio);
	key("rampage_audio", row.rampage_audio, readAudio);
}

void BossAudioCfg::load()
{
	readMainFile("ini/base_boss_audio.ini");
}

// Returns null for an unknown type as well as for an unknown boss, so callers must check the
// result.
const BossAudio *BossAudioCfg::get_boss_audio(int resId, int type) const
{
	const BossAudioRow *row = get(resId);
	if(!row)
		return nullptr;
	if(type == BOSS_AUDIO_TYPE_RECOVER)
		return &row->recover_audio;
	if(type == BOSS_AUDIO_TYPE_RAMPAGE)
		return &row->rampage_audio;
	return nullptr;
}
