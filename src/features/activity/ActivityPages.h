#pragma once

class ActivityPage;
class ActivityPoster;
struct ActivityRow;

// Fills an event's page: by its template or, where that has no page of its own, by its kind.
void showActivityPage(ActivityPage &page);
void showStandingOffer(ActivityPoster &page, const ActivityRow &offer);

// Of a template.
void showFund(ActivityPage &page);

// Of a kind, below what the event is about.
void showProgress(ActivityPage &page);
void showOwnNumber(ActivityPage &page);
void showDraws(ActivityPage &page);
void showComposing(ActivityPage &page);
