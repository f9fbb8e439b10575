#include "features/savageassault/SavageAssaultResultUI.h"
#include "engine/Label.h"
#include "features/savageassault/SavageAssaultFight.h"

namespace {
using Guild = DATA_INVADE_RANK_ITEM;

// Fills the labels of a guild. Their names begin with `prefix`: "labelRank" in the list, and "labelMyRank" for the
// player's own guild.
template <class Form> void showGuild(Form &form, const std::string &prefix, const Guild &guild)
{
	const auto setLabel = [&](const char *name, const std::string &newText) {
		form.template node<Label>(prefix + name).setText(newText);
	};
	setLabel("Rank", std::to_string(guild.rank));
	setLabel("Name", guild.guild_name);
	setLabel("Lv", std::to_string(guild.guild_lv));
	setLabel("Population", std::to_string(guild.guild_member_all));
	setLabel("Participants", std::to_string(guild.guild_member_join));
	setLabel("Harm", std::to_string(guild.total_hurt));
}
}

void SavageAssaultResultUI::showDlg(const SavageAssaultRanking &newResult)
{
	if(SavageAssaultResultUI *openScreen = getBuiltInstance())
		openScreen->guilds->set_data(newResult.guild_rank);
	else
		Screen::showDlg(newResult);
}

void SavageAssaultResultUI::initUI()
{
	guilds = &List<Guild>::createIn(node("nodeList"),
									{.repeat_y = 10, .direction = DIRECTION_VERTICAL, .enable_click = false});
	guilds->renderItemHandler = [](ListItem &cell, const Guild &guild) {
		Layout &row = cell.load("ui/union/savageAssaultResultItem");
		row.node("bg").setVisible(guild.rank % 2 == 0);
		showGuild(row, "label", guild);
	};
	guilds->set_data(result.guild_rank);

	showGuild(*this, "labelMy", result.my_guild_rank);
	on("onClose", [this] { hideDlg(); });
}

// Closing the ranking also leaves the fight, if the player is still in it.
void SavageAssaultResultUI::destroy(bool)
{
	if(auto *fight = the<SceneFeatures>().getCurrentBout<SavageAssaultFight>())
		fight->leave();
}
