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
constexpr int ICONS = 6; // per page
constexpr float FACE_WIDTH = 92;

// The sources of power. `function` is the FunctionIDS of the feature that raises it, or 0 if there is none.
constexpr struct {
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
	return replyCommandNumbers<SCMD13003>();
}

void StrengthCompareUI::initUI()
{
	onButton("menuItemCheckInfo", [this] { the<RoleController>().query_other_player_info(player); });
	on("menuItemRaise", [this] { goToFunction(CATEGORIES[category - 1].function); });
	on("menuItemCompare", [this](int tag) { strip->selectIcon(tag, false); });
	std::vector<int> functions;
	for(auto &it : CATEGORIES)
		functions.push_back(it.function);
	strip.emplace(node("nodeList"), functions, ICONS, [this](FunctionStrip::Choice choice) {
		if(!choice.byCode)
			the<SoundManager>().playButtonClickEffect();
		category = choice.index;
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
	Node &place = node(nodeName);
	const auto write = [&](int tag, const std::string &what) { place.requireChild<Label>(tag).setText(what); };
	write(NAME_LABEL, powerInfo.name);
	write(LEVEL, std::to_string(powerInfo.lv));
	write(VIP, std::to_string(powerInfo.vip_lv));
	write(POWER, std::to_string(powerInfo.total_power));
	Node &frame = place.requireChild(HEAD);
	frame.removeChildren();
	if(const auto head = createRoleHeadSprite(powerInfo.career, powerInfo.gender)) {
		head->setScale(FACE_WIDTH / head->size().width);
		head->setAnchor({0.5f, 0});
		frame.add(head);
	}
}

void StrengthCompareUI::showSelectedCategory()
{
	enum { TITLE = 1, MINE, OTHERS };
	const auto &[power, function] = CATEGORIES[category - 1];
	const auto &info = the<StrengthCompareCtrl>().getStrengthInfo();
	const int values[] = {info.my_info.*power, info.other_info.*power}, most = std::max(values[0], values[1]);
	Node &compare = node("nodeCompare");
	const auto write = [&](int tag, const std::string &what) { compare.requireChild<Label>(tag).setText(what); };
	write(TITLE, text("Tips.compare_type_" + std::to_string(category)));
	write(MINE, std::to_string(values[0]));
	write(OTHERS, std::to_string(values[1]));
	for(int side = 0; side < 2; side++) {
		auto &bar = node<Gauge>("sprProcess" + std::to_string(side + 1));
		const Size size = bar.size();
		if(most > 0)
			bar.setFrame(std::string(values[side] < most ? "commonnew_hhongtiao.png" : "commonnew_lutiao.png"));
		bar.stretchTo(size);
		bar.setPercent(most > 0 ? 100.f * values[side] / most : 0);
	}
	for(int dot = 1; dot <= int(std::size(CATEGORIES)); dot++)
		node("nodePages").requireChild<MenuItem>(dot).setEnabled(dot != category);
	node("btnRaise").setVisible(function > 0);
	node("labelRaise").setVisible(function > 0);
	node<MenuItem>("btnRaise").setEnabled(the<RoleController>().is_function_open(function));
}
