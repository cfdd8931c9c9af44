#pragma once
// Components that set or carry values of materials.
#include <string>
#include <vector>

#include "host/objects/Transform.h"

namespace SlgGame {

// Tells the grass of its object where the castle's ground lies, by "_PosAndSize" of the shared material.
class CSGrassPropsCtrl : public host::Component {
  DESCRIBE(CSGrassPropsCtrl, host::Component)

 public:
  Ref<host::Transform> CastleTerrain;
  float CastleTerrainWidth = 0, CastleTerrainHeight = 0;

  void RefreshGrassMaterial();
  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnEnable() override { RefreshGrassMaterial(); }
  void OnDestroy() override;

 private:
  void OnExitHomeEditor();
};

// While it is enabled, the shared materials of its renderer have these queues. It disables itself when it wakes.
class CSRenderQueueCtrl : public host::Component {
  DESCRIBE(CSRenderQueueCtrl, host::Component)

 public:
  std::vector<int> CustomQueues;  // one for each, or they don't count

  void Fields(host::FieldList& f) override { f("CustomQueues", CustomQueues); }

 protected:
  void Awake() override { Enabled(false); }
  void OnEnable() override { Apply(true); }
  void OnDisable() override { Apply(false); }

 private:
  void Apply(bool custom);
};

// Changes of values, for others to play.
class MatPropCarrier : public host::Component {
  DESCRIBE(MatPropCarrier, host::Component)

 public:
  enum class PropType { Float, Color, ColorHDR };
  struct PropValue {
    float FloatVal = 0;
    host::Color HdrColorVal{0, 0, 0, 0}, ColorVal{0, 0, 0, 0};

    void Fields(host::FieldList& f) {
      f("FloatVal", FloatVal);
      f("HdrColorVal", HdrColorVal);
      f("ColorVal", ColorVal);
    }
  };
  struct PropInfo {
    PropType _propType = PropType::Float;
    std::string _propName;
    PropValue _fromVal, _toVal;

    PropValue Lerp(float percent) const;  // only the value of its type
    void Fields(host::FieldList& f) {
      f("_propType", _propType);
      f("_propName", _propName);
      f("_fromVal", _fromVal);
      f("_toVal", _toVal);
    }
  };

  std::vector<PropInfo> propInfos;

  void Fields(host::FieldList& f) override { f("propInfos", propInfos); }
};

}  // namespace SlgGame
