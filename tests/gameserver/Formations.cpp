#include "gameserver/Formations.h"
#include "config/tables/AttFormCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"

// Attack formations. Players break the statues of a formation one by one. Each broken statue is a step, and raises the
// formation's attribute.
namespace {
constexpr int STEPS = 8, LEVELS = 9; // steps in each level, and levels of each formation
constexpr int OPENS_AT = 12; // the required player level
constexpr int FIRST_STRATEGY = 240; // strategy points are filled up to this number once, for the first steps

int stepBonus(const DATA_FORM_INFO &formation, int step)
{
	const AttFormStepRow *row = table<AttFormCfg>().getFormStep(formation.form_id, formation.lv, step);
	return row ? row->attr_add : 0;
}

void updateFormationAttributes(Player &player)
{
	std::vector<AttrValue> attributes;
	for(auto &[id, formation] : player.data<Formations>().byId) {
		const int type = table<AttFormCfg>().getForm(id)->attr_type;
		attributes.push_back({type, formation.lv_accadd + formation.step_accadd});
	}
	setAttributesFrom(player, "formations", std::move(attributes));
}

// Completes the current step. The last one also completes the level, which gives an additional bonus.
void completeStep(DATA_FORM_INFO &formation)
{
	constexpr int LEVEL_BONUS = 4; // times the bonus of the last step

	formation.failure_num = 0;
	formation.step_add = stepBonus(formation, formation.step);
	formation.step_accadd += formation.step_add;
	if(formation.step < STEPS) {
		formation.step++;
		return;
	}

	formation.lv_add = LEVEL_BONUS * stepBonus(formation, STEPS);
	formation.lv_accadd += formation.lv_add;
	formation.step = 1;
	formation.lv++;
}

// The price, required level and chance of a step are in the row of the step that follows it.
const AttFormStepRow *rowOfNextStep(const DATA_FORM_INFO &formation)
{
	if(formation.step == STEPS)
		return table<AttFormCfg>().getFormStep(formation.form_id, formation.lv + 1, 1);
	return table<AttFormCfg>().getFormStep(formation.form_id, formation.lv, formation.step + 1);
}

FormationStepTried tryFormationStep(Player &player, const TryFormationStep &request)
{
	enum Result : uint8_t {
		SUCCEEDED = 0,
		FAILED = 1,
		NO_COINS = 2,
		NO_GOLD = 3,
		NO_STRATEGY = 4,
		FORMATION_COMPLETE = 5,
		LOCKED = 6
	};
	constexpr int PAY_WITH_GOLD = 2; // a TryFormationStep::type
	constexpr int LUCK_PER_FAILURE = 100; // in 1/10000, added to the chance of success
	constexpr int MAX_FAILURES = 100;

	auto &formations = player.data<Formations>();
	const auto it = formations.byId.find(request.form_id);
	if(it == formations.byId.end())
		return {LOCKED};
	DATA_FORM_INFO &formation = it->second;
	if(formation.lv > LEVELS)
		return {FORMATION_COMPLETE};
	const AttFormRow *row = table<AttFormCfg>().getForm(formation.form_id);
	const AttFormStepRow *step = rowOfNextStep(formation);
	if(!step || player.role.ga.lv < std::max(row->enable_lv, step->enable_lv))
		return {LOCKED};

	if(player.role.ga.coin < step->coin)
		return {NO_COINS};
	if(request.type == PAY_WITH_GOLD) {
		if(!pay(player, RewardType::eGold, step->gold))
			return {NO_GOLD};
	} else if(!pay(player, RewardType::eVitality, step->strategy))
		return {NO_STRATEGY};
	pay(player, RewardType::eCoin, step->coin);

	const int chance = step->upgrade_rate + LUCK_PER_FAILURE * formation.failure_num;
	if(int(formations.random() % 10000) >= chance) {
		formation.failure_num = std::min(formation.failure_num + 1, MAX_FAILURES);
		return {FAILED, formation};
	}
	completeStep(formation);
	updateFormationAttributes(player);
	return {SUCCEEDED, formation};
}

FormationList makeFormationList(Player &player)
{
	FormationList list;
	for(auto &[id, formation] : player.data<Formations>().byId)
		list.forms.push_back(formation);
	return list;
}

void giveFirstStrategy(Player &player)
{
	bool &hasFirstStrategy = player.data<Formations>().hasFirstStrategy;
	if(hasFirstStrategy)
		return;
	hasFirstStrategy = true;
	int &strategy = *currencyAmount(player, RewardType::eVitality);
	strategy = std::max(strategy, FIRST_STRATEGY);
	sendCurrencyAmount(player, RewardType::eVitality);
}

void onPlayerEntered(Player &player)
{
	if(player.role.ga.lv < OPENS_AT)
		return;
	player.push(makeFormationList(player)); // for the badge in town, even before the player opens the screen
	giveFirstStrategy(player);
}

const Kept keptFormations("formations", [](Player &player, Archive &archive) {
	auto &formations = player.data<Formations>();
	archive(formations.byId, formations.random, formations.hasFirstStrategy);
	forgetRemovedRows<AttFormCfg>(formations.byId);
});

const Feature formations([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	server.answer<RequestFormations>(
		[](Player &player, const RequestFormations &) { return makeFormationList(player); });
	server.answer<TryFormationStep>(tryFormationStep);
});
}

void openFormations(Player &player, int oldLevel)
{
	if(oldLevel < OPENS_AT)
		onPlayerEntered(player);
}

Formations::Formations()
{
	for(auto &[id, row] : table<AttFormCfg>().getAllForms())
		byId[id] = {.form_id = uint8_t(id), .lv = 1, .step = 1};
}
