// Obj: conversion of its values for messages.
#include "battle/fighter/Obj.h"
#include "net/messages/pt_12.h"

namespace {
constexpr struct {
	double BattleAttr::*own;
	int DATA_BATTLE_ATTR::*told;
	bool obeyed = true; // false: sent, but never taken from a message
} TOLD_FIELDS[] = {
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
	DATA_BATTLE_ATTR told;
	told.hp = std::ceil(attr.hp); // a fraction of a point still counts as alive
	told.hpLim = attr.hpLim;
	told.power = power;
	for(auto &it : TOLD_FIELDS)
		told.*it.told = attr.*it.own;
	return told;
}

void Obj::apply_data_battle_attr(const DATA_BATTLE_ATTR &data)
{
	attr.hp = data.hp;
	attr.hpLim = data.hpLim;
	power = data.power;
	for(auto &it : TOLD_FIELDS)
		if(it.obeyed)
			attr.*it.own = data.*it.told;
}
