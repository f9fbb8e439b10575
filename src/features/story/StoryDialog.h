#pragma once
#include "config/tables/StoryCfg.h"
#include "engine/Layout.h"

class Sprite;

// Somebody speaks in a story: portrait, name and text, with a new line at each tap. Removes itself after the last line.
class StoryDialog : public Node {
public:
	StoryDialog(const StoryStepRow &step, std::function<void()> onEnded);

private:
	void showSpeaker();
	void showNextLine();
	void closeDialog();

	const StoryStepRow &step;
	std::function<void()> onEnded;
	std::shared_ptr<Layout> form;
	std::shared_ptr<Sprite> portrait;
	float inward = 0; // how far the portrait slides in
	size_t nextLine = 0;
};
