#include "resources/handles/MaterialEffectComponent.h"

#include "engine/core/D.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/base/Clock.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/Scene.h"
#include "resources/handles/GameObjectRes.h"

namespace SlgGame {

using Types = MaterialEffectParameterTypes;

void MaterialEffectComponent::AddMaterialEffect(MaterialEffectParameterInfo& effInfo) {
  Types type = effInfo.ParameterType;
  if (effInfo.ShaderPropertyID < 1 && type != Types::Keyword && type != Types::Tag && type != Types::RenderQueue)
    effInfo.ShaderPropertyID = host::PropertyId(effInfo.Name).value;
  auto same = std::ranges::find_if(_effList, [&](auto& one) { return one.ParameterType == type && one.Name == effInfo.Name; });
  if (same != _effList.end()) *same = effInfo;
  else _effList.push_back(effInfo);
  if (_isInited) Apply(effInfo);
  else if (_owner.IsLoaded()) OnLoaded();
}

void MaterialEffectComponent::AddShaderKeyWordEffect(const std::string& keyWord, bool isEnable, const std::string& tag,
                                                     const std::string& excludeNameKey) {
  MaterialEffectParameterInfo effect{
      .ParameterType = Types::Keyword, .Name = keyWord, .Tag = tag, .ExcludeNameKey = excludeNameKey};
  effect.BoolValue = isEnable;
  AddMaterialEffect(effect);
}

void MaterialEffectComponent::OnLoaded() {
  if (_effList.empty()) return;
  if (_isInited) return VlkGame::D::Error("[MaterialEffectComponent.OnLoaded] already loaded!");
  _isInited = true;
  CopyMaterials();
  for (auto& effect : _effList) Apply(effect);
}

void MaterialEffectComponent::CopyMaterials() {
  for (auto& renderer : _owner.GetAllRenderers(true)) {
    if (!dynamic_cast<host::MeshRenderer*>(renderer.get()) && !dynamic_cast<host::SkinnedMeshRenderer*>(renderer.get())) continue;
    Changed& changed = _materials.emplace_back(Changed{renderer, renderer->SharedMaterials(), {}});
    for (auto& material : changed.original) changed.copies.push_back(material ? material->Clone() : nullptr);
  }
}

namespace {

void Set(host::Material& material, const MaterialEffectParameterInfo& effect) {
  host::PropertyId id = effect.ShaderPropertyID;
  switch (effect.ParameterType) {
    case Types::Float: return material.SetFloat(id, effect.FloatValue);
    case Types::Integer: return material.SetInt(id, effect.IntValue);
    case Types::Vector4: return material.SetVector(id, effect.VectorValue);
    case Types::Color: return material.SetColor(id, effect.ColorValue);
    case Types::Texture2D: return material.SetTexture(id, effect.TextureValue);
    case Types::Cubemap: return material.SetTexture(id, effect.CubemapValue);
    case Types::Keyword: return material.Keyword(effect.Name, effect.BoolValue);
    case Types::Time: return material.SetFloat(id, host::Clock::Time());
    case Types::TimeSinceLevelLoad: return material.SetFloat(id, host::Clock::Time() - host::Scene::Active()->LoadTime());
    case Types::Tag: return material.SetOverrideTag(effect.Name, effect.StringValue);
    case Types::RenderQueue: return material.RenderQueue(effect.IntValue);
  }
}

}  // namespace

void MaterialEffectComponent::Apply(const MaterialEffectParameterInfo& effect) {
  for (Changed& changed : _materials) {
    host::Renderer* renderer = changed.renderer;
    if (!renderer || (!effect.Tag.empty() && renderer->gameObject()->Tag() != effect.Tag)) continue;
    bool any = false;
    for (host::Material* material : changed.copies) {
      if (!material || (!effect.ExcludeNameKey.empty() && material->Name().find(effect.ExcludeNameKey) != std::string::npos))
        continue;
      Set(*material, effect);
      any = true;
    }
    if (any) renderer->SharedMaterials(changed.copies);
  }
}

void MaterialEffectComponent::ClearMaterialEffect() {
  for (Changed& changed : std::exchange(_materials, {})) {
    if (changed.renderer) changed.renderer->SharedMaterials(std::move(changed.original));
    for (auto& copy : changed.copies) host::Destroy(copy);
  }
  _isInited = false;
  _effList.clear();
}

}  // namespace SlgGame
