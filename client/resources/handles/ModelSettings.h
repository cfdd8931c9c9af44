#pragma once
// What the makers of a model say about its parts. The objects of the world map read it from their instance.
#include <vector>

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/tween/TweenShader.h"

namespace SlgGame {

// Where other things are fastened.
class ModelMount : public host::Component {
  DESCRIBE_AS("SlgGame.ModelMount", ModelMount, host::Component)

 public:
  Ref<host::GameObject> LODMount, EffectMount, FlagMount, AwardMount;
  void Fields(host::FieldList& f) override;
};

// One material of a renderer, which the effects of a city change.
struct CityMeshInfo {
  Ref<host::Renderer> MeshRenderer;
  int32_t MeshMaterialIndex = 0;
  void Fields(host::FieldList& f);
};

class MapModelSetting : public host::Component {
  DESCRIBE_AS("SlgGame.MapModelSetting", MapModelSetting, host::Component)

 public:
  Ref<host::Renderer> MeshRenderer, SubMeshRenderer;
  std::vector<Ref<host::GameObject>> AttackList, DynamicAttackList;
  std::vector<CityMeshInfo> CityMeshRenderer;
  void Fields(host::FieldList& f) override;
};

class MapCityModelSetting : public host::Component {
  DESCRIBE_AS("SlgGame.MapCityModelSetting", MapCityModelSetting, host::Component)

 public:
  std::vector<Ref<VkGUI::TweenShaderFloatProperty>> tween;
  std::vector<Ref<host::GameObject>> FlyScoreBindPoint, CustomBindPoint;
  void Fields(host::FieldList& f) override;
};

}  // namespace SlgGame
