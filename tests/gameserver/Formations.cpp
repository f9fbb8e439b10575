#include "gameserver/Formations.h"
#include "config/tables/AttFormCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"

namespace {
enum Attempt { BROKEN = 0, MISSED = 1, NO_COINS = 2, NO_GOLD = 3, NO_STRATEGY = 4, COMPLETE = 5, LOCKED = 6 };
enum Payment { WITH_STRATEGY = 1, WITH_GOLD = 2 };
constexpr int STEPS = 8, LEVELS = 9, LEVEL_BONUS = 4, LUCK = 100, PROVISIONS = 240, OPENS_AT = 12;

int bonusOf(int form, int level, int step)
{
	const AttFormStepRow *row = table<AttFormCfg>().getFormStep(form, level, step);
	return row ? row->attr_add : 0;
}

void strengthenByForms(Player &player)
{
	std::vector<AttrValue> gains;
	for(auto &[id, form] : player.its<Formations>().all)
		gains.push_back({table<AttFormCfg>().getForm(id)->attr_type, form.lv_accadd + form.step_accadd});
	strengthen(player, "formations", std::move(gains));
}

// Breaks a statue; the eighth one completes the level.
void breakStatue(DATA_FORM_INFO &form)
{
	form.failure_num = 0;
	form.step_add = bonusOf(form.form_id, form.lv, form.step);
	form.step_accadd += form.step_add;
	if(++form.step <= STEPS)
		return;
	form.lv_add = LEVEL_BONUS * bonusOf(form.form_id, form.lv, STEPS);
	form.lv_accadd += form.lv_add;
	form.step = 1;
	form.lv++;
}

int attempt(Player &player, DATA_FORM_INFO &form, int type)
{
	const AttFormRow *row = table<AttFormCfg>().getForm(form.form_id);
	if(form.lv > LEVELS)
		return COMPLETE;
	const bool last = form.step == STEPS;
	const AttFormStepRow *price =
		table<AttFormCfg>().getFormStep(form.form_id, form.lv + last, last ? 1 : form.step + 1);
	if(!price || player.role.ga.lv < std::max(row->enable_lv, price->enable_lv))
		return LOCKED;
	const bool gold = type == WITH_GOLD;
	if(player.role.ga.coin < price->coin)
		return NO_COINS;
	if(!pay(player, gold ? RewardType::eGold : RewardType::eVitality, gold ? price->gold : price->strategy))
		return gold ? NO_GOLD : NO_STRATEGY;
	pay(player, RewardType::eCoin, price->coin);
	if(int(player.its<Formations>().chance() % 10000) < price->upgrade_rate + LUCK * form.failure_num) {
		breakStatue(form);
		strengthenByForms(player);
		return BROKEN;
	}
	form.failure_num = std::min(form.failure_num + 1, 100);
	return MISSED;
}

SCMD13100 stateOf(Player &player)
{
	SCMD13100 state;
	for(auto &[id, form] : player.its<Formations>().all)
		state.forms.push_back(form);
	return state;
}

const Kept forms("formations", [](Player &player, Chest &archive) {
	auto &formations = player.its<Formations>();
	archive(formations.all, formations.chance);
});

const Feature formations([](GameServer &server) {
	server.greet([](Player &player) {
		if(player.role.ga.lv < OPENS_AT)
			return;
		player.push(stateOf(player)); // for the badge in town, even before the player opens the screen
		int &strategy = *purse(player, RewardType::eVitality);
		if(strategy >= PROVISIONS)
			return;
		strategy = PROVISIONS; // filled up at each login
		tellPurse(player, RewardType::eVitality);
	});
	server.answer<CCMD13100>([](Player &player, const CCMD13100 &) { return stateOf(player); });
	server.answer<CCMD13101>([](Player &player, const CCMD13101 &asked) {
		auto &all = player.its<Formations>().all;
		const auto form = all.find(asked.form_id);
		if(form == all.end())
			return SCMD13101{LOCKED};
		const int result = attempt(player, form->second, asked.type);
		return SCMD13101{uint8_t(result), result <= MISSED ? std::optional(form->second) : std::nullopt};
	});
});
}

Formations::Formations()
{
	for(auto &[id, row] : table<AttFormCfg>().getAllForms())
		all[id] = {.form_id = uint8_t(id), .lv = 1, .step = 1};
}
