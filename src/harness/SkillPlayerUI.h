#pragma once
#include "engine/Stage.h"
#include <optional>

class Armature;
class Obj;

// Shows the hero's animations and the ranges of his skills. It reads commands from standard input: "play hit1",
// "progress 12", "draw_rect 1,0,0,-30,200,60".
class SkillPlayerUI : public Node {
public:
	static std::shared_ptr<Stage> create();
	SkillPlayerUI();

protected:
	void onEnterStage() override;

private:
	using Words = std::vector<std::string>;

	void createMon();
	void registerCommands();
	void readCommands();
	Armature *figure() const; // null until the figure is loaded
	void progress(int frame) const;
	void drawRectRange(const Words &words);

	std::shared_ptr<Obj> mon;
	Node *rectContainer = nullptr, *rect = nullptr;
	std::string unreadInput; // an incomplete line
};
