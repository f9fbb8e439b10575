#include "features/guild/GuildBossUI.h"
#include "app/update/UpdateController.h"
#include "config/tables/GuildCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/guild/GuildController.h"
#include "features/guild/UnionCallSetting.h"

std::vector<int> GuildBossUI::onPullData()
{
	the<GuildController>().query_guildboss_info();
	return replyCommandNumbers<SCMD40100>();
}

void GuildBossUI::initUI()
{
	expBar = &node("nodeExpBar").addNew<Gauge>("commonnew_lutiao.png");
	expBar->setAnchor({0, 0.5f});
	node("btnSetting").setVisible(the<GuildController>().isPlayerChief());
	const auto once = [](void (GuildController::*go)()) {
		return [go] {
			the<SoundManager>().playButtonClickEffect();
			the<UpdateController>().check_sacred_weapon_skill_armature([go] { (the<GuildController>().*go)(); });
		};
	};
	on("menuItemCallGuildBoss", once(&GuildController::call_guildboss));
	on("menuItemEnterGuildBoss", once(&GuildController::enter_guildboss_scene));
	onButton("onSetting", [] { UnionCallSetting::showDlg(); });
}

void GuildBossUI::refresh()
{
	enum State : uint8_t { CLOSED, WAITS, CALLED };
	const auto &boss = the<GuildController>().getPlayerUnionInfo().boss_info;
	if(boss.game_status <= CALLED) {
		const bool open = boss.game_status != CLOSED;
		auto &call = node<MenuItem>("btnCall");
		node("btnEnter").setVisible(boss.game_status == CALLED);
		call.setVisible(boss.game_status != CALLED);
		call.setEnabled(open);
		node<Label>("ttfCall").setText(text(open ? "guildboss.call" : "guildboss.not_open"));
	}
	showBossExp(boss.boss_lv, boss.boss_exp, boss.game_status != CLOSED);
}

void GuildBossUI::showBossExp(int level, int exp, bool open)
{
	constexpr float FULL = 100;
	node<Label>("bossLv").setText(std::to_string(level));
	auto &words = node<Label>("ttfBossExp");
	if(!open) {
		words.setText("0/0");
		return expBar->setPercent(FULL);
	}
	const auto &table = the<GuildCfg>();
	const GuildBossRow *next = table.getGuildBoss(level + 1), *row = next ? next : table.getGuildBoss(level);
	if(!row)
		return;
	words.setText(fillPlaceholders("%d/%d", {exp, row->exp}));
	expBar->setPercent(row->exp > 0 ? FULL * exp / row->exp : 0);
}
