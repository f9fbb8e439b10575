#pragma once
#include "ui/Screen.h"

class Duel;
class RoleGraph;

// How a duel has ended, over the place where it was fought. Whatever closes it leads out of there.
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
	std::shared_ptr<RoleGraph> rivalFigure() const; // the hero's: see heroFigure

private:
	const std::weak_ptr<Duel> duel; // gone when the player is on his way elsewhere
};
