#include "hud/EnemyBars.h"
#include "battle/show/HPBarMove.h"
#include "config/tables/MonsterCfg.h"
#include "core/GameClock.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "hud/Hud.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
// Tags of the nodes in the layout.
constexpr int MONSTER_BAR = 1, BOSS_BAR = 2;
constexpr int NAME = 10, LEVEL = 12, HEAD = 13, LIFE = 21, LAYERS = 22; // in each bar; LAYERS only for bosses

constexpr int TO_THE_LEFT = -1; // the direction in which the buffs are lined up
constexpr float MONSTER_HEAD_SIZE = 63, BOSS_HEAD_SIZE = 78, PLAYER_HEAD_SIZE = 64;
constexpr double BOSS_STAYS = 0.5; // seconds after a hit on a boss in which common enemies don't replace its bar
constexpr double DEAD_STAYS = 0.5; // seconds until the bar of a defeated enemy disappears

HPBarMove &makeBar(Node &holder, const std::string &frame)
{
	auto &bar = holder.addNew<HPBarMove>("zhandojiemian_" + frame + ".png", true);
	bar.setBarAnchor({1, 0.5f});
	return bar;
}

// The colour for a layer of life, both counted from 1. The lowest layer has the sixth colour, and those above repeat
// the other five.
int getLayerColor(int layer)
{
	return layer == 1 ? 6 : layer % 5 + 1;
}

double getLifePercent(const Obj &target)
{
	return 100 * target.attr.hp / std::max(target.attr.hpLim, 1.0);
}

double now()
{
	return the<GameClock>().timeSinceAppStart();
}
}

EnemyBars::EnemyBars(Hud &hud)
	: monster(hud.blockWithTag(ENEMY_BLOCK).requireChild(MONSTER_BAR)),
	  boss(hud.blockWithTag(ENEMY_BLOCK).requireChild(BOSS_BAR)),
	  mMonHpProgress(&makeBar(monster.requireChild(LIFE), "xiaoguaixuetiao")),
	  labelBossHpProgressNum(boss.requireChild<Label>(LAYERS)),
	  buffs({hud.find("monBuffIconsMarker1"), hud.find("monBuffIconsMarker2")}, TO_THE_LEFT)
{
	for(size_t i = 0; i < mBossHpProgress.size(); i++)
		mBossHpProgress[i] = &makeBar(boss.requireChild(LIFE), "bossxuetiao" + std::to_string(i + 1));
	monster.setVisible(false);
	boss.setVisible(false);
}

void EnemyBars::showIdentity(Node &bar, const std::string &name, int level, const std::string &headFile,
							 float headSize) const
{
	bar.stopActions(); // the bar may be about to disappear, because the previous enemy was defeated

	auto &nameLabel = bar.requireChild<Label>(NAME), &levelLabel = bar.requireChild<Label>(LEVEL);
	nameLabel.setText(name);
	levelLabel.setText(levelText(level));
	levelLabel.setX(nameLabel.position().x + nameLabel.size().width + LEVEL_GAP);

	Node &head = bar.requireChild(HEAD);
	head.removeChildren();
	if(!headFile.empty())
		head.addNew<Sprite>(headFile).stretchTo({headSize, headSize});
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

	buffs.hide();
	mCurrentMonInstIDBuff = {};
}

void EnemyBars::hideAfterDeath(Node &bar) const
{
	bar.run(sequence(wait(DEAD_STAYS), hide()));
}

void EnemyBars::onMonsterLifeChanged(const Obj &target, bool wasAttacked)
{
	showMonsterLife(target, wasAttacked);
	if(target.attr.hp <= 0 && mCurrentMonInstIDBuff == target.getInstID())
		buffs.hide();
}

