#pragma once
#include "battle/show/NamePlate.h"
#include "battle/show/SayNode.h"
#include "core/Enums.h"
#include "engine/Armature.h"
#include <map>
#include <optional>

class SceneEffect;
struct ResRow;

// Base of everything animated in the game: a node that shows one entry of the resource table, either a skeletal figure
// or a still picture, and can have a name and a speech bubble. The constructor loads nothing:
//
//	auto &hero = layer.addNew<Graph>(resId);
//	hero.runAnimation("stand"); // possible before loading, too
//	hero.loadAnimate();
//
// A figure whose file is missing has no bones, but it counts as loaded, and all its movements complete.
class Graph : public Node {
public:
	explicit Graph(int resId);
	~Graph() override;

	const int mResId;
	const ResRow &mRes; // all zeros if the table has no such entry

	// Loads in the background. If the pool has a free figure of this kind, the graph is ready at once.
	void loadAnimate();
	void loadNow(); // loads synchronously
	void unloadAnimate(); // unloads the files, also for other figures that use them
	bool isResLoaded() const { return loaded; }
	Armature *getArmature() const { return armature.get(); } // null while it loads, and for a still picture
	float getResourceHeight() const;

	// Movements. A movement that is started before the figure has loaded plays after loading.
	void runAnimation(const std::string &movement); // restarts a movement that already plays, except "stand" and "run"
	void restartAnimation(const std::string &movement); // also restarts "stand" and "run"
	void runDefaultAnimation(); // the figure's first movement
	const std::string &currentAnimation() const { return curMovement; } // the last one that was requested; may be empty
	bool checkAnimation(const std::string &movement) const; // whether the figure has this movement; true while it loads
	double movementSeconds(const std::string &movement) const; // 0 if the figure lacks the movement
	void pauseAnimation();
	void resumeAnimation();
	void setBoneAnimationSpeedScale(float factor);
	float getBoneAnimationSpeedScale() const;
	// Called instead of `animationHandler` when a movement has ended. Loops never end.
	std::function<void(const std::string &movement)> onAnimationEnd;

	// These functions concern only the figure, not its name and speech bubble.
	void setAnimationRotation(float degrees);
	void setAnimationVisible(bool on);
	void setGraphScale(float factor);
	Vec2 getBoneLocation(const std::string &bone) const;
	// Adds a copy of the figure to the parent. The copy only plays "stand".
	virtual std::shared_ptr<Armature> getStandingArmature(Node &parent) const;
	// For figures that screens create directly: starts nested figures and removes the placeholder from a mount's seat.
	static void handleChildBonesFeature(Armature &armature);

	// Other figures attached to bones, such as wings or the glow of a weapon. They play the same movements, if they
	// can.
	void addSubResource(int resId, const std::string &bone); // attached when the body and the other figure have loaded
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

	// Bounds of the body, in the parent's coordinates
	virtual Rect getBoundingBox() const; // without the node's scale
	virtual bool IsContainPoint(Vec2 point) const;

	// Texts and glows of the figure
	virtual void setName(const std::string &to, std::optional<Rgb> color = {});
	const std::string &getName() const { return shownName; }
	void setNameColor(Rgb to);
	void updateTitle(int titleId);
	void updateJadeStoneSuite(int suiteId); // 0 removes the glow
	double say(const std::string &text, Speech how = {}) { return sayNode().say(text, how); }
	void setNameAndSpeechVisible(bool on); // name, title and speech bubble
	NamePlate &nameNode(); // the name plate and the speech bubble are created on first use
	SayNode &sayNode();

	void addGraphCleanupHandler(std::function<void()> callback) { cleanupHandlers.push_back(std::move(callback)); }

protected:
	virtual bool belongsToScene() const { return false; } // objects of the scene load one after another, see GraphLoads
	virtual void initAfterResLoaded(); // called once; plays the first movement unless another one was requested
	virtual void animationHandler(const std::string &) {} // a movement has ended
	void onRemoved() override;

	std::string curMovement;
	const bool artFacesRight;

private:
	friend class GraphLoads;
	struct SubResource {
		int resId;
		std::string bone;
	};

	void requestFile(const std::string &path);
	void onFilesLoaded();
	void showPicture();
	void showFigure();
	void onBodyCreated();
	void attachToBone(const SubResource &sub);
	void playMatchingMovement(Armature &sub) const;
	void scaleFigure(Armature &figure) const;
	void undoMirroring(Node *node) const;

	bool loaded = false;
	ObjOrientation::Value orient;
	float graphScale = 1;
	std::shared_ptr<Armature> armature;
	std::map<std::string, std::shared_ptr<Armature>> subs; // by bone
	std::vector<SubResource> awaitedSubs; // wait for the body or for their files
	std::vector<std::function<void()>> cleanupHandlers;

	std::string shownName;
	std::shared_ptr<NamePlate> plate;
	std::shared_ptr<SayNode> bubble;
	std::shared_ptr<SceneEffect> bodyEffect, baseEffect;
};
