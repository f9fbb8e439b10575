#pragma once

class ActivityPage;
class ActivityPoster;
struct ActivityRow;

// Fills an event's page: by its template, or by its PageKind if the template has no page of its own.
void showActivityPage(ActivityPage &page);
void showStandingOffer(ActivityPoster &page, const ActivityRow &offer);
void showSlotLottery(ActivityPoster &page);
void showPrizeBoard(ActivityPoster &page);

// Pages of a template.
void showFirstRecharge(ActivityPage &page);
void showFund(ActivityPage &page);
void showBoxHunt(ActivityPage &page);
void showRiverLamps(ActivityPage &page);
void showMonthCard(ActivityPage &page);

// Pages of a PageKind, shown below the event's description.
void showProgress(ActivityPage &page);
void showRanking(ActivityPage &page);
void showOwnNumber(ActivityPage &page);
void showDraws(ActivityPage &page);
void showComposing(ActivityPage &page);
