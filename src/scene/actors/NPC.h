#pragma once
#include "battle/fighter/Obj.h"
#include <array>

struct DATA_TASK_ITEM;
struct NpcRow;

// An NPC in a town. A sign above his head shows whether he has a task for the player.
class NPC : public Obj {
public:
	static std::shared_ptr<NPC> create(int id);
	NPC(int id, int resId);

	const int id;
	const DATA_TASK_ITEM *getCurTask() const; // the task that the sign stands for; null for none
	void setMainRoleFindingPath(bool comes); // call with true when the hero sets out to talk to this NPC
	void showNpcDlg();
	bool isPointPickNPC(Vec2 point) const { return getBoundingBox().contains(point); }
	bool IsContainPoint(Vec2 point) const override; // also true for points on the sign above the head

	void step(double dt) override;

protected:
	void initAfterResLoaded() override;
	void onLeaveScene() override;

private:
	void updateNpcTaskState();
	void showConversationButton();
	void playNpcSound() const;

	std::array<std::shared_ptr<Node>, 3> marks; // the signs above the head, by TaskStatus
	Subscription taskSubscription;
	bool heroHere = false, heroComes = false;
};
