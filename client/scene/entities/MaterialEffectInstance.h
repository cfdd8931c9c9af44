#pragma once
#include "host/draw/Texture.h"
#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities::Materials {

enum class MaterialEffectParameterTypes : int32_t {
  Float,
  Integer,
  Vector4,
  Color,
  Texture2D,
  Cubemap,
  Keyword,
  Time,  // of the moment at which it is set: it doesn't run
  TimeSinceLevelLoad,
  Tag,
  RenderQueue,
};

struct MaterialEffectParameterInfo {
  std::string Name;
  bool CopyFromOriginal = false;  // from the renderer's material, instead of from here
  MaterialEffectParameterTypes ParameterType = MaterialEffectParameterTypes::Float;
  bool BoolValue = false;
  float FloatValue = 0;
  int32_t IntValue = 0;
  host::Vec4 VectorValue{0};
  std::string StringValue;
  host::Color ColorValue{0, 0, 0, 0};
  Ref<host::Texture> TextureValue, CubemapValue;
};

using ParameterInfos = std::vector<MaterialEffectParameterInfo>;

// With a shader: another material, which takes over some values. Without: the same material with some values changed.
struct MaterialEffectInfo {
  std::string Name;  // none: no effect
  std::string ShaderName;
  Ref<host::Shader> Shader;
  ParameterInfos ParamerInfos;

  bool CanCache() const;
  size_t GetHashCode() const;
  static size_t GetHashForObject(const host::Object* object) { return object ? size_t(object->InstanceId()) : 0; }
  static size_t GetHashForObject(const std::string& text) { return text.empty() ? 0 : std::hash<std::string>()(text); }
};

struct VlkEntityMaterialEffectSettings {
  static std::unordered_set<int> ignoredLayer;  // effects leave the renderers on these alone
  static bool IsLayerIgnored(int layer) { return ignoredLayer.contains(layer); }
  // Come before every effect's own.
  static const ParameterInfos& DefaultParameterInfos();
};

class MaterialEffectInstance {
 public:
  explicit MaterialEffectInstance(MaterialEffectInfo info) : info(std::move(info)) { Init(); }
  virtual ~MaterialEffectInstance() { MaterialEffectInstance::Destroy(); }
  MaterialEffectInstance(const MaterialEffectInstance&) = delete;
  virtual void Destroy() { host::DestroyNow(material); }

  // A new one, the caller's.
  host::Material* InstantiateMaterial(const host::Material* base) const;
  void UpdateMaterialParameters(host::Material& target) const;
  void CopyMaterialParameters(const host::Material& from, host::Material& to) const;
  static void SetParameterValues(const ParameterInfos& list, host::Material& target);
  static void CopyParameterValues(const ParameterInfos& list, const host::Material& from, host::Material& to);

 protected:
  void Init();

  MaterialEffectInfo info;
  Ref<host::Material> material;
};

// The materials of one effect for the renderers of one entity.
class GameObjectMaterialEffectaInstance : public MaterialEffectInstance {
 public:
  GameObjectMaterialEffectaInstance(VlkEntityGameObject* go, MaterialEffectInfo info);
  ~GameObjectMaterialEffectaInstance() override { GameObjectMaterialEffectaInstance::Destroy(); }
  void Destroy() override;

  void Apply();
  // Throws std::logic_error for another shader name.
  void UpdateInfo(MaterialEffectInfo newInfo);
  // Makes them anew from what the renderers have now.
  void RefreshBasicMaterial();
  bool Owns(host::Renderer* renderer, const host::Material* one) const;

 private:
  void MakeMaterials();

  VlkEntityGameObject* go;
  ByRenderer<Ref<host::Material>> mNewMatDic;
};

// Calls `each(renderer, slot)` with the first of the entity's own materials of every renderer that takes effects.
template <class Each>
void ForEachEffectSlot(VlkEntityGameObject& go, Each each) {
  for (auto& [renderer, copies] : go.RendererMaterials())
    if (renderer && !copies.empty() && !VlkEntityMaterialEffectSettings::IsLayerIgnored(renderer->gameObject()->Layer()))
      each(renderer, copies[0]);
}

}  // namespace Velkin::Entities::Materials
