#pragma once
#include "config/tables/StoryCfg.h"
#include "engine/Layout.h"

class Sprite;

// Somebody speaks in a story: his picture, his name and what he says, a line at each tap. It removes itself.
class StoryDialog : public Node {
public:
	StoryDialog(const StoryStepRow &what, std::function<void()> over);

private:
	void showSpeaker();
	void next();
	void close();

	const StoryStepRow &what;
	std::function<void()> over;
	std::shared_ptr<Layout> form;
	std::shared_ptr<Sprite> portrait;
	float inward = 0; // how far it slides in
	size_t line = 0;
};
