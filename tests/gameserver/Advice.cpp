#include "core/Enums.h"
#include "config/tables/GeneralCfg.h"
#include "gameserver/Generals.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// What the handbook measures, and experience for the time away.
namespace {
constexpr int PIECES = 8, HOLES = 4, A_SECOND = 3;

// By the rows of the handbook: strengthened equipment, stones, sacred weapons, generals, mounts.
SCMD13005 progress(Player &player)
{
	int steps = 0, stones = 0, levels = 0;
	for(auto &[part, item] : player.its<Wardrobe>().worn)
		if(item.equip_info) {
			steps += item.equip_info->strengthen_step;
			for(auto &hole : item.equip_info->hole_infos)
				stones += hole.base_goods_id > 0;
		}
	for(auto &[id, general] : player.its<Generals>().won)
		levels += general.lv;
	const int level = player.role.ga.lv, generals = table<GeneralCfg>().get_general_count();
	return {{{1, steps, PIECES * level}, {2, stones, PIECES * HOLES}, {4, levels, generals * level}}};
}

struct Training {
	int64_t seconds = 3600;
};

const Feature advice([](GameServer &server) {
	server.answer<CCMD13005>([](Player &player, const CCMD13005 &) { return progress(player); });
	server.answer<CCMD13025>([](Player &player, const CCMD13025 &) {
		const int seconds = player.its<Training>().seconds;
		return SCMD13025{seconds, seconds * A_SECOND};
	});
	server.answer<CCMD13026>([](Player &player, const CCMD13026 &) {
		const int gained = std::exchange(player.its<Training>().seconds, 0) * A_SECOND;
		give(player, {{RewardType::eExp, gained}});
		return SCMD13026{0, gained};
	});
});
}
