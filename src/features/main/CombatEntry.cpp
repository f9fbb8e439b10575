/*
 * Sets up one button per duel mode and follows the events that begin or end while the menu is
 * open. initUI() decides once which modes the player may enter and labels their buttons.
 * updateLiveEvents() runs right after that and again on each notice update, but touches only the
 * flag battle and the extra reward effect.
 */
#include "features/main/CombatEntry.h"
#include "battle/show/Graph.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "hud/IconMarks.h"
#include "hud/NoticeEvents.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"

namespace {
constexpr int EXTRA_REWARD_EFFECT = 1410; // shown while matched duels pay extra rewards
}

// A mode's index plus one is its slot: Arena at index 0 gets btnEnter1, ttfEnter1, sprNew1 and
// nodeNum1.
constexpr int CombatEntry::MODES[] = {FunctionIDS::Arena, FunctionIDS::Ring, FunctionIDS::Pvp, FunctionIDS::Team3v3};

void CombatEntry::initUI()
{
	for(size_t i = 0; i < std::size(MODES); i++)
		initModeButton(i + 1, MODES[i]);
	updateLiveEvents();
	keepSubscription(the<Event>().Register(ON_CHECK_FUNCTION_NOTICE_UPDATE, [this] { updateLiveEvents(); }));
}

void CombatEntry::initModeButton(int slot, int functionId)
{
	const std::string number = std::to_string(slot);
	auto &role = the<RoleController>();
	auto &button = node<MenuItem>("btnEnter" + number);
	auto &caption = node<Label>("ttfEnter" + number);

	const bool isOpen = role.is_function_open(functionId);
	button.setEnabled(isOpen);
	if(isOpen) {
		caption.setText(text("combat_entry.enter"));
		button.onTap = [functionId, &role](int, MenuItem &) {
			goToFunction(functionId);
			role.removeNewOpenfunction(functionId);
		};
	} else {
		// Without a row there is no level to name, so a general text is shown.
		const OpenFunctionRow *row = the<OpenFunctionCfg>().get(functionId);
		caption.setText(row ? text("combat_entry.not_open", row->open_lv) : text("common.function_not_open"));
	}

	node("sprNew" + number).setVisible(role.isNewOpenfunction(functionId));
	showNumber(node("nodeNum" + number), the<Functions>().timesLeft(functionId), {});
}

// Also called while the screen is open, since a season or the opening hours of a mode can begin at any time.
void CombatEntry::updateLiveEvents()
{
	const auto &functions = the<Functions>();
	const bool isFlagBattleOn = functions.hasLiveEvent(FunctionIDS::Team3v3);
	// The button gives way to a label while no flag battle is on.
	node("nodeBtnEnterTeam3v3").setVisible(isFlagBattleOn);
	node("labelEnterTeam3v3").setVisible(!isFlagBattleOn);

	Node &place = node("nodePvpExtraReward");
	// Cleared first, or each notice update would stack another effect. If the return below is
	// taken, the place stays empty.
	place.removeChildren();
	if(!functions.hasLiveEvent(FunctionIDS::Pvp) || !the<RoleController>().is_function_open(FunctionIDS::Pvp))
		return;
	auto &effect = place.addNew<Graph>(EXTRA_REWARD_EFFECT);
	effect.runDefaultAnimation();
	effect.loadAnimate();
}
