#pragma once
#include <optional>

class Story;
struct StoryStepRow;

// Runs the action of a story's step: a function with a row in one of the tables that StoryActionKit.h names. Returns
// the seconds until the next step, or nothing if the action ends the step itself by `story.getStepEndCallback()`.
std::optional<double> performStoryAction(Story &story, const StoryStepRow &step);
