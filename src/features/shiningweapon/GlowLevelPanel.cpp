/*
 * Shows the current level of the weapon's glow and the power gained with it, in a panel added
 * straight to the stage. The panel is found by its tag, so opening it first closes an earlier one,
 * and callers can close it without holding a pointer.
 */
#include "features/shiningweapon/GlowLevelPanel.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "ui/CombatPower.h"
#include "ui/DialogPad.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int PANEL_TAG = 7002; // by which a new panel finds and replaces an open one

// A star without a row counts as power 0, so the difference for the first star also works.
int64_t getGlowPower(int star)
{
	const ShiningWeaponRow *row = the<ShiningWeaponCfg>().get(star);
	return row ? count_ba_attr_list_power(row->attr_add) : 0;
}

class GlowLevelPanel : public Node {
public:
	GlowLevelPanel() : form(Layout::load("ui/wuqizhuling_uplevel"))
	{
		const auto &glow = the<ShiningWeaponController>();
		form->setHandler("onClose", [this](int, Node &) {
			remove();
			ignoreDoubleTap(*the<Theatre>().stage()); // The screen below has its close button in the same place.
		});

		form->node<Label>("ttfLevel").setText(text("shining_weapon.cur_level", glow.level()));
		form->node<Sprite>("sprWeapon")
			.setFrame(fillPlaceholders("finery_risen%d.png", {the<RoleController>().get_career()}));
		// At 20 stars this is the power of star 20 minus that of star 19, the gain of the last
		// star alone.
		const int64_t powerGain = getGlowPower(glow.get_star_lv()) - getGlowPower(glow.get_star_lv() - 1);
		showCombatPower(form->node("nodePower"), powerGain);

		scaleBlocksToScreen(*form->root());
		add(form->root());
		blockTouchesBehind(*this);
	}

private:
	const std::shared_ptr<Layout> form;
};
}

void openGlowLevelPanel()
{
	closeGlowLevelPanel();
	const auto panel = std::make_shared<GlowLevelPanel>();
	the<Theatre>().stage()->add(panel, int(LayerOrder::eULTips) + 0.5, PANEL_TAG); // above the success effect
	the<DialogPad>().setPanelForGamepad(*panel);
}

void closeGlowLevelPanel()
{
	// Without a stage there is no panel to close.
	Stage *stage = the<Theatre>().stage();
	if(Node *panel = stage ? stage->findChild(PANEL_TAG) : nullptr)
		panel->remove();
}
