#pragma once
#include "features/general/GeneralLook.h"

class DialogUI;

// A general himself, what he is worth and what he can do: the greater part of two screens, which call a few places by
// names of their own.
class GeneralPanel {
public:
	struct Places {
		const char *name, *level, *attributes, *spirits;
		int rows = 4; // of attributes, without scrolling
		float scale; // of his figure
	};
	GeneralPanel(const DialogUI &screen, const Places &places);

	void show(const GeneralRow &general, const GeneralInfo *info);
	void clear();

private:
	void showWorth(const GeneralRow &general, const GeneralInfo *info);
	void showSkill(const GeneralRow &general, int level);
	void write(const char *label, const std::string &text);

	const DialogUI &screen;
	const Places places;
	List<AttrValue> &attributes;
	GeneralStage stage;
};

// The buttons of both.
void askGeneralUpStar(const GeneralInfo &info); // tells the price first
void toggleGeneralReady(const GeneralInfo &info);
const char *readyWord(const GeneralInfo &info); // the key of what that would do
