/*
 * Gives an ally its own life bar and makes marked monsters go after it. The bar hangs on the
 * fighter's say node and reads the fighter's hp each frame, so callers needn't refresh it.
 */
#include "scene/actors/Ward.h"
#include "engine/Gauge.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"

Node &addLifeBar(Obj &fighter, const std::string &frame, float heightAboveHead)
{
	const auto bar = std::make_shared<Node>();
	bar->addNew<Sprite>(frame + "di.png");
	auto &life = bar->addNew<Gauge>(frame + ".png");
	bar->setY(fighter.getResourceHeight() + heightAboveHead);
	bar->everyFrame([&fighter, &life](double) {
		// 30 of 120 hp shows 25 percent. A limit of 0 shows a full bar instead of dividing by
		// zero.
		life.setPercent(fighter.attr.hpLim > 0 ? 100 * fighter.attr.hp / fighter.attr.hpLim : 100);
	});
	fighter.sayNode().addExtraChild(bar);
	return *bar;
}

void makeProtectedAlly(AssistNPC &ally, float lifeBarHeight)
{
	ally.superBodyOverride = true;
	ally.setInfoNodeVisible(false); // hides the bar that every general has, since a ward gets a larger one
	addLifeBar(ally, "commonnew_hongtiao", lifeBarHeight);
}

AssistNPC *findProtectedAlly(int resId)
{
	AssistNPC *ward = nullptr;
	for(Obj *ally : the<Scene>().findObjsByType(ObjType::eAssistNPC))
		if(ally->mResId == resId)
			ward = dynamic_cast<AssistNPC *>(ally);
	return ward;
}

void sendMonstersAtProtectedAlly(const Obj &ward)
{
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster)) {
		auto *monster = dynamic_cast<Monster *>(obj);
		if(!monster || !monster->getSceneConfig().contains("attackFlag"))
			continue;
		monster->setTarget(&ward);
		// Keeps NormalBrain from dropping the target after an attack, and lets it see the ward
		// beyond its vision range.
		monster->fixTarget = true;
	}
}
