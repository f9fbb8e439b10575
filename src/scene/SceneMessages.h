#pragma once
#include "battle/fighter/Obj.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"

// Helpers to handle the server's messages about the current scene.

inline bool isCurrentScene(ObjId scene)
{
	return scene.value() == the<Game>().getSceneID();
}

// For messages that only contain the low half of an id. Null if the object isn't in the scene.
inline Obj *findObjByLowerBits(int lower32Bits)
{
	for(Obj *obj : the<Scene>().getObjs())
		if(obj->getInstID().lower32Bits() == lower32Bits)
			return obj;
	return nullptr;
}

// Registers a handler for messages about the current scene.
template <class M> void onSceneMessage(void (*handler)(const M &))
{
	the<GameSocket>().on<M>([handler](const M &message) {
		if(isCurrentScene(message.scene_id))
			handler(message);
	});
}

// Registers a handler for messages about an object in the current scene. Not all of them name the scene.
template <class M> void onObjMessage(void (*handler)(Obj &, const M &))
{
	the<GameSocket>().on<M>([handler](const M &message) {
		if constexpr(requires { message.scene_id; })
			if(!isCurrentScene(message.scene_id))
				return;
		if(Obj *obj = the<Scene>().findObj(message.instance_id))
			handler(*obj, message);
	});
}
