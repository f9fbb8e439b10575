#pragma once
#include "features/target/TargetTitles.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The tracker passes this to TaskUI to have its task selected.
struct FindPathWish {};

// All tasks: those of NPCs, daily tasks and growth targets. Each has its requirement and rewards, and a button that
// leads to the place where the player can fulfil it.
class TaskUI : public Screen<TaskUI> {
public:
	static constexpr const char *NAME = "TaskUI";
	explicit TaskUI(const ScreenArg &arg = {}) : arg(arg) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	enum Page { TASKS = 1, EVERYDAY, TARGETS };
	struct DetailNodes;
	static const DetailNodes TASK_NODES, EVERYDAY_NODES;
	void initNpcTasks();
	void showTask(const DATA_TASK_ITEM &task);
	void initEverydayTasks();
	void fillEverydayTasks();
	void showEverydayTask(const DATA_EVERYDAY_TASK_ITEM &task);
	void onEverydayTaskMenuItem();
	void initTargets();
	void showTarget(const Target &target);
	void clearDetails(const DetailNodes &detailNodes);
	void showDetails(const DetailNodes &detailNodes, const std::string &name, const std::string &desc,
					 int finishedCount, int requiredCount);
	void defaultSelectTab(); // as the caller of the screen wishes
	void selectTab(); // the first page on which the player can do something
	void selectNpcTask(int position);

	const ScreenArg arg;
	Tab tabs;
	List<DATA_TASK_ITEM> *tasks = nullptr;
	List<DATA_EVERYDAY_TASK_ITEM> *everyday = nullptr;
	int selectedTask = 0;
	std::optional<DATA_EVERYDAY_TASK_ITEM> selectedEverydayTask;
	std::optional<TargetTitles> targets;
	std::optional<Target> selectedTarget;
};
