/*
 * Keeps a constant table of reward types with their text keys and icons, and searches it from the
 * top. The rows exist for the whole run of the program, so the returned pointers stay valid and
 * must not be freed.
 */
#include "ui/RewardKinds.h"
#include "core/Enums.h"
#include "core/Log.h"

// clang-format off
static constexpr RewardKind KINDS[] = {
	{RewardType::eGold, "common.gold", "gold.png", "commonnew_yuanbao.png"},
	{RewardType::eCoin, "common.coin", "coin.png", "commonnew_tongqian.png"},
	{RewardType::ePrestige, "common.prestige", "prestige.png", nullptr},
	{RewardType::eExperience, "common.experience", "experience.png", nullptr},
	{RewardType::eExp, "common.exp", "exp.png", nullptr},
	{RewardType::ePs, "common.ps", "ps.png", nullptr},
	{RewardType::eVitality, "common.vitality", "vitality.png", nullptr},
	{RewardType::eFightingSpirit, "common.fighting_spirit", "zhanhun.png", "commonnew_zhanhun.png"},
	{RewardType::eGuestExp, "common.guestexp", "guestexp.png", nullptr},
	{RewardType::eGuildDonate, "common.guild_donate", "guild_donate.png", "guild_donate.png"},
	{RewardType::ePvpExp, "common.pvp_exp", "exp.png", nullptr},
	{RewardType::eArenaPoint, "common.arena_point", "commonnew_jingjidian.png", "commonnew_jingjidian.png"},
	{RewardType::e3v3Exp, "common.3v3_exp", "exp.png", nullptr},
	{RewardType::eRichPoint, "common.rich_point", "fujiadian.png", "common_1_fujiadian.png"},
	{RewardType::eChangeWeapon, "common.changeweapon", nullptr, nullptr, false},
	{RewardType::eInBattleHpUp, "battle_attribute_1", nullptr, nullptr},
	{RewardType::eInBattleForceUp, "battle_attribute_2", nullptr, nullptr},
};
// clang-format on

const RewardKind *findRewardKind(int type)
{
	// Rows may share an icon, as those with "exp.png" do, but each type must be unique, since the
	// first match wins.
	const auto it = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto &kind) { return kind.type == type; });
	if(it != std::end(KINDS))
		return it;
	// The caller chooses the fallback: translateRewardItemToString uses the text for unknown
	// rewards, while getCurrencyName uses the name of coins.
	cclog("unknown reward type %d", type);
	return nullptr;
}
