/*
 * Takes a command that is already bound to an object's id, and casts objects by their exact class.
 */
#pragma once
#include <typeinfo>

#include "army/commands/CommandCenter.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

template <class Cmd>
Cmd* CommandFor(const ObjectDataBase* obj) {
  return ECS::Zarn::CommandCenter::GetCommand<Cmd>(obj->id);
}

// None for a subclass.
template <class T>
T* Exactly(ObjectDataBase* obj) {
  return obj && typeid(*obj) == typeid(T) ? static_cast<T*>(obj) : nullptr;
}

}  // namespace SlgGame