void EnemyBars::showMonsterLife(const Obj &target, bool wasAttacked)
{
	const auto *enemy = dynamic_cast<const Monster *>(&target);
	if(enemy && enemy->getMonsterType() == MonsterType::eNonLiving)
		return;
	const bool isBoss = enemy && enemy->getMonsterType() == MonsterType::eBoss;
	if(isBoss)
		bossStaysUntil = now() + BOSS_STAYS;
	else if(now() < bossStaysUntil)
		return;

	// The visible bar always changes with the kind of enemy, even if the event doesn't replace the enemy shown there.
	Node &bar = isBoss ? boss : monster;
	const bool wasAnyBarVisible = monster.visible() || boss.visible();
	showOnly(bar);

	// While a bar is visible, only an attack on another enemy replaces the shown one. Hidden bars belong to a defeated
	// enemy, which any other enemy replaces.
	const ObjId id = target.getInstID();
	const bool isOtherEnemy = mCurrentMonInstID != id;
	const bool isEnemyShown = wasAnyBarVisible && mCurrentMonInstID;
	if(isOtherEnemy && isEnemyShown && !wasAttacked)
		return;
	mCurrentMonInstID = id;

	if(isOtherEnemy) {
		const MonsterRow *row = the<MonsterCfg>().get(target.mTpltID);
		showIdentity(bar, row ? row->name : target.getName(), target.mLvl,
					 getHeadAndHalf(ObjType::eMonster, target.mTpltID).head,
					 isBoss ? BOSS_HEAD_SIZE : MONSTER_HEAD_SIZE);
	}
	if(isBoss)
		updateBossLife(target);
	else
		mMonHpProgress->setPercentage(getLifePercent(target), true);
	if(target.attr.hp <= 0)
		hideAfterDeath(bar);
}

// Shows the layer that the boss is losing, in front of the full layer below it.
void EnemyBars::updateBossLife(const Obj &target)
{
	const MonsterRow *row = the<MonsterCfg>().get(target.mTpltID);
	const int layerCount = row ? std::max(row->hp_tile, 1) : 1;
	const double lifePerLayer = std::max(std::floor(target.attr.hpLim / layerCount), 1.0);

	// Layers are counted from 1, the lowest. When a layer is exactly full, the next one is shown, still empty. So at
	// full life, a boss with fewer layers than the bar has colours shows an extra layer. This is intended.
	const int highestLayer = std::max(layerCount, int(mBossHpProgress.size()));
	const int layer = std::min<double>(target.attr.hp / lifePerLayer + 1, highestLayer);
	const double lifeInLayer = target.attr.hp - lifePerLayer * (layer - 1);

	for(HPBarMove *bar : mBossHpProgress) {
		bar->setVisible(false);
		bar->setDepth(0);
	}
	const int layersBelow = layer - 1;
	if(layersBelow > 0) {
		HPBarMove &barBelow = *mBossHpProgress[getLayerColor(layersBelow) - 1];
		barBelow.setPercentage(100);
		barBelow.setVisible(true);
	}
	HPBarMove &frontBar = *mBossHpProgress[getLayerColor(layer) - 1];
	frontBar.setDepth(1);
	frontBar.setVisible(true);
	frontBar.setPercentage(100 * lifeInLayer / lifePerLayer, true);

	labelBossHpProgressNum.setText("x" + std::to_string(layersBelow));
	labelBossHpProgressNum.setVisible(layersBelow > 0);
}

void EnemyBars::onRoleHit(const Role &role)
{
	showOnly(monster);
	// Otherwise the next hit on the previous monster would fill the bar that now has the player's name.
	mCurrentMonInstID = role.getInstID();
	showIdentity(monster, role.getName(), role.mLvl, getRolePortraitFiles(role.mCareer, role.mGender).head,
				 PLAYER_HEAD_SIZE);
	mMonHpProgress->setPercentage(getLifePercent(role), true);
	if(role.attr.hp <= 0)
		hideAfterDeath(monster);
}

void EnemyBars::updateBuffs()
{
	Obj *enemy = the<Scene>().findObj(mCurrentMonInstID);
	const bool areBuffsShown = mCurrentMonInstIDBuff == mCurrentMonInstID;
	if(!enemy) {
		const bool wasInScene = mCurrentMonInstID && areBuffsShown;
		if(wasInScene)
			hideAndForgetEnemy(); // the enemy left the scene alive, as sleds do
		return;
	}
	if(areBuffsShown && !enemy->buffs.isDisplayOutdated)
		return;

	enemy->buffs.isDisplayOutdated = false;
	mCurrentMonInstIDBuff = mCurrentMonInstID;
	buffs.showBuffsOf(*enemy);
}
