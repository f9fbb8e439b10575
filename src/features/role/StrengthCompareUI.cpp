/*
 * Sets the power of two players side by side. onPullData requests the comparison and returns the
 * reply's command numbers; refresh draws both players and the selected category from the reply
 * that StrengthCompareCtrl keeps. `category` ties the icon strip, the page dots and CATEGORIES
 * together. It counts from 1, so the table is read at category - 1, and it changes in the strip's
 * callback, which then redraws the comparison.
 */
#include "features/role/StrengthCompareUI.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/role/RoleController.h"
#include "features/role/StrengthCompareCtrl.h"
#include "ui/Navigation.h"
#include "ui/Portraits.h"

namespace {
// The sources of power. `function` is the FunctionIDS of the feature that raises it, or 0 if there is none.
constexpr struct {
	// A pointer to a member, so that showSelectedCategory can read the same source of power from
	// both players. The order of the rows must match the dots and the numbered texts
	// "Tips.compare_type_1" to "Tips.compare_type_9".
	int DATA_PLAYER_POWER_INFO::*power;
	int function;
} CATEGORIES[] = {
	{&DATA_PLAYER_POWER_INFO::base_power, 0},
	{&DATA_PLAYER_POWER_INFO::equip_power, FunctionIDS::Strengthen},
	{&DATA_PLAYER_POWER_INFO::sacred_weapon_power, FunctionIDS::SacredWeapon},
	{&DATA_PLAYER_POWER_INFO::mount_power, FunctionIDS::Mount},
	{&DATA_PLAYER_POWER_INFO::jade_stone_power, FunctionIDS::StrengthenInlay},
	{&DATA_PLAYER_POWER_INFO::attform_power, FunctionIDS::AttForm},
	{&DATA_PLAYER_POWER_INFO::wing_power, FunctionIDS::Wing},
	{&DATA_PLAYER_POWER_INFO::title_power, FunctionIDS::Title},
	{&DATA_PLAYER_POWER_INFO::general_power, FunctionIDS::General},
};
}

std::vector<int> StrengthCompareUI::onPullData()
{
	the<StrengthCompareCtrl>().requestStrengthInfo(player);
	return replyCommandNumbers<PowerComparison>();
}

void StrengthCompareUI::initUI()
{
	onButton("menuItemCheckInfo", [this] { the<RoleController>().query_other_player_info(player); });
	on("menuItemRaise", [this] { goToFunction(CATEGORIES[category - 1].function); });
	// A dot doesn't set `category` itself but goes through the strip, so that icon, dot and bars
	// stay in step.
	on("menuItemCompare", [this](int dot) { strip->selectIcon(dot, false); });

	constexpr int ICONS_PER_PAGE = 6;
	std::vector<int> functions;
	for(auto &source : CATEGORIES)
		functions.push_back(source.function);
	strip.emplace(node("nodeList"), functions, ICONS_PER_PAGE, [this](FunctionStrip::Choice choice) {
		// A selection made by code is silent.
		if(!choice.byCode)
			the<SoundManager>().playButtonClickEffect();
		category = choice.position;
		showSelectedCategory();
	});
	strip->selectIcon(category, true);
}

void StrengthCompareUI::refresh()
{
	const auto &info = the<StrengthCompareCtrl>().getStrengthInfo();
	showPlayer("my_info", info.my_info);
	showPlayer("other_info", info.other_info);
	showSelectedCategory();
}

void StrengthCompareUI::showPlayer(const char *nodeName, const DATA_PLAYER_POWER_INFO &powerInfo)
{
	enum { HEAD = 1, NAME_LABEL, LEVEL, VIP, POWER };
	constexpr float HEAD_WIDTH = 92;
	Node &playerNode = node(nodeName);
	const auto setLabel = [&](int tag, const std::string &value) {
		playerNode.requireChild<Label>(tag).setText(value);
	};
	setLabel(NAME_LABEL, powerInfo.name);
	setLabel(LEVEL, std::to_string(powerInfo.lv));
	setLabel(VIP, std::to_string(powerInfo.vip_lv));
	setLabel(POWER, std::to_string(powerInfo.total_power));

	Node &frame = playerNode.requireChild(HEAD);
	// refresh can run again on the same nodes, so the old portrait has to go before a new one is
	// added.
	frame.removeChildren();
	if(const auto head = createRoleHeadSprite(powerInfo.career, powerInfo.gender)) {
		// Scales by width alone, which keeps the proportions: a picture 184 wide gets the scale 92
		// / 184 = 0.5.
		head->setScale(HEAD_WIDTH / head->size().width);
		head->setAnchor({0.5f, 0});
		frame.add(head);
	}
}

void StrengthCompareUI::showSelectedCategory()
{
	enum { TITLE = 1, OWN_POWER, OTHER_POWER };
	const auto &[power, function] = CATEGORIES[category - 1];
	const auto &info = the<StrengthCompareCtrl>().getStrengthInfo();
	const int ownPower = info.my_info.*power, otherPower = info.other_info.*power;
	const int higherPower = std::max(ownPower, otherPower);

	Node &compareNode = node("nodeCompare");
	compareNode.requireChild<Label>(TITLE).setText(text("Tips.compare_type_" + std::to_string(category)));
	compareNode.requireChild<Label>(OWN_POWER).setText(std::to_string(ownPower));
	compareNode.requireChild<Label>(OTHER_POWER).setText(std::to_string(otherPower));
	showPowerBar("sprProcess1", ownPower, higherPower);
	showPowerBar("sprProcess2", otherPower, higherPower);

	// The dot of the current category is disabled, which marks it and keeps it from being tapped
	// again.
	for(int dot = 1; dot <= int(std::size(CATEGORIES)); dot++)
		node("nodePages").requireChild<MenuItem>(dot).setEnabled(dot != category);

	const bool hasFunction = function > 0;
	node("btnRaise").setVisible(hasFunction);
	node("labelRaise").setVisible(hasFunction);
	node<MenuItem>("btnRaise").setEnabled(the<RoleController>().is_function_open(function));
}

// The bar of the player with the higher power is full and green.
void StrengthCompareUI::showPowerBar(const char *nodeName, int power, int higherPower)
{
	auto &bar = node<Gauge>(nodeName);
	const Size size = bar.size();
	// With equal powers, both bars get the green picture. If both powers are 0, neither picture is
	// changed.
	if(higherPower > 0)
		bar.setFrame(std::string(power < higherPower ? "commonnew_hhongtiao.png" : "commonnew_lutiao.png"));
	// The size was read before the picture changed, so the bar keeps it whatever the new picture
	// measures.
	bar.stretchTo(size);
	// For powers of 300 and 400, the bars show 75 and 100 percent. The float factor avoids an
	// integer division, and the condition a division by zero.
	bar.setPercent(higherPower > 0 ? 100.f * power / higherPower : 0);
}
