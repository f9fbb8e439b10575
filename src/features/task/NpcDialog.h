#pragma once
#include "ui/Screen.h"

class MainRole;
struct DATA_TASK_ITEM;

// The dialog of an NPC in town: the NPC's most urgent task, or small talk.
class NpcDialog : public Screen<NpcDialog> {
public:
	static constexpr const char *NAME = "NpcDialog";

	static void showDlg(int npcId); // does nothing while new functions are being presented
	static void hideDlg(); // slides the dialog out; does nothing if it isn't open
	static bool isClosing(); // whether the dialog is still sliding out, so that it can't be opened again yet

	explicit NpcDialog(int npcId) : npcId(npcId) {}
	void initUI() override;

	void acceptTask();
	void deliverTask();
	void continueTask();

private:
	int findTaskToShow() const;
	void showTask();
	void replaceOutdatedTask();
	void playSlide(bool isOpening, std::function<void()> onDone);
	void onTaskAccepted(const DATA_TASK_ITEM &task);

	const int npcId;
	int taskId = 0;
	uint8_t shownStatus = 0; // a TaskStatus; 0 if no task is shown
	bool hasStartedClosing = false;
};
