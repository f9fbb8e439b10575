#pragma once
#include "config/tables/MultiCopyCfg.h"
#include "ui/Screen.h"
#include <array>

// A lantern that turns while the server looks for a team. Small ones beside it choose how hard the dungeon may be.
class MultiCopyMatchingUI : public Screen<MultiCopyMatchingUI> {
public:
	static constexpr const char *NAME = "MultiCopyMatchingUI";
	MultiCopyMatchingUI(MultiCopyCfg::Group group, int difficulty) : group(std::move(group)), difficulty(difficulty) {}

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else he would no longer be looked for

private:
	void startOrStop();
	void stateChanged();
	void count();
	void turn();

	const MultiCopyCfg::Group group; // a barrier by its difficulty
	const int difficulty; // that he had chosen, from 1
	std::array<bool, 3> lit{}; // the small lanterns
	int seconds = 0;
};
