#pragma once

// What waits for the hero when he comes to a town: guides, news, and the path of his task.
void arriveInTown(bool firstTime);
