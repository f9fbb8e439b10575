#pragma once
#include "core/TimeLeft.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_13.h"

// The kinds of draws, with their numbers in messages. Breeze draws cost coins, all others gold. A draw of ten follows
// the single draw from the same pool.
enum class DrawKind : uint8_t { breeze = 1, breeze10, golden, golden10, secret, second = 13, second10 };

inline bool isGoldenDraw(DrawKind kind)
{
	return kind == DrawKind::golden || kind == DrawKind::golden10 || kind == DrawKind::second ||
		   kind == DrawKind::second10;
}
inline bool isSingleDraw(DrawKind kind)
{
	return kind == DrawKind::breeze || kind == DrawKind::golden || kind == DrawKind::second;
}
inline bool isTenDraw(DrawKind kind)
{
	return !isSingleDraw(kind) && kind != DrawKind::secret;
}

// The result of a draw. A new sacred weapon is activated at once. A sacred weapon that the player already has is
// converted into spirits, the material of that weapon.
struct DrawResult {
	DrawKind kind;
	std::vector<DATA_REWARD_ITEM> goods;
	std::vector<int> newWeapons; // ids of the new sacred weapons
	std::vector<DATA_ALREADY_ACTIVE_ITEM> converted;
};

// The lottery. The server decides what a draw costs, whether it is free and what it yields.
class DrawController {
public:
	void start();

	void requestDrawInfo();
	void requestSecret();
	void draw(DrawKind kind);

	const LotteryState &getDrawInfo() const { return info; }
	const SecretLotteryPrizes &getSecretInfo() const { return secret; }
	const TimeLeft &getTimeToFreeDraw(DrawKind pool) const; // `pool`: the kind of a single draw

private:
	void onDrawInfo(const LotteryState &reply);
	template <class Reply> void onDrawn(PendingRequests<DrawKind> &requests, const Reply &reply, DrawResult result);

	LotteryState info;
	SecretLotteryPrizes secret;
	TimeLeft breeze, golden, second;
	// The kinds of the requested draws. The replies don't contain them.
	PendingRequests<DrawKind> pendingPoolDraws, pendingSecretDraws;
};
