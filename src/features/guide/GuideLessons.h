#pragma once
#include <memory>
#include <set>

struct GuideStep;

// What some steps do besides pointing at a control, as long as the answer is held. `used`: nobody needs to tap it.
std::shared_ptr<void> teach(int guide, int number, const GuideStep &step, bool &used);

// Whether the player did what is taught in a fight, by what he has pressed there: buttons have no tap of their own.
bool didIt(int guide, int number, const std::set<int> &input);
