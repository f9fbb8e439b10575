/*
 * Lists the attribute bonus of each formation and folds the list away by scaling it while its
 * button slides. update() hands over only ids; the row handler looks up the config and the
 * progress itself when a line is drawn.
 */
#include "features/attackform/FormAttributeTable.h"
#include "config/tables/AttFormCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/attackform/AttackFormController.h"
#include "ui/CombatPower.h"
#include "ui/Screen.h"

FormAttributeTable::FormAttributeTable(const DialogUI &screen)
	: table(screen.node("nodeAttr")), openButton(screen.node("openButton"))
{
	const ListOptions options{.repeat_y = AttackFormController::FORMS,
							  .direction = DIRECTION_VERTICAL,
							  .enable_scroll = false,
							  .enable_click = false};
	rows = &List<int>::createIn(screen.node("nodeAttrList"), options);
	rows->renderItemHandler = [](ListItem &cell, int form) {
		// Either lookup may give null. The line is then still drawn, with attribute type 0 or a
		// bonus of +0.
		const AttFormRow *row = the<AttFormCfg>().getForm(form);
		const FormInfo *info = the<AttackFormController>().getAttackFormInfo(form);
		const int bonus = info ? info->totalAttributeBonus() : 0;
		Layout &line = cell.load("ui/formAttr");
		line.node<Label>("ttfName").setText(getBaTypeStr(row ? row->attr_type : 0) + "：");
		line.node<Label>("ttfValue").setText("+" + std::to_string(bonus));
	};
}

void FormAttributeTable::update()
{
	std::vector<int> ids;
	for(auto &[id, row] : the<AttFormCfg>().getAllForms())
		ids.push_back(id);
	rows->set_data(std::move(ids));
}

void FormAttributeTable::setOpen(bool open)
{
	constexpr double SECONDS = 0.2;
	constexpr float CLOSED_SCALE = 0.01f, BUTTON_DISTANCE = 50;
	the<SoundManager>().playTabClickEffect();
	// The button moves by a relative distance, so overlapping movements would leave it in the
	// wrong place.
	const bool isMoving = table.hasActions();
	if(isMoving || open == isOpen)
		return;

	isOpen = open;
	table.run(scaleTo(SECONDS, open ? 1 : CLOSED_SCALE));
	// The last opening hid the button at its end, so it must be visible again before it slides
	// back.
	openButton.setVisible(true);
	if(open)
		openButton.run(sequence(moveBy(SECONDS, {-BUTTON_DISTANCE, 0}), hide())); // the open table covers the button
	else
		openButton.run(moveBy(SECONDS, {BUTTON_DISTANCE, 0}));
}
