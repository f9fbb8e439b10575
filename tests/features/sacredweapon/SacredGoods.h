#pragma once

// Sacred weapons, the spirits that awaken them and give them stars, and the materials that raise their level.
constexpr int BELL = 30901, PESTLE = 30902, MIRROR = 30903, BELL_SPIRIT = 89020001, PESTLE_SPIRIT = 89020002,
			  MIRROR_SPIRIT = 89020003;
constexpr int BELL_PRIZE = 89010001; // the bell itself, as a prize of draws
constexpr int WICK = 89030101, COPPER = 89030102, LASTING_WICK = 89030201, SHADOW_COPPER = 89030202;
