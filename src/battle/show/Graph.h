#pragma once
#include "battle/show/NamePlate.h"
#include "battle/show/SayNode.h"
#include "core/Enums.h"
#include "engine/Armature.h"
#include <map>
#include <optional>

class SceneEffect;
struct ResRow;

// Everything animated in the game: a node that shows one resource of the resource table, a figure of bones or a still
// picture, and carries a name and a speech bubble. Making one loads nothing:
//
//	auto &hero = layer.make<Graph>(resId);
//	hero.runAnimation("stand"); // whenever you like
//	hero.loadAnimate();
//
// A figure whose resource or file is missing has no bones, yet it counts as loaded and whatever it plays completes.
class Graph : public Node {
public:
	explicit Graph(int resId);
	~Graph() override;

	const int mResId;
	const ResRow &mRes; // all zeros when the table lacks it

	// Loads in the background, or completes at once when the pool has a figure of the kind.
	void loadAnimate();
	void loadNow(); // for what must be there in the same frame
	void unloadAnimate(); // the files, for everybody
	bool isResLoaded() const { return loaded; }
	Armature *getArmature() const { return armature.get(); } // null while it loads, and for a still picture
	float getResourceHeight() const;

	// Movements. One that is asked for before the figure has loaded plays as soon as it has.
	void runAnimation(const std::string &movement); // from its start; "stand" and "run" just go on
	void restartAnimation(const std::string &movement); // those too
	void runDefaultAnimation(); // the first of the figure
	const std::string &currentAnimation() const { return curMovement; } // the last one asked for, or empty
	bool checkAnimation(const std::string &movement) const; // whether it has it; true while it loads
	double movementLength(const std::string &movement) const; // in seconds; 0 when it lacks it
	void pauseAnimation();
	void resumeAnimation();
	void setBoneAnimationSpeedScale(float factor);
	float getBoneAnimationSpeedScale() const;
	// In place of what the class does when a movement has ended; loops never end.
	std::function<void(const std::string &movement)> onAnimationEnd;

	// The figure without its name and speech
	void setAnimationRotation(float degrees);
	void setAnimationVisible(bool on);
	void setGraphScale(float factor);
	Vec2 getBoneLocation(const std::string &bone) const;
	// One more figure, which only stands there
	virtual std::shared_ptr<Armature> getStandingArmature(Node &parent) const;
	// For figures that screens build themselves: nested ones begin to play, and a mount's seat is free.
	static void handleChildBonesFeature(Armature &armature);

	// Other figures on its bones: wings, the glow of a weapon. They play what it plays, if they can.
	void addSubResource(int resId, const std::string &bone); // when both have loaded
	void removeSubResource(const std::string &bone);
	void removeAllSubResource();

	// Facing: a figure turns by mirroring itself. Its texts stay readable.
	using Node::setScale;
	void setScale(float x, float y) override;
	bool isFlipx() const { return scaleX() < 0; }
	virtual void flipxGraph();
	virtual bool isGraphFaceLeft() const { return artFacesRight == isFlipx(); }
	virtual bool isFaceLeft() const { return isGraphFaceLeft(); }
	ObjOrientation::Value getOrient() const { return orient; }
	void setOrient(ObjOrientation::Value to); // up and down change nothing
	void turnLeft() { setOrient(ObjOrientation::eLeft); }
	void turnRight() { setOrient(ObjOrientation::eRight); }
	void reverseOrient();
	void followOrient(const Graph &other);

	// Its body in the parent's space
	virtual Rect getBoundingBox() const; // without the node's scale
	virtual bool IsContainPoint(Vec2 point) const;

	// Above it
	virtual void setName(const std::string &to, std::optional<Rgb> color = {});
	const std::string &getName() const { return shownName; }
	void setNameColor(Rgb to);
	void updateTitle(int titleId);
	void updateJadeStoneSuite(int suiteId); // 0 takes the glow off
	double say(const std::string &text, Speech how = {}) { return sayNode().say(text, how); }
	void setWordsVisible(bool on); // all of these
	NamePlate &nameNode(); // both are made when first asked for
	SayNode &sayNode();

	void addGraphCleanupHandler(std::function<void()> call) { cleanupHandlers.push_back(std::move(call)); }

protected:
	virtual bool isOfScene() const { return false; } // its people load after everything else
	virtual void initAfterResLoaded(); // once; plays the first movement unless another was asked for
	virtual void animationHandler(const std::string &) {} // a movement has ended
	void cleaned() override;

	std::string curMovement;
	const bool artFacesRight;

private:
	friend class GraphLoads;
	struct SubResource {
		int resId;
		std::string bone;
	};

	void awaitFile(const std::string &path);
	void filesLoaded();
	void showPicture();
	void showFigure();
	void bodyIsThere();
	void attachSub(const SubResource &sub);
	void playSub(Armature &sub) const;
	void scaleFigure(Armature &figure) const;
	void keepReadable(Node *node) const;

	bool loaded = false;
	ObjOrientation::Value orient;
	float graphScale = 1;
	std::shared_ptr<Armature> armature;
	std::map<std::string, std::shared_ptr<Armature>> subs; // by bone
	std::vector<SubResource> awaitedSubs; // before the body, or while their files load
	std::vector<std::function<void()>> cleanupHandlers;

	std::string shownName;
	std::shared_ptr<NamePlate> plate;
	std::shared_ptr<SayNode> bubble;
	std::shared_ptr<SceneEffect> bodyEffect, baseEffect;
};
