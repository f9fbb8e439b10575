#pragma once
#include "core/Enums.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Layout.h"
#include "features/login/HeroStage.h"

// The screen on which a new role gets its career and its name.
class CreationUI : public Node {
public:
	CreationUI();
	void resizeStage();

	void chooseCareerSex(int career, int gender);
	void createRole();

private:
	void onBtnProfessionClicked(int button);
	void onCreateRoleButtonClicked();
	void onTouchRandomNameClicked();
	void onClickBacked();
	void updateNameAndPoetry(int career);
	void update_ability_by_career(int career);

	std::shared_ptr<Layout> layout;
	EditBox *name_box = nullptr;
	HeroStage *hero = nullptr;
	int mCareer = Career::eSpear, mSex = GenderType::Male;
	int careerButton = 0; // number of the chosen button
	int shownTemplate = 0; // id of the role template on display
	std::vector<Subscription> subscriptions;
};
