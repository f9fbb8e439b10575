#pragma once
#include "engine/Label.h"

// A number of painted digits: the frames `prefix` + digit + ".png". Its place is the left middle of the first one.
std::shared_ptr<Node> getArtNum(const std::string &prefix, int64_t number);

// The same round the middle of its place, closer; several digits are smaller than a single one.
std::shared_ptr<Node> getCentredArtNum(const std::string &prefix, int64_t number);

// The same for a place in a ranking: a medal for the first three. Null when that is missing.
std::shared_ptr<Node> getRankArtNum(int rank);

// Lets a label count up to a number within a second.
void animateNum(Label &label, double to, std::function<void()> done = {});
