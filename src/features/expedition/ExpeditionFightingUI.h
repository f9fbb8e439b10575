#pragma once
#include "hud/CDButton.h"
#include "hud/Hud.h"
#include <array>

class ExpeditionFight;

// Over the generals' fight: their faces are the buttons of their special skills, and the player drags the battlefield
// to see more of it.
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
		std::unique_ptr<CDButton> button; // none where nobody fights
		Subscription presses;
	};

	void addButton(int slot);
	void fightThemselves(bool on);
	void listenForDrags();
	void drag(float by);

	const std::shared_ptr<ExpeditionFight> fight; // also once the line is cut
	std::array<Slot, 3> slots;
	std::weak_ptr<Node> field;
	TouchListener *touches = nullptr;
	float dragged = 0;
};
