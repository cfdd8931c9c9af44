#pragma once
#include <cstdint>
#include <string>

#include "host/base/Math.h"
#include "worldmap/objects/model/eRelationType.h"

namespace SlgGame {

class ObjectDataBase;
enum class eInstanceDeployType : int32_t;

std::string NameOf(eInstanceDeployType type);  // its number where it has no name

// In an instance the tables say whose side an object is on. These take one that has an InsObjComponent.
struct InsObjExtension {
  static eRelationType GetRelationType(const ObjectDataBase* obj);
  static std::string GetUIHeadColorStr(const ObjectDataBase* obj);  // six hexadecimal digits
  static host::Color GetUIHeadColor(const ObjectDataBase* obj);
};

}  // namespace SlgGame
