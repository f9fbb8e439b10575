#pragma once

// Shows how much combat power the hero has gained. Does nothing for 0 or less.
void show_power_up_animation(int gain);
