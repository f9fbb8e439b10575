#include "hud/EnemyBars.h"
#include "battle/show/HPBarMove.h"
#include "config/tables/MonsterCfg.h"
#include "core/GameClock.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "hud/Hud.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr int MONSTER = 1, BOSS = 2, NAME = 10, LEVEL = 12, HEAD = 13, LIFE = 21, LAYERS = 22;
constexpr float HEAD_OF_MONSTER = 63, HEAD_OF_BOSS = 78, HEAD_OF_PLAYER = 64;
// BOSS_STAYS: seconds after a hit on a boss in which other enemies don't replace its bar. DEAD_STAYS: seconds until the
// bar of a defeated enemy disappears.
constexpr double BOSS_STAYS = 0.5, DEAD_STAYS = 0.5;

HPBarMove &makeBar(Node &holder, const std::string &frame)
{
	auto &bar = holder.addNew<HPBarMove>("zhandojiemian_" + frame + ".png", true);
	bar.setBarAnchor({1, 0.5f});
	return bar;
}

// The colour for a layer of life, both counted from 1. The lowest layer has the sixth colour, and those above repeat
// the other five.
int colorOf(int layer)
{
	return layer == 1 ? 6 : layer % 5 + 1;
}

double now()
{
	return the<GameClock>().timeSinceAppStart();
}
}

EnemyBars::EnemyBars(Node &block)
	: monster(block.requireChild(MONSTER)), boss(block.requireChild(BOSS)),
	  mMonHpProgress(&makeBar(monster.requireChild(LIFE), "xiaoguaixuetiao")),
	  labelBossHpProgressNum(boss.requireChild<Label>(LAYERS))
{
	for(size_t i = 0; i < mBossHpProgress.size(); i++)
		mBossHpProgress[i] = &makeBar(boss.requireChild(LIFE), "bossxuetiao" + std::to_string(i + 1));
	monster.setVisible(false);
	boss.setVisible(false);
}

void EnemyBars::showIdentity(Node &bar, const std::string &who, int lvl, const std::string &picture, float size) const
{
	bar.stopActions();
	auto &name = bar.requireChild<Label>(NAME), &level = bar.requireChild<Label>(LEVEL);
	name.setText(who);
	level.setText(levelText(lvl));
	level.setX(name.position().x + name.size().width + LEVEL_GAP);
	Node &head = bar.requireChild(HEAD);
	head.removeChildren();
	if(!picture.empty())
		head.addNew<Sprite>(picture).stretchTo({size, size});
}

void EnemyBars::showOnly(Node &bar) const
{
	monster.setVisible(&bar == &monster);
	boss.setVisible(&bar == &boss);
}

void EnemyBars::hideAndForgetEnemy()
{
	monster.setVisible(false);
	boss.setVisible(false);
	mCurrentMonInstID = {};
}

void EnemyBars::hideAfterDeath(Node &bar) const
{
	bar.run(sequence(wait(DEAD_STAYS), hide()));
}

void EnemyBars::onMonsterLifeChanged(const Obj &target, bool wasAttacked)
{
	const auto *its = dynamic_cast<const Monster *>(&target);
	const bool isBoss = its && its->getMonsterType() == MonsterType::eBoss;
	if((its && its->getMonsterType() == MonsterType::eNonLiving) || (!isBoss && now() < bossUntil))
		return;
	if(isBoss)
		bossUntil = now() + BOSS_STAYS;
	Node &bar = isBoss ? boss : monster;
	// While a bar is visible, only an attack on another enemy replaces the shown one. Hidden bars belong to a defeated
	// enemy, which any other enemy replaces.
	const bool isAnyBarVisible = monster.visible() || boss.visible();
	showOnly(bar);
	const ObjId id = target.getInstID();
	if(!wasAttacked && isAnyBarVisible && mCurrentMonInstID && mCurrentMonInstID != id)
		return;
	const MonsterRow *row = the<MonsterCfg>().get(target.mTpltID);
	if(std::exchange(mCurrentMonInstID, id) != id)
		showIdentity(bar, row ? row->name : target.getName(), target.mLvl,
					 getHeadAndHalf(ObjType::eMonster, target.mTpltID).head, isBoss ? HEAD_OF_BOSS : HEAD_OF_MONSTER);
	if(isBoss)
		updateBossLife(target);
	else
		mMonHpProgress->setPercentage(100 * target.attr.hp / std::max(target.attr.hpLim, 1.0), true);
	if(target.attr.hp <= 0)
		hideAfterDeath(bar);
}

void EnemyBars::updateBossLife(const Obj &target)
{
	const MonsterRow *row = the<MonsterCfg>().get(target.mTpltID);
	const int layers = row ? std::max(row->hp_tile, 1) : 1;
	const double each = std::max(std::floor(target.attr.hpLim / layers), 1.0);
	const int layer = std::min<double>(target.attr.hp / each + 1, std::max(layers, int(mBossHpProgress.size())));
	const auto bar = [&](int of) { return mBossHpProgress[colorOf(of) - 1]; };
	for(HPBarMove *it : mBossHpProgress) {
		it->setVisible(false);
		it->setDepth(0);
	}
	if(layer > 1) {
		bar(layer - 1)->setPercentage(100);
		bar(layer - 1)->setVisible(true);
	}
	bar(layer)->setDepth(1);
	bar(layer)->setVisible(true);
	bar(layer)->setPercentage(100 * (target.attr.hp - each * (layer - 1)) / each, true);
	labelBossHpProgressNum.setText("x" + std::to_string(layer - 1));
	labelBossHpProgressNum.setVisible(layer > 1);
}

void EnemyBars::onRoleHit(const Role &role)
{
	showOnly(monster);
	// Otherwise the next hit on the previous monster would fill the bar that now has the player's name.
	mCurrentMonInstID = role.getInstID();
	showIdentity(monster, role.getName(), role.mLvl, getRolePortraitFiles(role.mCareer, role.mGender).head,
				 HEAD_OF_PLAYER);
	mMonHpProgress->setPercentage(100 * role.attr.hp / std::max(role.attr.hpLim, 1.0), true);
	if(role.attr.hp <= 0)
		hideAfterDeath(monster);
}
