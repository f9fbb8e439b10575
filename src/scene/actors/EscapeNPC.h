#pragma once
#include "battle/fighter/Obj.h"
#include "engine/TileMap.h"

struct MonsterRow;

// An NPC whom the player has to escort through the battle alive.
class EscapeNPC : public Obj {
public:
	// If the monster table lacks this id, the NPC has a single point of life.
	static std::shared_ptr<EscapeNPC> create(int monId);
	EscapeNPC(int resId, const MonsterRow *row);

	void initSceneConfig(const TileMap::Object &placed);
	bool getOneForAll() const { return oneForAll; } // the battle is lost if this NPC dies, even if others live
	Vec2 ptOrigPos; // where the map placed the NPC

protected:
	void takeBlow(const Blow &blow) override;
	void death() override;

private:
	bool oneForAll = false;
};
