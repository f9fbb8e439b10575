#pragma once

// Tells the shell which controllers there are, in the order in which they hear messages.
void fillStartList();
