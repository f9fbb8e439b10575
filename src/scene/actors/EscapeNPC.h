#pragma once
#include "battle/fighter/Obj.h"
#include "engine/TileMap.h"

struct MonsterRow;

// Somebody whom the player has to bring through the battle alive.
class EscapeNPC : public Obj {
public:
	static std::shared_ptr<EscapeNPC> create(int monId); // without a row: one of a single point of life
	EscapeNPC(int resId, const MonsterRow *row);

	void initSceneConfig(const TileMap::Object &placed);
	bool getOneForAll() const { return oneForAll; } // its death alone loses the battle
	Vec2 ptOrigPos; // where the map placed it

protected:
	void takeBlow(const Blow &blow) override;
	void death() override;

private:
	bool oneForAll = false;
};
