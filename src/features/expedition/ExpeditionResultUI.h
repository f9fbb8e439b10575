#pragma once
#include "features/expedition/ExpeditionFight.h"
#include "ui/Screen.h"

// The result of a fight: the generals with their remaining life and the cooldowns of their skills.
class ExpeditionResultUI : public Screen<ExpeditionResultUI> {
public:
	static constexpr const char *NAME = "ExpeditionResultUI";
	ExpeditionResultUI(bool won, std::vector<GeneralAfterFight> generals) : won(won), generals(std::move(generals)) {}

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	static void showFigure(Node &place, const GeneralAfterFight &general);

	const bool won;
	const std::vector<GeneralAfterFight> generals;
};
