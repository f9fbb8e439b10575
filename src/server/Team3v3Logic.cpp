#include "server/Team3v3Logic.h"
#include "battle/BattleEvent.h"
#include "config/Registry.h"
#include "core/Log.h"
#include "net/messages/pt_11.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/actors/Role.h"
#include "scene/brains/RoleBrain.h"
#include "server/ServerLogic.h"
#include "server/ServerSocket.h"
#include "ui/widgets/Markup.h"

namespace {
constexpr int FLAG = 3; // number of the flag, the last object of a camp
constexpr int CAMPS[] = {CampType::RED, CampType::BLUE};
// All in seconds. Pick-ups are dropped every DROPS_EVERY, and the players' attack grows every GROWS_EVERY. The respawn
// takes RESPAWN_PER_DEATH for each death so far. Then the player is invulnerable for the time SAFE.
constexpr double DROPS_EVERY = 60, GROWS_EVERY = 120, RESPAWN_PER_DEATH = 5, SAFE = 3;
constexpr int FIRST_DROP = 1001, DROP_IDS = 20;
constexpr float DROP_Y = 150, BORN_Y = 100;

Markup nameOf(const DATA_TEAM_3V3_RESULT_ITEM &who)
{
	return markup(who.camp == CampType::RED ? "common.font_red_string" : "common.font_blue_string", who.name);
}

void announce(const Markup &content)
{
	sendToClients(SCMD11002{.type = 2, .content = content.source()});
}

void tellOf(const DATA_TEAM_3V3_RESULT_ITEM &who)
{
	sendToClients(SCMD24159{who.player_id, who.total_kill, who.total_assist, who.total_bekilled});
}

void tellAttribute(const Obj &role, int attribute, double value, double limit)
{
	sendToClients(SCMD12023{the<ServerLogic>().getSceneId(), role.getInstID(), attribute, int(value), int(limit)});
}

void every(double seconds, const std::function<void()> &call)
{
	the<Scene>().callLater(seconds, [=] {
		every(seconds, call);
		call();
	});
}
}

