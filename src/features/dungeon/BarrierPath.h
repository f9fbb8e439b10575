#pragma once

// Both functions lead the hero to the portal to the campaign, and make the chapter map open at the barrier. For an
// elite barrier, they open its screen instead. They only work in a town.
void findPathToBarrier(int barrier); // for the barrier's goods; the server must have sent its state
void leadPlayerToBarrier(int barrier); // for a task
