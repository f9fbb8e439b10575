#include "features/team/PennantInviteUI.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/Tab.h"

void PennantInviteUI::initUI()
{
	constexpr int ROWS = 4;
	list = &List<Invitable *>::createIn(node("nodeListBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	list->renderItemHandler = [](ListItem &cell, Invitable *who) {
		Layout &form = cell.load("ui/team_3v3_invite_item");
		form.node("nodeCalled").setVisible(who->is_invited);
		form.node("nodeWaits").setVisible(!who->is_invited);
		form.node<Label>("ttfName").setText(who->name);
		form.node<Label>("ttfLevel").setText(fill("Lv.%d", {who->lv}));
		form.node("nodePower").add(getCentredArtNum("common_zhandouli", who->power));
	};
	list->clickItemHandler = [this](Invitable *who, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		who->is_invited = !who->is_invited;
		list->refresh_item(tap.cell.get_cell_id());
	};
	on("onInvite", [this] { call(); });
	Tab({.items = nodes<MenuItem>({"btnFriend", "btnGuildMember"}),
		 .labels = nodes<Label>({"ttfFriend", "ttfGuildMember"}),
		 .clickHandler = [this](int chosen, int) { choose(chosen); }});
}

void PennantInviteUI::refresh()
{
	const auto told = invitable();
	for(size_t i = 0; i < people.size(); i++)
		people[i] = {told[i].begin(), told[i].end()};
	choose(tab);
}

void PennantInviteUI::choose(int chosen)
{
	tab = chosen;
	std::vector<Invitable *> rows;
	for(Invitable &who : people[tab - 1])
		rows.push_back(&who);
	list->set_data(rows);
	list->refresh();
}

void PennantInviteUI::call()
{
	std::vector<ObjId> called;
	for(const Invitable &who : people[tab - 1])
		if(who.is_invited)
			called.push_back(who.player_id);
	if(called.empty())
		showFailMsg(text(nobodyChosen()));
	else
		invite(called);
}