Team3v3Logic::Team3v3Logic()
{
	auto &bus = the<Event>();
	events.push_back(bus.Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
	events.push_back(bus.Register(ON_SCENE_MON_ADDED, [](Obj &monster) { monster.superBodyOverride = true; }));
	events.push_back(bus.Register(ON_MONSTER_REAL_DEATH, [this](Monster &monster) { onMonsterDied(monster); }));
	events.push_back(bus.Register(
		OBJ_BE_ATTACKED, [this](Obj &attacker, Obj &victim, double damage) { beAttacked(attacker, victim, damage); }));
	events.push_back(bus.Register(ON_ROLE_DEATH, [this](Role &role) { onRoleDied(role); }));
	events.push_back(
		bus.Register(ON_REMOTE_DROP_ITEM_COLLECTED, [this](DropItem &item, Role *by) { onItemCollected(item, by); }));
	the<ServerSocket>().addMessageListener<CCMD24156>([this](const CCMD24156 &teams) { onTeamsReceived(teams); });
	the<ServerSocket>().addMessageListener<CCMD24162>([this](const CCMD24162 &) { endGame(); });
	every(DROPS_EVERY, [this] { dropItems(); });
	every(GROWS_EVERY, [this] { increaseAttackOfAllPlayers(); });
}

Team3v3Logic::Fighter *Team3v3Logic::findFighter(ObjId id)
{
	const auto it = fighters.find(id);
	return it == fighters.end() ? nullptr : &it->second;
}

// ---------------------------------------------------------------- the camps

Monster *Team3v3Logic::findAttackableObj(int campType)
{
	for(Monster *it : the<Scene>().getAreaMonsters())
		if(it->side.camp == campType && it->team3v3AttackSeq == camp(campType).attack_seq)
			return it;
	return nullptr;
}

void Team3v3Logic::sendCampObjs()
{
	SCMD24158 told;
	for(Monster *it : the<Scene>().getAreaMonsters())
		if(it->side.camp == CampType::RED)
			told.camp_red_objs.push_back(it->getInstID());
		else if(it->side.camp == CampType::BLUE)
			told.camp_blue_objs.push_back(it->getInstID());
	if(const Monster *red = findAttackableObj(CampType::RED))
		told.camp_red_current_obj = red->getInstID();
	if(const Monster *blue = findAttackableObj(CampType::BLUE))
		told.camp_blue_current_obj = blue->getInstID();
	sendToClients(told);
}

void Team3v3Logic::onTeamsReceived(const CCMD24156 &teams)
{
	camp(CampType::RED).team = teams.red_team_info;
	camp(CampType::BLUE).team = teams.blue_team_info;
	for(Monster *it : the<Scene>().getAreaMonsters())
		if(it->team3v3AttackSeq.value_or(1) > 1)
			it->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
}

void Team3v3Logic::onMonsterDied(const Monster &monster)
{
	for(int which : CAMPS)
		if(monster.side.camp == which && monster.team3v3AttackSeq == camp(which).attack_seq) {
			camp(which).attack_seq++;
			break;
		}
	for(int which : CAMPS)
		if(camp(which).attack_seq > FLAG)
			return endGame();
	for(int which : CAMPS)
		if(Monster *next = findAttackableObj(which))
			next->invulnerable.clear();
	sendCampObjs();
}

// ---------------------------------------------------------------- the players

void Team3v3Logic::onRoleAdded(Obj &obj)
{
	auto *role = dynamic_cast<Role *>(&obj);
	if(!role)
		return;
	constexpr double GROWTH = 0.25;
	Fighter &made = fighters[role->getInstID()] = {};
	made.player_id = role->getInstID();
	made.name = role->getName();
	made.career = role->mCareer;
	made.gender = role->mGender;
	made.add_attack_step = std::ceil(role->attr.total_attack * GROWTH);
	for(int which : CAMPS)
		for(auto &member : camp(which).team.team_members)
			if(member.player_id == made.player_id && !made.camp) {
				made.camp = which;
				role->side.camp = which;
			}
}

void Team3v3Logic::beAttacked(Obj &attacker, Obj &victim, double damage)
{
	const Killer who = findKiller(attacker);
	Fighter *by = who.type == ObjType::eRole ? findFighter(who.id) : nullptr;
	if(!by)
		return;
	const bool dead = victim.attr.hp <= 0;
	if(const auto *monster = dynamic_cast<Monster *>(&victim)) {
		by->total_hurt_obj += damage;
		if(dead)
			announce(markup(monster->team3v3AttackSeq == FLAG ? "3v3.broardcast_msg_kill_flag"
															  : "3v3.broardcast_msg_kill_statue",
							nameOf(*by)));
		return;
	}
	if(victim.getType() != ObjType::eRole)
		return;
	by->total_hurt_player += damage;
	Fighter *hurt = findFighter(victim.getInstID());
	if(hurt)
		hurt->hurt_by_players.insert(by->player_id);
	if(hurt && dead)
		onPlayerKilled(*by, *hurt);
}

void Team3v3Logic::onPlayerKilled(Fighter &killer, Fighter &victim)
{
	killer.total_kill++;
	killer.win_streak++;
	onFighterDefeated(victim);
	tellOf(killer);
	for(ObjId id : victim.hurt_by_players)
		if(Fighter *helper = id == killer.player_id ? nullptr : findFighter(id)) {
			helper->total_assist++;
			tellOf(*helper);
		}
	const int streak = killer.win_streak;
	if(streak % 3 == 0 || streak % 5 == 0)
		announce(markup("3v3.broardcast_msg_kill_player_win_streak", nameOf(killer), nameOf(victim), streak));
	else
		announce(markup("3v3.broardcast_msg_kill_player", nameOf(killer), nameOf(victim)));
}

void Team3v3Logic::onFighterDefeated(Fighter &fighter)
{
	fighter.fallen = true;
	fighter.total_bekilled++;
	fighter.win_streak = 0;
	if(auto *role = dynamic_cast<Role *>(the<Scene>().findObj(fighter.player_id)))
		role->AIStop();
	the<Scene>().callLater(fighter.total_bekilled * RESPAWN_PER_DEATH, [this, id = fighter.player_id] { respawn(id); });
	tellOf(fighter);
}

// A statue or a lasting effect can also kill a player. No one is credited for that, but the player respawns as usual.
void Team3v3Logic::onRoleDied(Role &role)
{
	if(Fighter *who = findFighter(role.getInstID()); who && !who->fallen)
		onFighterDefeated(*who);
}

void Team3v3Logic::respawn(ObjId id)
{
	if(Fighter *who = findFighter(id))
		who->fallen = false;
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(id));
	if(!role)
		return;
	role->resetState();
	role->hpRecover();
	role->invulnerable.ensureSecondsLeft(SAFE);
	if(over || !role->attachedData<Hosted>().mSyncWalkFlag)
		return; // the player's own client handles the rest of the respawn
	const bool red = role->side.camp == CampType::RED;
	role->setPosition(the<Registry>().get(red ? "team_3v3_born_point_x_red" : "team_3v3_born_point_x_blue", 0), BORN_Y);
	role->interruptAndStand(); // also tells the clients the new position
	role->AIStart();
}

