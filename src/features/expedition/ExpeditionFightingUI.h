#pragma once
#include "hud/CDButton.h"
#include "hud/Hud.h"
#include <array>

class ExpeditionFight;

// The HUD of an expedition's fight. The generals' portraits are the buttons of their special skills. The player can
// drag the battlefield to see more of it.
class ExpeditionFightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::expedition;
	ExpeditionFightingUI();
	~ExpeditionFightingUI() override;

	void battleEventListener(const BattleEvent &event) override;
	void updateGamepad(const std::set<std::string> &pressed) override;
	void hideTimer();

private:
	struct Slot {
		JsEventIntf poster;
		std::unique_ptr<CDButton> button; // null for an empty slot
		Subscription presses;
	};

	void addSkillButton(int slot);
	void setAutomaticSkills(bool enabled);
	void subscribeToDrags();
	void moveView(float distance);

	const std::shared_ptr<ExpeditionFight> fight; // still available after a disconnect
	std::array<Slot, 3> slots; // slots 1 to 3 of the fight, which contain the generals
	std::weak_ptr<Node> battlefield;
	TouchListener *dragListener = nullptr; // belongs to the battlefield, and exists as long as that
	float draggedDistance = 0;
};
