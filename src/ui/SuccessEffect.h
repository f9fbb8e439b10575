#pragma once

// Plays over everything, once, that something has succeeded: "shengji_success", "activate_success" ...
void playSuccess(const char *movement);