// ---------------------------------------------------------------- the end

void Team3v3Logic::endGame()
{
	if(std::exchange(over, true))
		return;
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eRole))
		if(obj->attr.hp > 0)
			obj->brain->stop();
	SCMD24160 result{.win_camp = uint8_t(determineWinner())};
	for(auto &[id, who] : fighters)
		result.result_items.push_back(who);
	sendToClients(result);
	ccinfo("game over, wincamp=%d", int(result.win_camp));
}

int Team3v3Logic::determineWinner()
{
	const int lostRed = camp(CampType::RED).attack_seq, lostBlue = camp(CampType::BLUE).attack_seq;
	if(lostRed != lostBlue)
		return lostRed < lostBlue ? CampType::RED : CampType::BLUE;
	const Monster *red = findAttackableObj(CampType::RED), *blue = findAttackableObj(CampType::BLUE);
	const double lifeRed = red ? red->attr.hp : 0, lifeBlue = blue ? blue->attr.hp : 0;
	if(lifeRed != lifeBlue)
		return lifeRed > lifeBlue ? CampType::RED : CampType::BLUE;
	int lead = 0; // kills of the red camp minus kills of the blue camp
	for(auto &[id, who] : fighters)
		lead += who.camp == CampType::RED ? who.total_kill : -who.total_kill;
	return lead >= 0 ? CampType::RED : CampType::BLUE;
}

// ---------------------------------------------------------------- pick-ups and growing attack

void Team3v3Logic::dropItems()
{
	dropItem(CampType::RED, RewardType::eInBattleHpUp, "team_3v3_drop_item_hp_up_point_x_red");
	dropItem(CampType::RED, RewardType::eInBattleForceUp, "team_3v3_drop_item_force_up_point_x_red");
	dropItem(CampType::BLUE, RewardType::eInBattleHpUp, "team_3v3_drop_item_hp_up_point_x_blue");
	dropItem(CampType::BLUE, RewardType::eInBattleForceUp, "team_3v3_drop_item_force_up_point_x_blue");
}

void Team3v3Logic::dropItem(int campType, int kind, const std::string &positionKey)
{
	ObjId &lying = camp(campType).drops[kind];
	if(lying)
		return;
	if(!the<Registry>().getItem(positionKey))
		return ccwarn("no place for a pick-up: %s", positionKey);
	lying = ObjId(FIRST_DROP + lastDrop++ % DROP_IDS);
	const auto item = DropItem::create({{kind, 1}});
	item->setInstID(lying);
	item->setPosition(the<Registry>().get(positionKey, 0), DROP_Y);
	the<Scene>().objJoinScene(item);
	the<Scene>().authority->onItemDropped(*item);
}

void Team3v3Logic::onItemCollected(DropItem &item, Role *collector)
{
	const int kind = item.mTpltID;
	for(Camp &its : camps)
		if(its.drops[kind] == item.getInstID()) {
			its.drops[kind] = {};
			break;
		}
	if(collector && kind == RewardType::eInBattleHpUp)
		collector->hpRecover();
	if(collector && kind == RewardType::eInBattleForceUp) {
		collector->forceRecover();
		tellAttribute(*collector, BattleAttribute::force, collector->attr.force, collector->attr.forceLim);
	}
}

void Team3v3Logic::increaseAttackOfAllPlayers()
{
	for(Obj *role : the<Scene>().getAreaObjsByType(ObjType::eRole))
		if(const Fighter *who = findFighter(role->getInstID())) {
			role->attr.total_attack += who->add_attack_step;
			tellAttribute(*role, BattleAttribute::total_attack, role->attr.total_attack, role->attr.total_attack);
		}
}
