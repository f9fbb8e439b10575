#pragma once
#include "battle/Graph.h"
#include "net/ObjId.h"

// Whoever or whatever stands in a scene. It only shows yet.
class Obj : public Graph {
public:
	Obj(int resId, ObjType::Value type) : Graph(resId), mType(type) {}

	ObjType::Value getType() const { return mType; }
	ObjId getInstID() const { return mInstID; }
	void setInstID(ObjId to) { mInstID = to; }

private:
	const ObjType::Value mType;
	ObjId mInstID;
};
