#pragma once

// Ids of the events' templates: rows of base_off_act_template.ini.
namespace ActivityKind {
enum Value : int {
	firstRecharge = 1,
	rechargeSteps = 2,
	powerSteps = 4,
	loginDays = 5,
	fund = 7,
	levelSteps = 8,
	lampsWithDraws = 9,
	drawRanks = 10,
	rechargeRanks = 12,
	largeRecharges = 14,
	guildLevels = 15,
	boxHunt = 16,
	smallRecharges = 17,
	riverLamps = 18,
	limitedSale = 20,
	dailyTasks = 22,
	wishingPool = 23,
	oneYuan = 24,
	tenYuan = 25,
	drawSteps = 26,
	monthCard = 27,
	halberd = 28,
	rebate = 29,
	mountsAndDraws = 30,
	mounts = 31,
	roulette = 32,
	sale = 33,
	lanterns = 34,
	magpieBridge = 35,
	sevenDays = 36,
	powerRanks = 37,
	savedRecharges = 38,
	cheapDraws = 39,
	oldGoods = 40,
	merchant = 41,
	fingerGuess = 42,
	todaysRecharge = 43,
	todaysSpending = 44,
	rechargeRanksOfAll = 45, // ranking of players on several game servers
	multiplier = 47,
	todaysDraws = 48,
	todaysMerchant = 49,
	drawsOfEachKind = 50,
	rechargePoints = 51,
	todaysGlow = 52,
	jade = 53,
	mergedFirstRecharge = 101, // from here on: events for game servers that were merged
	mergedRechargeSteps = 102,
	mergedRebate = 104,
	mergedDraws = 106,
	mergedLoginDays = 107,
	mergedSale = 109,
	mergedRechargeGifts = 110
};
}

// What a page shows below the event's description. The event's template contains this number as `act_type`.
namespace PageKind {
enum Value : int { progress = 2, ranking, ownNumber, draws, composing };
}
