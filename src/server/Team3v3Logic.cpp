/*
 * Reacts to scene events, client messages and timers to run a match between two camps. `fighters`
 * holds the score of each player by instance id, and a camp's `attack_seq` says which of its
 * objects can be attacked now. A death in the scene moves `attack_seq` on or starts a respawn, and
 * a destroyed flag or a FinishFlagBattle message leads to endGame, which sends the result once.
 * The teams must arrive before the players are added, because onRoleAdded is where a player gets a
 * camp.
 */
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

Markup formatName(const DATA_TEAM_3V3_RESULT_ITEM &fighter)
{
	const bool isRed = fighter.camp == CampType::RED;
	return markup(isRed ? "common.font_red_string" : "common.font_blue_string", fighter.name);
}

void announce(const Markup &content)
{
	sendToClients(ServerNotice{.type = 2, .content = content.source()});
}

void sendScore(const DATA_TEAM_3V3_RESULT_ITEM &fighter)
{
	sendToClients(
		FlagBattleFighterScore{fighter.player_id, fighter.total_kill, fighter.total_assist, fighter.total_bekilled});
}

// The conversion to int cuts off fractions, so 99.9 is sent as 99.
void sendAttribute(const Obj &role, int attribute, double value, double limit)
{
	sendToClients(
		FighterAttributeChanged{the<ServerLogic>().getSceneId(), role.getInstID(), attribute, int(value), int(limit)});
}

// The first call comes after one interval, not at once. The next one is scheduled before the
// callback runs, so the series goes on even if the callback throws.
void callRepeatedly(double seconds, const std::function<void()> &callback)
{
	// The capture by value copies `callback`, because the reference is no longer valid when the
	// timer fires.
	the<Scene>().callLater(seconds, [=] {
		callRepeatedly(seconds, callback);
		callback();
	});
}
}

