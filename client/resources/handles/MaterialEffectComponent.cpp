/*
 * Keeps a list of effects for one instance and does them to copies of its materials, so that other
 * users of the same materials see no change. Effects added before the instance has come are only
 * stored; OnLoaded makes the copies and applies the list. While copies exist, a new effect is
 * applied at once. Taking off returns the original materials but keeps the list, and clearing
 * drops both.
 */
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
  _effects.Add(effInfo);
  // If copies exist, Add has applied the effect already. If not, and the instance is there, this
  // makes the copies and runs the whole list, the new effect included.
  if (!_effects.HasCopies() && _owner.IsLoaded()) OnLoaded();
}

void MaterialEffectComponent::AddShaderKeyWordEffect(const std::string& keyWord, bool isEnable, const std::string& tag,
                                                     const std::string& excludeNameKey) {
  MaterialEffectParameterInfo effect = MaterialEffectList::KeywordEffect(keyWord, isEnable, tag, excludeNameKey);
  AddMaterialEffect(effect);
}

void MaterialEffectComponent::OnLoaded() {
  if (_effects.IsEmpty()) return;
  // A second run without a TakeOff in between would take the copies for originals, and the true
  // originals could not be put back.
  if (_effects.HasCopies()) return VlkGame::D::Error("[MaterialEffectComponent.OnLoaded] already loaded!");
  _effects.CopyAndApply(_owner.GetAllRenderers(true));
}

bool MaterialEffectComponent::TakeOff() {
  // Read first, because RestoreMaterials resets it.
  const bool on = _effects.HasCopies();
  _effects.RestoreMaterials();
  return on;
}

void MaterialEffectComponent::ClearMaterialEffect() {
  _effects.RestoreMaterials();
  _effects.Clear();
}

MaterialEffectParameterInfo MaterialEffectList::KeywordEffect(const std::string& keyWord, bool isEnable, const std::string& tag,
                                                              const std::string& excludeNameKey) {
  return {.ParameterType = Types::Keyword, .Name = keyWord, .Tag = tag, .ExcludeNameKey = excludeNameKey, .BoolValue = isEnable};
}

void MaterialEffectList::Add(MaterialEffectParameterInfo& effInfo) {
  Types type = effInfo.ParameterType;
  // Keywords and tags are set by their name, and the render queue needs neither name nor id, so
  // those three keep the id they came with.
  if (effInfo.ShaderPropertyID < 1 && type != Types::Keyword && type != Types::Tag && type != Types::RenderQueue)
    effInfo.ShaderPropertyID = host::PropertyId(effInfo.Name).value;
  // Tag and ExcludeNameKey are not compared: a Float "_Glow" for one tag replaces a Float "_Glow"
  // for another.
  auto same = std::ranges::find_if(_effList, [&](auto& one) { return one.ParameterType == type && one.Name == effInfo.Name; });
  if (same != _effList.end()) *same = effInfo;
  else _effList.push_back(effInfo);
  Apply(effInfo);
}

void MaterialEffectList::CopyAndApply(const std::vector<Ref<host::Renderer>>& renderers) {
  // Set even if no renderer follows, so HasCopies tells that this has run and not that something
  // was copied.
  _isInited = true;
  for (auto& renderer : renderers) {
    if (!dynamic_cast<host::MeshRenderer*>(renderer.get()) && !dynamic_cast<host::SkinnedMeshRenderer*>(renderer.get())) continue;
    Changed& changed = _materials.emplace_back(Changed{renderer, renderer->SharedMaterials(), {}});
    // An empty slot stays empty, so the copies keep the order and number of the renderer's slots.
    for (auto& material : changed.original) changed.copies.push_back(material ? material->Clone() : nullptr);
  }
  // In the order of the list, so of two effects on the same property the later one counts.
  for (auto& effect : _effList) Apply(effect);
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
    // The time is read once, when the effect is applied; nothing here moves it on.
    case Types::Time: return material.SetFloat(id, host::Clock::ShaderTime());
    case Types::TimeSinceLevelLoad: return material.SetFloat(id, float(host::Clock::Time() - host::Scene::Active()->LoadTime()));
    case Types::Tag: return material.SetOverrideTag(effect.Name, effect.StringValue);
    case Types::RenderQueue: return material.RenderQueue(effect.IntValue);
  }
}

}  // namespace

void MaterialEffectList::Apply(const MaterialEffectParameterInfo& effect) {
  for (Changed& changed : _materials) {
    host::Renderer* renderer = changed.renderer;
    // The renderer may have been destroyed since the copies were made. An empty tag fits any
    // object.
    if (!renderer || (!effect.Tag.empty() && renderer->gameObject()->Tag() != effect.Tag)) continue;
    bool any = false;
    for (host::Material* material : changed.copies) {
      // A part of the name is enough: the key "glass" leaves out "window_glass.mat".
      if (!material || (!effect.ExcludeNameKey.empty() && material->Name().find(effect.ExcludeNameKey) != std::string::npos))
        continue;
      Set(*material, effect);
      any = true;
    }
    // A renderer for which no material was changed keeps its own. Otherwise the whole list goes
    // in, untouched copies included, unless it is there already.
    if (any && !std::ranges::equal(renderer->SharedMaterials(), changed.copies, host::RefSame()))
      renderer->SharedMaterials(changed.copies);
  }
}

void MaterialEffectList::RestoreMaterials() {
  // The list is emptied before the work starts, so a second call, such as the one from the
  // destructor, finds nothing to do.
  for (Changed& changed : std::exchange(_materials, {})) {
    // The originals go back before the copies are destroyed, so the renderer is not left with dead
    // materials.
    if (changed.renderer) changed.renderer->SharedMaterials(std::move(changed.original));
    for (auto& copy : changed.copies) host::Destroy(copy);
  }
  _isInited = false;
}

}  // namespace SlgGame
