/*
 * Shows the state of the guild's boss and offers to call it or to join the fight. `onPullData`
 * requests the state, `GuildController` stores the reply, and `refresh` draws from that stored
 * copy. `initUI` has to come first because it creates the gauge that `refresh` fills.
 */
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
	return replyCommandNumbers<GuildBossState>();
}

void GuildBossUI::initUI()
{
	expBar = &node("nodeExpBar").addNew<Gauge>("commonnew_lutiao.png");
	expBar->setAnchor({0, 0.5f});
	node("btnSetting").setVisible(the<GuildController>().isPlayerChief());

	// The fight needs the pictures of sacred skills, so they are downloaded first.
	const auto afterDownload = [](void (GuildController::*action)()) {
		// Captured by value, since the click comes long after `afterDownload` has returned.
		return [action] {
			the<SoundManager>().playButtonClickEffect();
			the<UpdateController>().check_sacred_weapon_skill_armature(
				[action] { (the<GuildController>().*action)(); });
		};
	};
	on("menuItemCallGuildBoss", afterDownload(&GuildController::call_guildboss));
	on("menuItemEnterGuildBoss", afterDownload(&GuildController::enter_guildboss_scene));
	onButton("onSetting", [] { UnionCallSetting::showDlg(); });
}

void GuildBossUI::refresh()
{
	const auto &boss = the<GuildController>().getPlayerUnionInfo().boss_info;
	const bool isOpen = boss.game_status != BOSS_CLOSED;
	// Calling and entering exclude each other, so one button replaces the other. While the boss
	// isn't open, the call button stays visible but disabled.
	if(boss.game_status <= BOSS_CALLED) {
		const bool isCalled = boss.game_status == BOSS_CALLED;
		auto &callButton = node<MenuItem>("btnCall");
		node("btnEnter").setVisible(isCalled);
		callButton.setVisible(!isCalled);
		callButton.setEnabled(isOpen);
		node<Label>("ttfCall").setText(text(isOpen ? "guildboss.call" : "guildboss.not_open"));
	}
	showBossExp(boss.boss_lv, boss.boss_exp, isOpen);
}

void GuildBossUI::showBossExp(int level, int exp, bool isOpen)
{
	constexpr float FULL = 100;
	node<Label>("bossLv").setText(std::to_string(level));
	auto &expLabel = node<Label>("ttfBossExp");
	// A closed boss has no progress to show: the label reads 0/0 and the gauge is full.
	if(!isOpen) {
		expLabel.setText("0/0");
		return expBar->setPercent(FULL);
	}

	const auto &table = the<GuildCfg>();
	// The row of the next level holds the experience needed to reach it. At level 4 with 30
	// points, if row 5 asks for 120, the label shows 30/120 and the gauge 25 percent.
	const GuildBossRow *row = table.getGuildBoss(level + 1);
	if(!row) // the boss is at the top level
		row = table.getGuildBoss(level);
	// Without a row for either level, the label and the gauge keep what they showed.
	if(!row)
		return;
	expLabel.setText(fillPlaceholders("%d/%d", {exp, row->exp}));
	// `FULL` is a float, so the division keeps its fraction. The check prevents a division by
	// zero.
	expBar->setPercent(row->exp > 0 ? FULL * exp / row->exp : 0);
}
