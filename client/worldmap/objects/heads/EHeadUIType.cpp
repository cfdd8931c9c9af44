/*
 * Names a head widget type through a switch whose cases are expanded from the list HEAD_UI_TYPES.
 */
#include "worldmap/objects/heads/EHeadUIType.h"

namespace SlgGame {

std::string NameOf(EHeadUIType type) {
  switch (type) {
#define HEAD_UI_TYPE(name, value) \
  case EHeadUIType::name: return #name;
    HEAD_UI_TYPES(HEAD_UI_TYPE)
#undef HEAD_UI_TYPE
  }
  return std::to_string(int(type));
}

}  // namespace SlgGame
