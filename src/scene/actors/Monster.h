#pragma once
#include "battle/fighter/Obj.h"

struct MonsterRow;

class Monster : public Obj {
public:
	static std::shared_ptr<Monster> create(int id); // null for an id without a row
	explicit Monster(const MonsterRow &row);

	const MonsterRow &row;
	int getMonsterType() const;
	int hurtSound() const override;

protected:
	void did(const Act &act) override;
};
