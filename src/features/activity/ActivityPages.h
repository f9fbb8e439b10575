#pragma once

class ActivityPage;
class TitledPage;
struct ActivityRow;

// Fills an event's page: by its template, or by its PageKind if the template has no page of its own.
void showActivityPage(ActivityPage &page);
void showOfferDescription(TitledPage &page, const ActivityRow &offer);
void showSlotLottery(TitledPage &page);
void showPrizeBoard(TitledPage &page);

// Fill the pages of single kinds of events (ActivityKind).
void showFirstRecharge(ActivityPage &page);
void showFund(ActivityPage &page);
void showBoxHunt(ActivityPage &page);
void showRiverLamps(ActivityPage &page);
void showMonthCard(ActivityPage &page);

// Fill the pages of all other events. The event's PageKind decides which function is used.
void showProgressRewardTiers(ActivityPage &page);
void showRanking(ActivityPage &page);
void showPlayerCounter(ActivityPage &page);
void showDrawRewardTiers(ActivityPage &page);
void showStoneComposingRewardTiers(ActivityPage &page);
