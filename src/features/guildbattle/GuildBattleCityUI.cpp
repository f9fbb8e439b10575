/*
 * Shows a city of the guild battle with its owner and its guilds, and in a second dialog the
 * rewards for that city. The detail screen requests the city by its level, and its methods then
 * read the controller's last requested city instead of keeping a copy. The battle state and the
 * question whether this city is open today together decide the list's title and the visible
 * buttons. The functions for ranked guilds and city pictures are also available to other screens.
 */
#include "features/guildbattle/GuildBattleCityUI.h"
#include "app/update/UpdateController.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/widgets/Tab.h"

namespace {
using Guild = DATA_GUILD_BATTLE_GUILD_ITEM;
using enum GUILD_BATTLE_STATE::Value;

GuildBattleController &controller()
{
	return the<GuildBattleController>();
}

void showGuild(ListItem &cell, const Guild &guild)
{
	Layout &row = cell.load("ui/guildbattle_guild_item");
	showRankedGuild(row, guild.rank, guild.guild_id, guild.guild_name);
	row.node<Label>("ttfPower").setText(std::to_string(guild.guild_power));
}
}

// Shows the guild's rank and name. Marks the guild if it is the player's own.
void showRankedGuild(Layout &layout, int rank, ObjId guildId, const std::string &name)
{
	const bool isOwnGuild = guildId == the<RoleController>().get_guild_id();
	layout.node("sprOwn").setVisible(isOwnGuild);
	layout.node("sprOther").setVisible(!isOwnGuild);
	// A rank without a picture leaves the node as it is. The picture is added to what the node
	// already holds, so a layout should be filled only once.
	if(const auto rankPicture = getRankArtNum(rank))
		layout.node("nodeRank").add(rankPicture);
	layout.node<Label>("ttfName").setText(name);
}

void showCityPicture(Node &parent, int cityLevel, float scale)
{
	// The sheet has to be loaded before a sprite can use one of its frames. Level 3 uses the frame
	// bangpaipvp_city_3.png.
	the<Frames>().addSheet("ui/bangpaipvp");
	// Allows repeated calls on the same node without pictures piling up.
	parent.removeChildren();
	auto &picture = parent.addNew<Sprite>(fillPlaceholders("bangpaipvp_city_%d.png", {cityLevel}));
	picture.setScale(scale);
	picture.setPosition(parent.size().width / 2, parent.size().height / 2);
}

// ---------------------------------------------------------------- one city

std::vector<int> GuildBattleCityDetailUI::onPullData()
{
	controller().request_city_detail(cityLevel);
	return replyCommandNumbers<GuildBattleCity>();
}

void GuildBattleCityDetailUI::initUI()
{
	refreshOnReplies<RegisteredForGuildBattle>();
	guilds = &List<Guild>::createIn(node("nodeGuildList"),
									{.repeat_y = 6, .direction = DIRECTION_VERTICAL, .enable_click = false});
	guilds->renderItemHandler = showGuild;

	// May be null, in which case the labels keep the layout's text and the reward button does
	// nothing. The reward dialog keeps a reference to this row, so the row has to outlive it.
	const GuildBattleCityRow *city = the<GuildBattleCfg>().get_conf(cityLevel);
	if(city) {
		node<Label>("ttfCityName").setText(city->city_name);
		node<Label>("ttfDayOfWeek").setText(text("common.day_of_week_" + std::to_string(city->open_day)));
	}
	showCityPicture(node("sprCityIconBG"), cityLevel);

	onButton("onShowReward", [city] {
		if(city)
			GuildBattleRewardUI::showDlg(*city);
	});
	onButton("onApply", [this] { askToApply(); });
	// Entering the game is handed to the update check as its callback, so it doesn't happen before
	// the check calls it.
	onButton("onEnterGame",
			 [] { the<UpdateController>().check_sacred_weapon_skill_armature([] { controller().enter_game(); }); });
	onButton("onEnterHeroMode", [] {
		showAlert(AlertOKCancel{.content = text("guildbattle.confirm_enter_hero_mode"),
								.okCallback = [] { controller().enter_hero_mode(); }});
	});
}

void GuildBattleCityDetailUI::askToApply() const
{
	// The apply button is visible to every member, so the post is checked here, and players who
	// aren't officers get a message instead of the confirmation.
	const int position = controller().getLastRequestedCity().guild_position;
	const bool isOfficer = position == GUILD_POSITION::CHIEF || position == GUILD_POSITION::VICE_CHIEF;
	if(!isOfficer)
		return showFailMsg(text("guildbattle.apply_error_no_permission"));

	showAlert(AlertOKCancel{.content = text("guildbattle.confirm_apply", controller().getCityOverview().apply_cost),
							.okCallback = [] { controller().apply_guild_battle(); }});
}

