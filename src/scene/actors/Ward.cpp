#include "scene/actors/Ward.h"
#include "engine/Gauge.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"

Node &showLife(Obj &whose, const std::string &frame, float over)
{
	const auto bar = std::make_shared<Node>();
	bar->addNew<Sprite>(frame + "di.png");
	auto &life = bar->addNew<Gauge>(frame + ".png");
	bar->setY(whose.getResourceHeight() + over);
	bar->everyFrame([&whose, &life](double) {
		life.setPercent(whose.attr.hpLim > 0 ? 100 * whose.attr.hp / whose.attr.hpLim : 100);
	});
	whose.sayNode().addExtraChild(bar);
	return *bar;
}

void makeWard(AssistNPC &it, float over)
{
	it.superBodyOverride = true;
	it.setInfoNodeVisible(false); // hides the bar that every general has, since a ward gets a larger one
	showLife(it, "commonnew_hongtiao", over);
}

AssistNPC *findWard(int resId)
{
	AssistNPC *ward = nullptr;
	for(Obj *ally : the<Scene>().findObjsByType(ObjType::eAssistNPC))
		if(ally->mResId == resId)
			ward = dynamic_cast<AssistNPC *>(ally);
	return ward;
}

void sendAtWard(const Obj &ward)
{
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster)) {
		auto *monster = dynamic_cast<Monster *>(obj);
		if(!monster || !monster->getSceneConfig().contains("attackFlag"))
			continue;
		monster->setTarget(&ward);
		monster->fixTarget = true;
	}
}
