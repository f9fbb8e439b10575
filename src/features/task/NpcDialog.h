#pragma once
#include "ui/Screen.h"

class MainRole;
struct DATA_TASK_ITEM;

// The dialog of an NPC in town: the NPC's most urgent task, or small talk.
class NpcDialog : public Screen<NpcDialog> {
public:
	static constexpr const char *NAME = "NpcDialog";

	static void showDlg(int npc); // does nothing while new functions are being presented
	static void hideDlg(); // slides the dialog out; does nothing if it isn't open
	static bool isLeaving(); // whether the dialog is still sliding out, so that it can't be opened again yet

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
	uint8_t status = 0; // the status that the dialog shows for the task
	bool leaving = false;
};
