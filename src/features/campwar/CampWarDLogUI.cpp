/*
 * Shows the attacks that the controller holds as defence logs, one list cell for each. onPullData
 * sends the query and returns the command numbers of its reply. initUI creates the list and must
 * run before refresh, which uses `attacks` without a null check. refresh passes the logs to the
 * list, whose cells renderAttack fills.
 */
#include "features/campwar/CampWarDLogUI.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/campwar/CampWarController.h"
#include "ui/widgets/HtmlText.h"

namespace {
void renderAttack(ListItem &cell, const DATA_DEFENSE_LOG &attack)
{
	constexpr Size LINE_SIZE{510, 24}; // wide enough for three kinds of goods
	Layout &form = cell.load("ui/gongchengluedi_log_item");
	const bool isLost = attack.result == RobberyResult::RESULT_WIN; // `result` is the attacker's result
	form.node<Sprite>("sprSlip").setFrame(isLost ? "campwar_lost.png" : "campwar_won.png");
	form.node<Sprite>("sprResult").setFrame(isLost ? "gclc_bai.png" : "gclc_sheng.png");

	const std::string &guild = attack.enemy_guild_name;
	// An enemy without a guild gets no brackets after the name.
	form.node<Label>("ttfEnemy").setText(attack.enemy_name + (guild.empty() ? "" : "（" + guild + "）"));
	form.node("nodeDesc")
		.addNew<HtmlText>(describeAttack(attack), HtmlTextOptions{.line_size = LINE_SIZE, .paper = true});
}
}

std::vector<int> CampWarDLogUI::onPullData()
{
	the<CampWarController>().query_defense_logs();
	return replyCommandNumbers<VeinAttackLog>();
}

void CampWarDLogUI::initUI()
{
	attacks = &List<DATA_DEFENSE_LOG>::createIn(
		node("nodeLogList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false});
	attacks->renderItemHandler = renderAttack;
}

void CampWarDLogUI::refresh()
{
	attacks->set_data(the<CampWarController>().getDefenseLogs());
	attacks->refresh();
	// The count is read after set_data, so the text for an empty list follows the new logs.
	node("ttfNobody").setVisible(!attacks->get_total_cell());
}
