#pragma once
#include "features/camp/CampFigure.h"
#include "net/messages/pt_45.h"
#include "ui/Screen.h"
#include <map>

class CampPlace;
class TileMap;

// The barracks: visitors in the yard, and the fields and stables where they work.
class CampUI : public Screen<CampUI> {
public:
	static constexpr const char *NAME = "CampUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	Node *findTutorialTarget(const std::string &target) override;

	// These functions do nothing while the screen isn't open.
	static void incomeEffect(int coin);
	// Starts the effect and calls `onDone` at once.
	static void showFacilityActivateSuccessEffect(FacilityType::Value type, int id,
												  const std::function<void()> &onDone);

private:
	void createMap();
	void addMapEffects(const TileMap &map);
	void createPlaces();
	void readVisitorSpots(const TileMap &map);
	void subscribeToCampEvents();
	void showFacilities();
	void showHeader();
	void showExperience();
	void showNpcs();
	void showNpcSigns();
	void showCampWarStatus();
	std::shared_ptr<CampFigure> addFigure(int resId, Vec2 position, std::function<void()> onTapped);
	void addVisitor(const DATA_CAMP_VISITOR &visitor, bool walksIn);
	std::shared_ptr<CampFigure> takeVisitorFigure(int visitorId);
	void onVisitorTapped(int visitorId);
	void onVisitorAssigned(const BarracksVisitorLeft &reply);
	static void startWork(CampPlace &place, FacilityType::Value type, int facilityId);
	void sendVisitorAway(int visitorId, Vec2 destination, std::function<void()> onArrived = {});
	void askToBuyVisitors();
	CampPlace *findPlace(int type, int id) const;

	std::map<int, std::shared_ptr<CampFigure>> visitorFigures; // by visitor id
	std::map<int, std::shared_ptr<CampFigure>> npcs; // by their column in the first row
	std::map<std::pair<int, int>, CampPlace *> places; // fields and stables, by type and id
	std::vector<Vec2> spots; // places for figures, three in a row; NPCs stand in the first row
	VisitorSpots yard; // the rows after the first one
};
