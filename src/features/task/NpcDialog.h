#pragma once
#include "ui/Screen.h"

class MainRole;
struct DATA_TASK_ITEM;

// The dialog of an NPC in town: the NPC's most urgent task, or small talk.
class NpcDialog : public Screen<NpcDialog> {
public:
	static constexpr const char *NAME = "NpcDialog";

	static void showDlg(int npc); // does nothing while new functions are being presented
	static void hideDlg(); // slides out; does nothing without an open dialog
	static bool isLeaving(); // still sliding out, so that no other NPC dialog can open

	explicit NpcDialog(int npc) : npc(npc) {}
	void initUI() override;

	void acceptTask();
	void deliverTask();
	void continueTask();

private:
	int chooseTask() const;
	void showTask();
	void follow();
	void slide(bool in, std::function<void()> done);
	void accepted(const DATA_TASK_ITEM &task);

	const int npc;
	int task = 0;
	uint8_t status = 0; // the task's status as shown
	bool leaving = false;
};
