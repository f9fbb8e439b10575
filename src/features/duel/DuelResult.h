#pragma once
#include "ui/Screen.h"

class Duel;
class RoleGraph;

// The result of a duel, shown in the scene of the fight. The player leaves the scene when this screen closes.
//
//	class RingResultUI : public Screen<RingResultUI, DuelResult> {
//		using Screen::Screen;
class DuelResult : public DialogUI {
public:
	explicit DuelResult(bool won);

	void initUI() override;
	void destroy(bool keepTextures) override;

protected:
	const bool won;
	std::shared_ptr<RoleGraph> createRivalFigure() const; // for the hero's figure see createHeroFigure

private:
	const std::weak_ptr<Duel> duel; // expired once the player is on the way to another scene
};
