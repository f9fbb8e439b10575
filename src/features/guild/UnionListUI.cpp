/*
 * Shows guilds as pages or as search results, and lets the player apply, cancel an application, or
 * chat with the chief. Both kinds of list go through `showGuilds()`, which drops the selection.
 * `refresh()` then clicks the remembered row, so that the click handler fills in the details. The
 * buttons work with `selected`, a copy of the chosen row, which must be renewed whenever that row
 * changes.
 */
#include "features/guild/UnionListUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/ScrollView.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/guild/GuildController.h"
#include "features/guild/UnionCreateUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int ROWS_PER_PAGE = 8;
constexpr int RANKS_WITH_MEDAL = 3;

bool isFull(const DATA_GUILD_INFO &guild)
{
	return guild.num_current >= guild.num_limit;
}

void renderGuild(ListItem &cell, const DATA_GUILD_INFO &guild)
{
	Layout &form = cell.load("ui/union/unionListItem");
	// Ranks 1 to 3 have a medal, whose picture has the rank in its name. From 4 on, the rank is
	// drawn with digit images.
	const bool hasMedal = guild.rank <= RANKS_WITH_MEDAL;
	form.node("sprRank").setVisible(hasMedal);
	if(hasMedal)
		form.node<Sprite>("sprRank").setFrame(fillPlaceholders("lianmeng_di%dming.png", {guild.rank}));
	else
		form.node("nodeRank").add(createCentredDigitImages("common_phb_", guild.rank));

	const std::pair<const char *, std::string> texts[] = {
		{"ttfName", guild.guild_name},
		{"ttfLevel", std::to_string(guild.lv)},
		{"ttfNum", fillPlaceholders("%d/%d", {guild.num_current, guild.num_limit})},
		{"ttfPower", std::to_string(guild.power)}};
	for(auto &[name, value] : texts) {
		auto &label = form.node<Label>(name);
		label.setText(value);
		// A full guild has all four texts in red.
		label.setColor(colorOnDarkBackground(isFull(guild) ? Color::RED : Color::WHITE));
	}

	form.node("nodeApplied").setVisible(guild.apply_state == GuildController::APPLIED);
	form.node("sprStripe").setVisible(guild.rank % 2 == 0);
}
}

std::vector<int> UnionListUI::onPullData()
{
	// Opening the screen starts at page 1, whatever page was shown before.
	guild().query_guild_list(1);
	return replyCommandNumbers<GuildList>();
}

void UnionListUI::initUI()
{
	MoneyScreen::initUI();
	guilds = &List<DATA_GUILD_INFO>::createIn(node("nodeList"),
											  {.repeat_y = ROWS_PER_PAGE, .direction = DIRECTION_VERTICAL});
	guilds->renderItemHandler = renderGuild;
	guilds->clickItemHandler = [this](const DATA_GUILD_INFO &row, ListTap tap) {
		// `refresh()` and `refreshOnApplyStateChange()` also click rows, which shouldn't sound
		// like a tap.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		// Remembers the position, not the guild: if row 3 is selected, `refresh()` selects row 3
		// of the new page.
		selectedRow = tap.cell.get_cell_id();
		selectGuild(&row);
	};

	onButton("onCreateUnion", [] { UnionCreateUI::showDlg(); });
	onButton("onReturn", [] { the<Screens>().show("UnionUI"); });
	onButton("onRequestJoin", [this] {
		if(selected)
			guild().apply_join_guild(selected->guild_id);
	});
	onButton("onCancelAppy", [this] {
		if(selected)
			guild().cancel_apply_join_guild(selected->guild_id);
	});
	onButton("onPrevPage", [this] { turnPage(-1); });
	onButton("onNextPage", [this] { turnPage(1); });
	onButton("onSearch", [this] { searchGuild(); });
	onButton("onPrivate", [this] { openChatWithChief(); });

	// Reload the list when the player's application has been accepted.
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] {
		const bool isMember = bool(the<RoleController>().get_guild_id());
		// `nodeMember` still shows the membership as of the last refresh, so updates of other
		// attributes don't cause a request.
		if(node("nodeMember").visible() == isMember)
			return;
		// The reload brings a normal page, where turning pages must work again.
		showsSearchResults = false;
		guild().query_guild_list(guild().getCurPage());
	}));
}

