#pragma once
#include <optional>

class Story;
struct StoryStepRow;

// What a step of a story does: a function and a row of the table in the .cpp. It returns the seconds until the next
// step, or nothing when it ends the step itself, by `story.whenDone()`.
std::optional<double> performStoryAction(Story &story, const StoryStepRow &step);
