#pragma once
#include "battle/fighter/Obj.h"

struct NpcRow;
struct TaskRow;

// Somebody who stands in a town, and may have a task for the player.
class NPC : public Obj {
public:
	static std::shared_ptr<NPC> create(int id);
	NPC(int id, int resId);

	const int id;
	void setMainRoleFindingPath(bool) {} // the hero comes to talk
	void showNpcDlg() {}
};