void GuildBattleCityDetailUI::refresh()
{
	const auto &city = controller().getLastRequestedCity();
	// An empty name means that nobody holds the city.
	const bool hasOwner = !city.owner_guild_name.empty();
	node<Label>("ttfOwnerGuildName").setText(hasOwner ? city.owner_guild_name : text("guildbattle.nobody"));
	Node &power = node("nodeOwnerGuildPower");
	// The screen is refreshed again after a registration, so the old number has to be removed
	// before the new one is added.
	power.removeChildren();
	power.add(getArtNum("common_zhandouli", city.owner_guild_power));
	guilds->set_data(city.guild_items);
	updateButtons();
}

void GuildBattleCityDetailUI::updateButtons()
{
	const auto &city = controller().getLastRequestedCity();
	const bool isTodaysCity = controller().getCityOverview().open_city_level == cityLevel;
	// The battle state only counts for today's city, and other cities are treated as if their
	// battle were over. If the open city has level 3, the screen for level 2 gets FINAL_END: it
	// shows the title for past results and none of the three buttons.
	const int state = isTodaysCity ? int(city.battle_state) : int(FINAL_END);
	const bool isFinal = state == FINAL_PREPARE || state == FINAL;

	// Remains the title for states not handled below, such as INIT and QUALIFY.
	const char *listTitleKey = "guildbattle.citydetail_title_apply_list";
	if(isFinal)
		listTitleKey = "guildbattle.citydetail_title_attacker_list";
	else if(state == FINAL_END)
		listTitleKey = "guildbattle.citydetail_title_histoy_result";
	node<Label>("ttfListTitle").setText(text(listTitleKey));

	const ObjId ownGuild = the<RoleController>().get_guild_id();
	node("btnEnterGame").setVisible(state == QUALIFY || isFinal);
	// The test for a non-zero id matters for players without a guild: an id of 0 would otherwise
	// match a city whose owner id is 0 too.
	node("btnHeroMode").setVisible(isFinal && ownGuild && ownGuild == city.owner_guild_id);

	// The guilds in the list are applicants only during INIT. In the final the same list holds the
	// attackers, so finding the own guild there says nothing about applying.
	const bool hasApplied = state == INIT && std::ranges::count(city.guild_items, ownGuild, &Guild::guild_id) > 0;
	auto &applyButton = node<MenuItem>("btnApply");
	applyButton.setVisible(state == INIT);
	applyButton.setEnabled(!hasApplied);
	// Changed only after an application. Until then the label keeps the text from the layout.
	if(hasApplied)
		node<Label>("ttfApply").setText(text("guildbattle.alreay_apply"));
}

// ---------------------------------------------------------------- rewards

void GuildBattleRewardUI::initUI()
{
	node<Label>("ttfCityName").setText(city.city_name);
	Tab({.items = nodes<MenuItem>({"btnBattleReward", "btnOwnerReward"}),
		 .views = nodes({"nodeBattleReward", "nodeOwnerReward"})});
	showRewards("nodeOwnerRewardListBG", rewardsStrToRewardItems(city.welfare));
	showRewards("nodeWinRewardListBG", rewardsStrToRewardItems(city.final_winner_rewards));
	showRewards("nodeLoseRewardListBG", rewardsStrToRewardItems(city.final_loser_rewards));

	RewardItems chiefRewards = rewardsStrToRewardItems(city.chief_extra_welfare);
	// Without an extra reward for the chief, the picture is hidden and showRewards below returns
	// at once.
	node("sprWinChiefReward").setVisible(!chiefRewards.empty());
	if(chiefRewards.size() > 1) // there is room for one
		chiefRewards.erase(chiefRewards.begin() + 1, chiefRewards.end());
	showRewards("nodeWinChiefReward", chiefRewards);

	showCityPicture(node("sprCityIconBG"), city.level, 0.7f);
}

void GuildBattleRewardUI::showRewards(const char *nodeName, const RewardItems &rewards)
{
	constexpr size_t PLACES = 5;
	constexpr float GAP = 14;
	if(rewards.empty())
		return;
	// The smaller of both numbers keeps the range inside the list: 3 rewards are all shown, while
	// of 8 only the first 5 are.
	const RewardItems shownRewards{rewards.begin(), rewards.begin() + std::min(rewards.size(), PLACES)};
	showGoodTips(shownRewards, node(nodeName), {.gap = GAP, .align = Align::start});
}
