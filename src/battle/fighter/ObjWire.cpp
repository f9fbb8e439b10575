// Obj: conversion of its values for messages.
#include "battle/fighter/Obj.h"
#include "net/messages/pt_12.h"

namespace {
// Copies a fighter's values into a battle message and back. Both directions go through this one
// table of member pointers, so an attribute listed here is sent, and also received unless its row
// says false. Life, its limit and the power are copied separately.
constexpr struct {
	double BattleAttr::*attribute;
	int DATA_BATTLE_ATTR::*messageField;
	bool isReceived = true; // false: sent, but never taken from a message
} SENT_FIELDS[] = {
	{&BattleAttr::force, &DATA_BATTLE_ATTR::force},
	{&BattleAttr::forceLim, &DATA_BATTLE_ATTR::forceLim},
	{&BattleAttr::ext_attack, &DATA_BATTLE_ATTR::ext_attack, false},
	{&BattleAttr::int_attack, &DATA_BATTLE_ATTR::int_attack, false},
	{&BattleAttr::total_defence, &DATA_BATTLE_ATTR::total_defence},
	{&BattleAttr::int_defence, &DATA_BATTLE_ATTR::int_defence, false},
	{&BattleAttr::hit, &DATA_BATTLE_ATTR::hit},
	{&BattleAttr::dodge, &DATA_BATTLE_ATTR::dodge},
	{&BattleAttr::crit, &DATA_BATTLE_ATTR::crit},
	{&BattleAttr::tenacity, &DATA_BATTLE_ATTR::tenacity},
	{&BattleAttr::ap, &DATA_BATTLE_ATTR::ap},
	{&BattleAttr::block, &DATA_BATTLE_ATTR::block},
	{&BattleAttr::blessing, &DATA_BATTLE_ATTR::blessing},
	{&BattleAttr::total_attack, &DATA_BATTLE_ATTR::total_attack},
	{&BattleAttr::accuracy, &DATA_BATTLE_ATTR::accuracy},
	{&BattleAttr::cursing, &DATA_BATTLE_ATTR::cursing},
};
}

DATA_BATTLE_ATTR Obj::get_data_battle_attr() const
{
	DATA_BATTLE_ATTR data;
	// A life of 0.2 is sent as 1, and 12.3 as 13.
	data.hp = std::ceil(attr.hp); // a fraction of a point still counts as alive
	data.hpLim = attr.hpLim;
	data.power = power;
	for(auto &field : SENT_FIELDS)
		data.*field.messageField = attr.*field.attribute;
	return data;
}

void Obj::apply_data_battle_attr(const DATA_BATTLE_ATTR &data)
{
	// Replaces the local life, including any fraction that was rounded up for sending.
	attr.hp = data.hp;
	attr.hpLim = data.hpLim;
	power = data.power;
	// Attributes that are only sent keep their local values, whatever the message contains.
	for(auto &field : SENT_FIELDS)
		if(field.isReceived)
			attr.*field.attribute = data.*field.messageField;
}
