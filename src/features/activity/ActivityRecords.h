#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_13.h"

// Readable names for the messages of the server's events. Requests are sent directly, and the ActivityController keeps
// the latest replies:
//
//	the<GameSocket>().send(MakeWish{.type = 1});
//	the<ActivityController>().latestReply<WishingPool>().tools_num

// Messages for the list of the activity centre. It contains events with a template (Activity), two draws for new
// players, and permanent offers.

struct Activity : DATA_ACT_INFO {
	TimeLeft waitingTime; // time until the event can be played again
};
using ActivityTier = DATA_LEVEL_REWARD_INFO;
using AskActivities = CCMD13400;
using ActivityList = SCMD13400;
using AskSlotLottery = CCMD13054;
using SlotLottery = SCMD13054;
using DrawSlot = CCMD13055;
using SlotDrawn = SCMD13055;
using AskPrizeBoard = CCMD13050;
using PrizeBoard = SCMD13050; // stored by the RewardController
using DrawPrize = CCMD13051;
using PrizeDrawn = SCMD13051;
using AskStandingOffers = CCMD13056;
using StandingOffers = SCMD13056;

// Messages of the pages in the activity centre.
using BuyFund = CCMD13402;
using HuntBoxes = CCMD13403;
using EndRest = CCMD13404;
using AskRankRewards = CCMD13406;
using RankRewards = SCMD13406;
using FloatLamp = CCMD13410;
using LampFloated = SCMD13410;
using TakeLampGift = CCMD13411;
using LampGift = SCMD13411;
using AskActivityRank = CCMD13412;
using ActivityRank = SCMD13412;
using TradeOldGoods = CCMD13437;
using AskActivityDrops = CCMD13438;
using ActivityDrops = SCMD13438;

// Events with a screen of their own. The server sends the ...Open messages without being asked.
using SmallRechargeOpen = SCMD13408;
using AskSmallRecharge = CCMD13407;
using SmallRecharge = SCMD13407;

using LimitedSaleOpen = SCMD13416;
using AskLimitedSale = CCMD13413;
using LimitedSale = SCMD13413;
using ChangeLimitedRecharge = CCMD13414;
using LimitedRecharge = SCMD13414;
using BuyLimitedOffer = CCMD13415;
using LimitedOfferBought = SCMD13415;

using WishingPoolOpen = SCMD13420;
using AskWishingPool = CCMD13417;
using WishingPool = SCMD13417;
using MakeWish = CCMD13418;
using WishMade = SCMD13418;
using ChangeWishes = CCMD13419;
using WishesChanged = SCMD13419;
using BuyWishingTools = CCMD13421;
using WishingToolsBought = SCMD13421;

using SmallGifts = SCMD13423; // tells which of the next two events are open
using AskOneYuanGift = CCMD13424;
using OneYuanGift = SCMD13424;
using AskTenYuanGift = CCMD13425;
using TenYuanGift = SCMD13425;
using LeaveQQNumber = CCMD13426;
using QQNumberLeft = SCMD13426;

using HalberdOpen = SCMD13429;
using AskHalberd = CCMD13427;
using Halberd = SCMD13427;
using GuessShot = CCMD13428;
using HalberdShot = SCMD13428;

using RouletteOpen = SCMD13430;
using AskRoulette = CCMD13431;
using Roulette = SCMD13431;
using TurnRoulette = CCMD13432;
using RouletteTurned = SCMD13432;

using MultiplierOpen = SCMD13447;
using AskMultiplier = CCMD13448;
using Multiplier = SCMD13448;
using TurnMultiplier = CCMD13449;
using MultiplierTurned = SCMD13449;
using MultiplierLost = SCMD13450; // sent on a new day, or when the event ends

using DoubleSevenOpen = SCMD13433;
using AskDoubleSeven = CCMD13434;
using DoubleSeven = SCMD13434;
using SubmitLantern = CCMD13435;
using LanternSubmitted = SCMD13435;

using FingerGuessOpen = SCMD13439;
using EnterFingerGuess = CCMD13440;
using FingerGuess = SCMD13440;
using LeaveFingerGuess = CCMD13441;
using FindOpponent = CCMD13442;
using OpponentSought = SCMD13442;
using OpponentFound = SCMD13443;
using ShowHand = CCMD13444;
using HandShown = SCMD13444;
using HandsCompared = SCMD13445;
