#include "gameserver/Formations.h"
#include "config/tables/AttFormCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"

namespace {
enum Attempt { BROKEN = 0, MISSED = 1, NO_COINS = 2, NO_GOLD = 3, NO_STRATEGY = 4, COMPLETE = 5, LOCKED = 6 };
enum Payment { WITH_STRATEGY = 1, WITH_GOLD = 2 };
constexpr int STEPS = 8, LEVELS = 9, LEVEL_BONUS = 4, LUCK_PER_MISS = 100, MIN_STRATEGY = 240, OPENS_AT = 12;

int formationStepBonus(int form, int level, int step)
{
	const AttFormStepRow *row = table<AttFormCfg>().getFormStep(form, level, step);
	return row ? row->attr_add : 0;
}

void updateFormationAttributes(Player &player)
{
	std::vector<AttrValue> gains;
	for(auto &[id, form] : player.data<Formations>().byId)
		gains.push_back({table<AttFormCfg>().getForm(id)->attr_type, form.lv_accadd + form.step_accadd});
	setAttributesFrom(player, "formations", std::move(gains));
}

// Breaks a statue; the eighth one completes the level.
void breakStatue(DATA_FORM_INFO &form)
{
	form.failure_num = 0;
	form.step_add = formationStepBonus(form.form_id, form.lv, form.step);
	form.step_accadd += form.step_add;
	if(++form.step <= STEPS)
		return;
	form.lv_add = LEVEL_BONUS * formationStepBonus(form.form_id, form.lv, STEPS);
	form.lv_accadd += form.lv_add;
	form.step = 1;
	form.lv++;
}

int tryToBreakStatue(Player &player, DATA_FORM_INFO &form, int type)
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
	if(int(player.data<Formations>().random() % 10000) < price->upgrade_rate + LUCK_PER_MISS * form.failure_num) {
		breakStatue(form);
		updateFormationAttributes(player);
		return BROKEN;
	}
	form.failure_num = std::min(form.failure_num + 1, 100);
	return MISSED;
}

FormationList makeFormationState(Player &player)
{
	FormationList state;
	for(auto &[id, form] : player.data<Formations>().byId)
		state.forms.push_back(form);
	return state;
}

const Kept forms("formations", [](Player &player, Archive &archive) {
	auto &formations = player.data<Formations>();
	archive(formations.byId, formations.random);
});

const Feature formations([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		if(player.role.ga.lv < OPENS_AT)
			return;
		player.push(makeFormationState(player)); // for the badge in town, even before the player opens the screen
		int &strategy = *currencyAmount(player, RewardType::eVitality);
		if(strategy >= MIN_STRATEGY)
			return;
		strategy = MIN_STRATEGY; // filled up at each login
		sendCurrencyAmount(player, RewardType::eVitality);
	});
	server.answer<RequestFormations>(
		[](Player &player, const RequestFormations &) { return makeFormationState(player); });
	server.answer<TryFormationStep>([](Player &player, const TryFormationStep &asked) {
		auto &all = player.data<Formations>().byId;
		const auto form = all.find(asked.form_id);
		if(form == all.end())
			return FormationStepTried{LOCKED};
		const int result = tryToBreakStatue(player, form->second, asked.type);
		return FormationStepTried{uint8_t(result), result <= MISSED ? std::optional(form->second) : std::nullopt};
	});
});
}

Formations::Formations()
{
	for(auto &[id, row] : table<AttFormCfg>().getAllForms())
		byId[id] = {.form_id = uint8_t(id), .lv = 1, .step = 1};
}
