#pragma once
#include "ui/Screen.h"

class MainRole;
struct DATA_TASK_ITEM;

// What somebody in town has to say: his most urgent task, or how the day goes.
class NpcDialog : public Screen<NpcDialog> {
public:
	static constexpr const char *NAME = "NpcDialog";

	static void showDlg(int npc); // not while new functions are on their way to their places
	static void hideDlg(); // slides away; nothing when nobody speaks
	static bool isLeaving(); // nobody else can speak yet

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
	uint8_t status = 0; // of the task, as it is shown
	bool leaving = false;
};
