#pragma once

class DialogUI;

// Shows what the next attempt costs, and its chance of success. The player pays coins, and either strategy points or
// gold. The labels are empty if the formation is complete.
void showFormPrices(const DialogUI &screen, int form);