Team3v3Logic::Team3v3Logic()
{
	constexpr double SECONDS_BETWEEN_DROPS = 60, SECONDS_BETWEEN_ATTACK_INCREASES = 120;
	auto &bus = the<Event>();
	events.push_back(bus.Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
	events.push_back(bus.Register(ON_SCENE_MON_ADDED, [](Obj &monster) { monster.superBodyOverride = true; }));
	events.push_back(bus.Register(ON_MONSTER_REAL_DEATH, [this](Monster &monster) { onMonsterDied(monster); }));
	events.push_back(bus.Register(OBJ_BE_ATTACKED, [this](Obj &attacker, Obj &victim, double damage) {
		onFighterHit(attacker, victim, damage);
	}));
	events.push_back(bus.Register(ON_ROLE_DEATH, [this](Role &role) { onRoleDied(role); }));
	events.push_back(
		bus.Register(ON_REMOTE_DROP_ITEM_COLLECTED, [this](DropItem &item, Role *by) { onItemCollected(item, by); }));

	the<ServerSocket>().addMessageListener<SetFlagBattleTeams>(
		[this](const SetFlagBattleTeams &teams) { onTeamsReceived(teams); });
	the<ServerSocket>().addMessageListener<FinishFlagBattle>([this](const FinishFlagBattle &) { endGame(); });

	callRepeatedly(SECONDS_BETWEEN_DROPS, [this] { dropItems(); });
	callRepeatedly(SECONDS_BETWEEN_ATTACK_INCREASES, [this] { increaseAttackOfAllPlayers(); });
}

// Null for an id that never joined. A std::map doesn't move its entries, so the pointer stays
// valid while other fighters are added.
Team3v3Logic::Fighter *Team3v3Logic::findFighter(ObjId id)
{
	const auto entry = fighters.find(id);
	return entry == fighters.end() ? nullptr : &entry->second;
}

// ---------------------------------------------------------------- the camps

Monster *Team3v3Logic::findAttackableObj(int campType)
{
	// Monsters without a number never match, because an empty optional isn't equal to any number.
	for(Monster *monster : the<Scene>().getAreaMonsters()) {
		const bool isInCamp = monster->side.camp == campType;
		if(isInCamp && monster->team3v3AttackSeq == camp(campType).attack_seq)
			return monster;
	}
	return nullptr;
}

void Team3v3Logic::sendCampObjs()
{
	FlagBattleTargets message;
	for(Monster *monster : the<Scene>().getAreaMonsters())
		if(monster->side.camp == CampType::RED)
			message.camp_red_objs.push_back(monster->getInstID());
		else if(monster->side.camp == CampType::BLUE)
			message.camp_blue_objs.push_back(monster->getInstID());

	// If a camp has no attackable object, its field keeps the default value.
	if(const Monster *redObj = findAttackableObj(CampType::RED))
		message.camp_red_current_obj = redObj->getInstID();
	if(const Monster *blueObj = findAttackableObj(CampType::BLUE))
		message.camp_blue_current_obj = blueObj->getInstID();
	sendToClients(message);
}

void Team3v3Logic::onTeamsReceived(const SetFlagBattleTeams &teams)
{
	camp(CampType::RED).team = teams.red_team_info;
	camp(CampType::BLUE).team = teams.blue_team_info;
	for(Monster *monster : the<Scene>().getAreaMonsters()) {
		// A monster without a number counts as 1 and stays vulnerable, like the first statue.
		// Higher numbers are locked until onMonsterDied clears the invulnerability. This only
		// reaches monsters that are in the area when the teams arrive.
		const bool isAttackableLater = monster->team3v3AttackSeq.value_or(1) > 1;
		if(isAttackableLater)
			monster->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	}
}

void Team3v3Logic::onMonsterDied(const Monster &monster)
{
	// Only the death of a camp's current object moves the camp on. With `attack_seq` at 2, the
	// death of object 2 makes it 3, while the death of a monster without a number changes nothing.
	for(int campType : CAMPS) {
		const bool isInCamp = monster.side.camp == campType;
		if(isInCamp && monster.team3v3AttackSeq == camp(campType).attack_seq) {
			camp(campType).attack_seq++;
			break;
		}
	}
	for(int campType : CAMPS) {
		// The number starts at 1 and grows by one per destroyed object, so the death of the flag
		// turns 3 into 4.
		const bool isFlagDestroyed = camp(campType).attack_seq > FLAG;
		if(isFlagDestroyed)
			return endGame();
	}

	// This must follow the increase above. Otherwise the search would look for the number of the
	// object that just died, and the next one would stay locked.
	for(int campType : CAMPS)
		if(Monster *nextObj = findAttackableObj(campType))
			nextObj->invulnerable.clear();
	sendCampObjs();
}

// ---------------------------------------------------------------- the players

void Team3v3Logic::onRoleAdded(Obj &obj)
{
	constexpr double ATTACK_INCREASE = 0.25; // of the initial attack
	auto *role = dynamic_cast<Role *>(&obj);
	if(!role)
		return;

	// A player who is added again under the same id starts over with an empty score.
	Fighter &fighter = fighters[role->getInstID()] = {};
	fighter.player_id = role->getInstID();
	fighter.name = role->getName();
	fighter.career = role->mCareer;
	fighter.gender = role->mGender;
	// The step is rounded up and then stays the same, so the growth doesn't compound. An initial
	// attack of 1002 gives 250.5, rounded to 251, and increaseAttackOfAllPlayers raises it to 1253
	// and then 1504.
	fighter.add_attack_step = std::ceil(role->attr.total_attack * ATTACK_INCREASE);

	// Camp numbers start at 1, so a camp of 0 means that none has been found yet. The first match
	// is kept.
	for(int campType : CAMPS)
		for(auto &member : camp(campType).team.team_members)
			if(member.player_id == fighter.player_id && !fighter.camp) {
				fighter.camp = campType;
				role->side.camp = campType;
			}
}

void Team3v3Logic::onFighterHit(Obj &attacker, Obj &victim, double damage)
{
	const Killer killer = findKiller(attacker);
	// Only hits by known players count. Hits by monsters leave no trace in the scores or in
	// `hurt_by_players`.
	Fighter *attackingPlayer = killer.type == ObjType::eRole ? findFighter(killer.id) : nullptr;
	if(!attackingPlayer)
		return;

	// This relies on the hp already being reduced by the hit when the event arrives.
	const bool isDead = victim.attr.hp <= 0;
	if(const auto *monster = dynamic_cast<Monster *>(&victim)) {
		attackingPlayer->total_hurt_obj += damage;
		// Only the announcement is made here. onMonsterDied moves the camp on to its next object.
		if(isDead) {
			const bool isFlag = monster->team3v3AttackSeq == FLAG;
			announce(markup(isFlag ? "3v3.broardcast_msg_kill_flag" : "3v3.broardcast_msg_kill_statue",
							formatName(*attackingPlayer)));
		}
		return;
	}
	if(victim.getType() != ObjType::eRole)
		return;

	attackingPlayer->total_hurt_player += damage;
	Fighter *hurtPlayer = findFighter(victim.getInstID());
	if(!hurtPlayer)
		return;
	hurtPlayer->hurt_by_players.insert(attackingPlayer->player_id);
	if(isDead)
		onPlayerKilled(*attackingPlayer, *hurtPlayer);
}

void Team3v3Logic::onPlayerKilled(Fighter &killer, Fighter &victim)
{
	killer.total_kill++;
	killer.win_streak++;
	onFighterDefeated(victim);
	sendScore(killer);

	// The set isn't emptied after a defeat, so a player who hurt the victim in an earlier life
	// also gets an assist. The killer is in the set too and must be left out.
	for(ObjId id : victim.hurt_by_players) {
		Fighter *helper = id == killer.player_id ? nullptr : findFighter(id);
		if(!helper)
			continue;
		helper->total_assist++;
		sendScore(*helper);
	}

	const int streak = killer.win_streak;
	// Streaks of 3, 5, 6, 9 and 10 are announced with their length, while 1, 2, 4, 7 and 8 get the
	// plain message.
	const bool isStreakAnnounced = streak % 3 == 0 || streak % 5 == 0;
	if(isStreakAnnounced)
		announce(markup("3v3.broardcast_msg_kill_player_win_streak", formatName(killer), formatName(victim), streak));
	else
		announce(markup("3v3.broardcast_msg_kill_player", formatName(killer), formatName(victim)));
}

void Team3v3Logic::onFighterDefeated(Fighter &fighter)
{
	constexpr double RESPAWN_SECONDS_PER_DEATH = 5;
	fighter.fallen = true;
	fighter.total_bekilled++;
	fighter.win_streak = 0;
	if(auto *role = dynamic_cast<Role *>(the<Scene>().findObj(fighter.player_id)))
		role->AIStop();

	// The current defeat is already counted, so the first one costs 5 seconds and the third one
	// 15. There is no upper limit.
	const double respawnSeconds = fighter.total_bekilled * RESPAWN_SECONDS_PER_DEATH;
	// The timer keeps the id instead of a pointer, because the role may have left the scene by
	// then. respawn looks it up again.
	the<Scene>().callLater(respawnSeconds, [this, id = fighter.player_id] { respawn(id); });
	sendScore(fighter);
}

// A statue or a lasting effect can also kill a player. No one is credited for that, but the player respawns as usual.
void Team3v3Logic::onRoleDied(Role &role)
{
	Fighter *fighter = findFighter(role.getInstID());
	// A player who was defeated by another player's hit is already marked as fallen, so the same
	// defeat isn't counted twice.
	if(fighter && !fighter->fallen)
		onFighterDefeated(*fighter);
}

void Team3v3Logic::respawn(ObjId id)
{
	constexpr double INVULNERABLE_SECONDS = 3;
	constexpr float SPAWN_Y = 100;
	if(Fighter *fighter = findFighter(id))
		fighter->fallen = false;
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(id));
	if(!role)
		return;
	role->resetState();
	role->hpRecover();
	role->invulnerable.ensureSecondsLeft(INVULNERABLE_SECONDS);

	// The timer can still fire after endGame. The role recovers its life then, but its AI must not
	// start again.
	if(over || !role->attachedData<Hosted>().mSyncWalkFlag)
		return; // the player's own client handles the rest of the respawn
	const bool isRed = role->side.camp == CampType::RED;
	const char *spawnKey = isRed ? "team_3v3_born_point_x_red" : "team_3v3_born_point_x_blue";
	role->setPosition(the<Registry>().get(spawnKey, 0), SPAWN_Y);
	role->interruptAndStand(); // also tells the clients the new position
	role->AIStart();
}

