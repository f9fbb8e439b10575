#include "battle/skill/Damage.h"
#include <cmath>

namespace {
constexpr double RATE_UNIT = 10000; // rates are given in units of 1/10000

// Converts the difference between two opposed rates, such as dodge and hit, into a chance in units of 1/10000. Large
// differences count less.
double calcChance(double difference)
{
	if(difference < 0)
		return 0;
	if(difference < 1000)
		return difference;
	if(difference < 2000)
		return 300 + 0.7 * difference;
	if(difference < 3000)
		return 900 + 0.4 * difference;
	return 1800 + 0.1 * difference;
}

struct Kind {
	HitType::Value type;
	double chance, damageFactor;
};

Kind rollKind(const BattleAttr &attacker, const BattleAttr &target, RandomSource &random)
{
	constexpr double BASE_RATE = 500; // for a critical hit or a block, if the opposed rates are equal
	const Kind specialKinds[] = {
		{HitType::eDodge, calcChance(target.dodge - attacker.hit), 0},
		{HitType::eCrit, calcChance(attacker.crit - target.tenacity + BASE_RATE), 2},
		{HitType::eBlock, calcChance(target.block - attacker.accuracy + BASE_RATE), 0.5},
	};
	double remaining = random.fromOneTo(RATE_UNIT);
	for(auto &kind : specialKinds) {
		remaining -= kind.chance;
		if(remaining <= 0)
			return kind;
	}
	return {HitType::eNormal, RATE_UNIT, 1};
}

double calcBaseDamage(const BattleAttr &attacker, const BattleAttr &target)
{
	const double attack = attacker.total_attack + attacker.ap;
	const bool isMuchWeaker = attack < 1.2 * target.total_defence;
	if(isMuchWeaker)
		return attack / 6;
	return attacker.total_attack + std::min(0.0, attacker.ap - target.total_defence);
}
}

Hit rollHit(const BattleAttr &attacker, const BattleAttr &target, const AttackPower &power, RandomSource &random)
{
	const Kind kind = rollKind(attacker, target, random);
	if(kind.type == HitType::eDodge)
		return {kind.type, 0};

	const double rateFactor = (1 - target.blessing / RATE_UNIT) * (1 + attacker.cursing / RATE_UNIT);
	const double levelFactor = 1 + power.level / 120.0;
	const double randomFactor = 0.9 + 0.2 * random.zeroToOne();
	const double damage =
		calcBaseDamage(attacker, target) * kind.damageFactor * power.factor * (rateFactor * levelFactor) +
		power.flat * power.level;
	return {kind.type, std::max(1.0, std::floor(damage * randomFactor))};
}
