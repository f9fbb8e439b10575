#pragma once
#include "engine/Label.h"

// A number made of digit images, the frames `prefix` + digit + ".png". Positioned by the middle of its left edge.
std::shared_ptr<Node> getArtNum(const std::string &prefix, int64_t number);

// Like getArtNum, but centred on its position and with less space between the digits. Numbers with several digits are
// drawn smaller.
std::shared_ptr<Node> createCentredDigitImages(const std::string &prefix, int64_t number);

// The picture for a place in a ranking: a medal for the first three, a number for all others. Null if the medal's image
// is missing.
std::shared_ptr<Node> getRankArtNum(int rank);

// Counts a label up from 0 to a number within a second.
void animateNum(Label &label, double number, std::function<void()> onDone = {});
