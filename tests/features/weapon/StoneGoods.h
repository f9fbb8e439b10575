#pragma once

// The stones of the career's weapon. A feed stone can only be swallowed by others.
constexpr int DRAGON = 86010101, TIGER = 86010102, BIRD = 86010103, TORTOISE = 86010104, SUN = 86010201,
			  FEED = 86019001;
constexpr int SHARD = 91220001; // the material for strengthening and forging the weapon
