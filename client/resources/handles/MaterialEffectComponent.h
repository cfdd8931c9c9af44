#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {
class Material;
class Renderer;
class Texture;
}  // namespace host

namespace SlgGame {

class GameObjectRes;

enum class MaterialEffectParameterTypes : int32_t {
  Float,
  Integer,
  Vector4,
  Color,
  Texture2D,
  Cubemap,
  Keyword,  // on or off
  Time,
  TimeSinceLevelLoad,  // seconds of the game, or of the scene, when the effect begins
  Tag,
  RenderQueue,
};

// One value that materials get.
struct MaterialEffectParameterInfo {
  MaterialEffectParameterTypes ParameterType = MaterialEffectParameterTypes::Float;
  std::string Name;              // of the property, the keyword or the tag
  int32_t ShaderPropertyID = 0;  // found by the name where it is below 1
  std::string Tag;               // only renderers whose object has this tag
  std::string ExcludeNameKey;    // but for materials with this in their name
  bool BoolValue = false;
  float FloatValue = 0;
  int32_t IntValue = 0;
  host::Vec4 VectorValue{0};
  std::string StringValue;
  host::Color ColorValue;
  Ref<host::Texture> TextureValue, CubemapValue;
};

// A list of effects, and the copies of one instance's materials that they are done to. A renderer gets its copies once an effect
// changes one of them.
class MaterialEffectList {
 public:
  MaterialEffectList() = default;
  ~MaterialEffectList() { RestoreMaterials(); }
  MaterialEffectList(const MaterialEffectList&) = delete;

  static MaterialEffectParameterInfo KeywordEffect(const std::string& keyWord, bool isEnable, const std::string& tag,
                                                   const std::string& excludeNameKey);
  // A later one of the same type and name takes the place of the first. Applied at once where there are copies.
  void Add(MaterialEffectParameterInfo& effInfo);
  bool IsEmpty() const { return _effList.empty(); }
  void Clear() { _effList.clear(); }

  bool HasCopies() const { return _isInited; }
  void CopyAndApply(const std::vector<Ref<host::Renderer>>& renderers);
  void RestoreMaterials();

 private:
  struct Changed {
    Ref<host::Renderer> renderer;
    std::vector<Ref<host::Material>> original, copies;
  };
  void Apply(const MaterialEffectParameterInfo& effect);

  std::vector<Changed> _materials;
  std::vector<MaterialEffectParameterInfo> _effList;
  bool _isInited = false;
};

// Changes the look of one instance: its renderers get copies of their materials, and their own back at the end.
class MaterialEffectComponent {
 public:
  explicit MaterialEffectComponent(GameObjectRes& owner) : _owner(owner) {}

  // The caller's record gets its property id.
  void AddMaterialEffect(MaterialEffectParameterInfo& effInfo);
  void AddShaderKeyWordEffect(const std::string& keyWord, bool isEnable, const std::string& tag, const std::string& excludeNameKey);
  void OnLoaded();  // the instance has come
  void ClearMaterialEffect();
  bool TakeOff();  // until OnLoaded; false where nothing is on

 private:
  GameObjectRes& _owner;
  MaterialEffectList _effects;
};

}  // namespace SlgGame
