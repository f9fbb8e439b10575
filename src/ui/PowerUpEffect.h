#pragma once

// Plays what the hero's fighting power has gained; a gain of 0 or less shows nothing.
void show_power_up_animation(int gain);
