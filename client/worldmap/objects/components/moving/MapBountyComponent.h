/*
 * Holds the kind and the time span of a march's exploration. All four setters pass the same
 * RewardChange bit, so a reader learns that something moved but not which value, and has to read
 * them all again.
 */
#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// How far a march has come with what it explores.
class MapBountyComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t SubType() const { return _subType; }
  void SubType(int32_t type) { Store(_subType, type, Bit::RewardChange); }
  int32_t ConfigType() const { return _configType; }
  void ConfigType(int32_t type) { Store(_configType, type, Bit::RewardChange); }
  int32_t ProStartTime() const { return _proStartTime; }
  void ProStartTime(int32_t time) { Store(_proStartTime, time, Bit::RewardChange); }
  int32_t ProEndTime() const { return _proEndTime; }
  void ProEndTime(int32_t time) { Store(_proEndTime, time, Bit::RewardChange); }
  void Clear() override {
    // The fields are zeroed past their setters, so clearing reports nothing, and changes still
    // pending are forgotten.
    _subType = _configType = _proStartTime = _proEndTime = 0;
    _dirty = 0;
  }

 private:
  int32_t _subType = 0, _configType = 0, _proStartTime = 0, _proEndTime = 0;
};

}  // namespace SlgGame
