#pragma once

class Role;

// What a human figure wears, by the ids of the role's record; 0 for none. What it wore before goes.
struct Dress {
	int wing = 0, title = 0, jadeStones = 0, weapon = 0;
};
void dress(Role &figure, const Dress &what);
