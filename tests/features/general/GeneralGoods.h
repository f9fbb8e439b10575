#pragma once

// Generals, and the goods that improve them: Guan's spirits, which also recruit her, and books of experience.
constexpr int GUAN = 1, YAN = 2, LIU = 3;
constexpr int SPIRIT = 87010001, SCRAP = 87020001, BOOK = 87020002;
