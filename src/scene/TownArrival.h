#pragma once

// Starts what is due when the hero arrives in a town: guides, news, and the path to his task.
void onTownEntered(bool firstTime);
