#pragma once

class ActivityPage;
class ActivityPoster;
struct ActivityRow;

// Fills an event's page: by its template or, where that has no page of its own, by its kind.
void showActivityPage(ActivityPage &page);
void showStandingOffer(ActivityPoster &page, const ActivityRow &offer);
void showSlotLottery(ActivityPoster &page);
void showPrizeBoard(ActivityPoster &page);

// Of a template.
void showFirstRecharge(ActivityPage &page);
void showFund(ActivityPage &page);
void showBoxHunt(ActivityPage &page);
void showRiverLamps(ActivityPage &page);
void showMonthCard(ActivityPage &page);

// Of a kind, below what the event is about.
void showProgress(ActivityPage &page);
void showRanking(ActivityPage &page);
void showOwnNumber(ActivityPage &page);
void showDraws(ActivityPage &page);
void showComposing(ActivityPage &page);
