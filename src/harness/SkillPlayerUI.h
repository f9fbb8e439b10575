#pragma once
#include "engine/Stage.h"
#include <optional>

class Armature;
class Obj;

// Shows the hero's movements and the ranges of his skills, as commands ask for them: "play hit1", "progress 12",
// "draw_rect 1,0,0,-30,200,60". It takes them from the standard input.
class SkillPlayerUI : public Node {
public:
	static std::shared_ptr<Stage> create();
	SkillPlayerUI();

protected:
	void entered() override;

private:
	using Words = std::vector<std::string>;

	void createMon();
	void registerCommands();
	void readCommands();
	Armature *animation() const; // null until it has loaded
	void progress(int frame) const;
	void drawRectRange(const Words &words);

	std::shared_ptr<Obj> mon;
	Node *rectContainer = nullptr, *rect = nullptr;
	std::string typed; // of a line that isn't complete
};
