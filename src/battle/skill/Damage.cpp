#include "battle/skill/Damage.h"
#include <cmath>

namespace {
constexpr double WHOLE = 10000; // rates are given in units of 1/10000

// Converts the difference between two opposed rates, such as dodge and hit, into a chance in units of 1/10000. Large
// differences count less.
double weight(double lead)
{
	if(lead < 0)
		return 0;
	if(lead < 1000)
		return lead;
	if(lead < 2000)
		return 300 + 0.7 * lead;
	if(lead < 3000)
		return 900 + 0.4 * lead;
	return 1800 + 0.1 * lead;
}

struct Kind {
	HitType::Value type;
	double weight, factor;
};

Kind rollKind(const BattleAttr &attacker, const BattleAttr &target, RandomSource &chance)
{
	constexpr double HEAD_START = 500;
	const Kind kinds[] = {
		{HitType::eDodge, weight(target.dodge - attacker.hit), 0},
		{HitType::eCrit, weight(attacker.crit - target.tenacity + HEAD_START), 2},
		{HitType::eBlock, weight(target.block - attacker.accuracy + HEAD_START), 0.5},
		{HitType::eNormal, WHOLE, 1}, // gets the remaining chance
	};
	double left = chance.fromOneTo(WHOLE);
	for(auto &kind : kinds)
		if((left -= kind.weight) <= 0)
			return kind;
	return kinds[3];
}

double baseDamage(const BattleAttr &attacker, const BattleAttr &target)
{
	const double reach = attacker.total_attack + attacker.ap;
	if(reach < 1.2 * target.total_defence)
		return reach / 6;
	return attacker.total_attack + std::min(0.0, attacker.ap - target.total_defence);
}
}

Hit rollHit(const BattleAttr &attacker, const BattleAttr &target, const AttackPower &power, RandomSource &random)
{
	const Kind kind = rollKind(attacker, target, random);
	if(kind.type == HitType::eDodge)
		return {kind.type, 0};
	const double shares = (1 - target.blessing / WHOLE) * (1 + attacker.cursing / WHOLE) * (1 + power.level / 120.0);
	const double spread = 0.9 + 0.2 * random.zeroToOne();
	const double damage = baseDamage(attacker, target) * kind.factor * power.factor * shares + power.flat * power.level;
	return {kind.type, std::max(1.0, std::floor(damage * spread))};
}