// ---------------------------------------------------------------- the end

void Team3v3Logic::endGame()
{
	// A destroyed flag and the message from the clients can both lead here, and only the first may
	// send a result.
	if(over)
		return;
	over = true;
	// Defeated roles are skipped, since their AI was stopped on defeat and respawn checks `over`
	// before it starts it again.
	for(Obj *role : the<Scene>().findObjsByType(ObjType::eRole))
		if(role->attr.hp > 0)
			role->brain->stop();

	FlagBattleHostResult result{.win_camp = uint8_t(determineWinner())};
	for(auto &[id, fighter] : fighters)
		result.result_items.push_back(fighter);
	sendToClients(result);
	ccinfo("game over, wincamp=%d", int(result.win_camp));
}

// Compares the destroyed objects first, then the life of the objects under attack, and then the kills.
int Team3v3Logic::determineWinner()
{
	// `attack_seq` grows with each loss, so the lower number wins. With red at 2 and blue at 3,
	// red has lost one object and blue two.
	const int redLosses = camp(CampType::RED).attack_seq, blueLosses = camp(CampType::BLUE).attack_seq;
	if(redLosses != blueLosses)
		return redLosses < blueLosses ? CampType::RED : CampType::BLUE;

	const Monster *redObj = findAttackableObj(CampType::RED), *blueObj = findAttackableObj(CampType::BLUE);
	// A camp without an attackable object counts as having no life left.
	const double redLife = redObj ? redObj->attr.hp : 0, blueLife = blueObj ? blueObj->attr.hp : 0;
	if(redLife != blueLife)
		return redLife > blueLife ? CampType::RED : CampType::BLUE;

	int redLead = 0; // kills of the red camp minus kills of the blue camp
	for(auto &[id, fighter] : fighters)
		redLead += fighter.camp == CampType::RED ? fighter.total_kill : -fighter.total_kill;
	// A tie goes to the red camp. With 4 red and 6 blue kills the lead is -2, and blue wins.
	return redLead >= 0 ? CampType::RED : CampType::BLUE;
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
	constexpr int FIRST_ID = 1001, ID_COUNT = 20; // the ids are used again and again
	constexpr float DROP_Y = 150;
	// The reference lets the new id be stored in the camp below. An empty id means that the place
	// is free, so a camp has at most one pick-up of each kind at a time.
	ObjId &dropId = camp(campType).drops[kind];
	const bool isStillThere = bool(dropId);
	if(isStillThere)
		return;
	if(!the<Registry>().getItem(positionKey))
		return ccwarn("no place for a pick-up: %s", positionKey);

	// The first drop gets 1001 and the 20th gets 1020, then the numbers start again at 1001.
	dropId = ObjId(FIRST_ID + dropCount % ID_COUNT);
	dropCount++;
	const auto item = DropItem::create({{kind, 1}});
	item->setInstID(dropId);
	item->setPosition(the<Registry>().get(positionKey, 0), DROP_Y);
	the<Scene>().objJoinScene(item);
	the<Scene>().authority->onItemDropped(*item);
}

void Team3v3Logic::onItemCollected(DropItem &item, Role *collector)
{
	const int kind = item.mTpltID;
	// This frees the place for the next round of dropItems, even if nobody picked up the item.
	for(Camp &camp : camps)
		if(camp.drops[kind] == item.getInstID()) {
			camp.drops[kind] = {};
			break;
		}

	if(!collector)
		return;
	if(kind == RewardType::eInBattleHpUp)
		collector->hpRecover();
	if(kind == RewardType::eInBattleForceUp) {
		collector->forceRecover();
		sendAttribute(*collector, BattleAttribute::force, collector->attr.force, collector->attr.forceLim);
	}
}

void Team3v3Logic::increaseAttackOfAllPlayers()
{
	for(Obj *role : the<Scene>().getAreaObjsByType(ObjType::eRole)) {
		const Fighter *fighter = findFighter(role->getInstID());
		if(!fighter)
			continue;
		role->attr.total_attack += fighter->add_attack_step;
		// Attack has no separate limit, so the new value is sent as both.
		sendAttribute(*role, BattleAttribute::total_attack, role->attr.total_attack, role->attr.total_attack);
	}
}
