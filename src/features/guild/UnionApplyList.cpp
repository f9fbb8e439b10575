/*
 * Shows the applications as selectable rows and sends one answer for each selected row. The
 * selection lives in the list's own data, which a tap or "select all" changes in place before
 * redrawing. A refresh rebuilds the rows from the controller's `apply_list`, so it drops the
 * selection.
 */
#include "features/guild/UnionApplyList.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/UnionSettingUI.h"

std::vector<int> UnionApplyList::onPullData()
{
	the<GuildController>().query_apply_join_list();
	return replyCommandNumbers<GuildApplications>();
}

void UnionApplyList::initUI()
{
	constexpr int ROWS_ON_SCREEN = 7;
	applicants = &List<Row>::createIn(node("nodeList"), {.repeat_y = ROWS_ON_SCREEN, .direction = DIRECTION_VERTICAL});
	applicants->renderItemHandler = [](ListItem &cell, const Row &row) {
		Layout &form = cell.load("ui/union/unionJoinListItem");
		form.node<Panel>("sprPledge").setFrame(row.isSelected ? "guild_pledge_on.png" : "guild_pledge.png");
		form.node<Sprite>("sprSelect")
			.setFrame(row.isSelected ? "commonnew_duoxuananniu_Selected.png" : "commonnew_duoxuananniu_Normal.png");
		form.node<Label>("ttfName").setText(row.application.player_name);
		form.node<Label>("ttfLevel").setText(std::to_string(row.application.lv));
		form.node<Label>("ttfPower").setText(std::to_string(row.application.power));
	};

	applicants->clickItemHandler = [this](const Row &, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		const int position = tap.cell.get_cell_id(); // from 1
		// Cells count from 1 but the data from 0: the third cell changes element 2. The reference
		// matters, since a copy of the row would lose the change.
		auto &row = applicants->get_data()[position - 1];
		row.isSelected = !row.isSelected;
		applicants->refresh_item(position);
	};

	onButton("onAgree",
			 [this] { answerSelectedApplicants([](ObjId it) { the<GuildController>().approve_join_guild(it); }); });
	onButton("onRefuse",
			 [this] { answerSelectedApplicants([](ObjId it) { the<GuildController>().reject_join_guild(it); }); });
	onButton("onSelectAll", [this] { toggleSelectAll(); });
	onButton("onSetting", [] { UnionSettingUI::showDlg(); });
	keepSubscription(the<Event>().Register(ON_GUILD_CHANGED, [this] { refresh(); }));
}

void UnionApplyList::refresh()
{
	std::vector<Row> rows;
	for(auto &application : the<GuildController>().getPlayerUnionInfo().apply_list)
		rows.push_back({application});
	applicants->set_data(std::move(rows));
}

// Flips the button's own state instead of looking at the rows: after selecting all and clearing
// one row by hand, the next press clears the others, too.
void UnionApplyList::toggleSelectAll()
{
	allSelected = !allSelected;
	for(auto &row : applicants->get_data())
		row.isSelected = allSelected;
	applicants->refresh();
	node<MenuItem>("btnSelectAll").setSelected(allSelected);
}

// Sends nothing if no row is selected. The rows stay in the list until `refresh()` reads the
// guild's data again. The parameter is a plain function pointer, so a lambda passed here can't
// capture anything.
void UnionApplyList::answerSelectedApplicants(void (*sendAnswer)(ObjId))
{
	for(auto &row : applicants->get_data())
		if(row.isSelected)
			sendAnswer(row.application.apply_id);
}