void UnionListUI::refresh()
{
	const bool isMember = bool(the<RoleController>().get_guild_id());
	node("nodeOutside").setVisible(!isMember);
	node("nodeMember").setVisible(isMember);
	node<Label>("ttfPage").setText(fillPlaceholders("%d/%d", {guild().getCurPage(), guild().getTotalPage()}));

	std::vector<DATA_GUILD_INFO> rows;
	for(auto &[rank, row] : guild().getUnionList())
		rows.push_back(row);
	showGuilds(std::move(rows));
	// Must come after `showGuilds()`, which has just cleared the selection and the details.
	guilds->click_item(selectedRow);
}

void UnionListUI::showGuilds(std::vector<DATA_GUILD_INFO> rows)
{
	// Clears the details before the rows change. If the new list is empty, the buttons can't act
	// on a guild of the old one.
	selectGuild(nullptr);
	guilds->set_selected_item(0);
	guilds->set_data(std::move(rows));
	guilds->set_page(1);
}

// Selects none of the results, so the details stay empty until the player taps a row.
void UnionListUI::onSearchUnion(const std::vector<DATA_GUILD_INFO> &found)
{
	showGuilds(found);
}

void UnionListUI::refreshOnApplyStateChange(ObjId id, uint8_t state)
{
	// Gives access to the list's own rows, not to a copy of them, so the new state below is what
	// the redrawn cell shows.
	const auto rows = guilds->get_data();
	const auto row = std::ranges::find(rows, id, &DATA_GUILD_INFO::guild_id);
	// The guild may not be in the list, for example after the page was turned.
	if(row == rows.end())
		return;
	row->apply_state = state;
	// Converts an index from 0 to a position from 1: index 4 is cell 5.
	guilds->refresh_item(row - rows.begin() + 1);
	// `selected` still holds the old state. Clicking the row again renews the copy and swaps the
	// buttons.
	guilds->click_item(selectedRow);
	// The buttons to apply and to cancel are in the same place, so a late second tap would undo the first.
	ignoreImpatientTap(*dialog());
}

void UnionListUI::selectGuild(const DATA_GUILD_INFO *guild)
{
	// Keeps a copy, since the pointer refers to a row that the next `set_data()` replaces.
	selected = guild ? std::optional(*guild) : std::nullopt;
	const auto setText = [this](const char *label, const std::string &value) { node<Label>(label).setText(value); };
	setText("ttfChosen", guild ? guild->guild_name : "");
	showTextFromTop(node<ScrollView>("scrollNotice"), node<Label>("ttfNotice"), guild ? guild->inner_bulletin : "");
	setText("ttfChief", guild ? guild->chief_name : "");

	// Without a guild, the button to apply is visible but disabled. An application to a guild that
	// is full by now can still be cancelled.
	const bool hasApplied = guild && guild->apply_state == GuildController::APPLIED;
	node("btnCancel").setVisible(hasApplied);
	node("btnApply").setVisible(!hasApplied);
	node<MenuItem>("btnApply").setEnabled(guild && !isFull(*guild));
}

// Ignores steps beyond either end: on page 1, a step of -1 gives 0, which doesn't exist.
void UnionListUI::turnPage(int step)
{
	const int newPage = guild().getCurPage() + step;
	const bool exists = newPage >= 1 && newPage <= guild().getTotalPage();
	if(exists && !showsSearchResults)
		guild().query_guild_list(newPage);
}

// An empty name ends the search and loads the current page again. The flag is set with the
// request, so pages can't be turned while the results are on their way.
void UnionListUI::searchGuild()
{
	const std::string &name = node<EditBox>("edtSearch").text();
	showsSearchResults = !name.empty();
	if(showsSearchResults)
		guild().search_union(name);
	else
		guild().query_guild_list(guild().getCurPage());
}

void UnionListUI::openChatWithChief()
{
	// The player may be the chief of the selected guild, and there is no chat with oneself.
	if(!selected || selected->chief_id == the<RoleController>().getRoleID())
		return;
	PlayerCard chief;
	chief.player_id = selected->chief_id;
	chief.name = selected->chief_name;
	chief.career = selected->chief_career;
	chief.gender = selected->chief_gender;
	chief.lv = selected->chief_lv;
	chief.vip = selected->chief_vip;
	FriendPrivateChat::showDlg(chief);
}
