#pragma once

class ActivityPage;
class TitledPage;
struct ActivityRow;

// Fills an event's page: by its template, or by its PageKind if the template has no page of its own.
void showActivityPage(ActivityPage &page);
void showStandingOffer(TitledPage &page, const ActivityRow &offer);
void showSlotLottery(TitledPage &page);
void showPrizeBoard(TitledPage &page);

// Pages of a template.
void showFirstRecharge(ActivityPage &page);
void showFund(ActivityPage &page);
void showBoxHunt(ActivityPage &page);
void showRiverLamps(ActivityPage &page);
void showMonthCard(ActivityPage &page);

// Pages of a PageKind, shown below the event's description.
void showProgressTiers(ActivityPage &page);
void showRanking(ActivityPage &page);
void showPlayerTotal(ActivityPage &page);
void showDrawTiers(ActivityPage &page);
void showStoneTiers(ActivityPage &page);
