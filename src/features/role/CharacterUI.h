#pragma once
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

class PackUI;
class RoleGraph;

// Shared by screens that show a hero.
constexpr int HERO_LIGHT = 54; // id of the effect behind the hero
constexpr float HERO_SCALE = 1.5f;

// The hero with his equipment, beside the player's bag or the hero's attributes.
class CharacterUI : public Screen<CharacterUI> {
public:
	static constexpr const char *NAME = "CharacterUI";
	enum Tabs { TabPack = 1, TabAttribute };
	explicit CharacterUI(int tab = TabPack) : initialTab(tab) {}
	explicit CharacterUI(const ScreenArg &arg) : initialTab(arg.number.value_or(TabPack)) {}

	static int getCurTab(); // 0 while the screen is closed

	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	void initFigure();
	void initTabs();
	void showAttributes();
	void showExperience();
	void showGuild();
	void showEquipSlots();
	void showEquipSlot(Node &slot, int cell);
	void showJadeStoneSuite(int suiteId);

	const int initialTab;
	Tab tabs;
	PackUI *pack = nullptr;
	RoleGraph *heroFigure = nullptr;
};
