/*
 * Makes the materials that an effect shows in place of a renderer's own. With a shader, Init
 * builds one model material holding the effect's values; for each slot it is cloned and takes over
 * the parameters marked as copied from the original. Without one, the slot's material is cloned
 * and the values are written onto it. The copies are kept by renderer: Apply puts them into the
 * slots, UpdateInfo rewrites them where they are, and Destroy ends them.
 */
#include "scene/entities/MaterialEffectInstance.h"

#include "host/base/Clock.h"
#include "host/objects/Scene.h"

using host::Material;

namespace Velkin::Entities::Materials {

using Kind = MaterialEffectParameterTypes;

std::unordered_set<int> VlkEntityMaterialEffectSettings::ignoredLayer;

// Takes the original's main texture along into an effect with a shader of its own, even if the
// effect does not list it.
const ParameterInfos& VlkEntityMaterialEffectSettings::DefaultParameterInfos() {
  static const ParameterInfos defaultInfos{{.Name = "_MainTex", .CopyFromOriginal = true, .ParameterType = Kind::Texture2D}};
  return defaultInfos;
}

// A time is written when the material is made or updated, so a kept one would show the time of an
// earlier use.
bool MaterialEffectInfo::CanCache() const {
  return std::ranges::find(ParamerInfos, Kind::Time, &MaterialEffectParameterInfo::ParameterType) == ParamerInfos.end();
}

// Only names count, added up so that their order does not matter. Two effects that differ just in
// a value, say _Glow at 1 and at 2, share a hash, and it takes a comparison to tell them apart.
size_t MaterialEffectInfo::GetHashCode() const {
  size_t sum = GetHashForObject(Name) + GetHashForObject(ShaderName) + GetHashForObject(Shader);
  for (const auto& parameter : ParamerInfos) sum += GetHashForObject(parameter.Name);
  return sum;
}

void MaterialEffectInstance::SetParameterValues(const ParameterInfos& list, Material& target) {
  for (const auto& one : list) {
    // Left to CopyParameterValues. Each parameter is handled by one of the two, so their order
    // cannot make one undo the other for the same entry.
    if (one.CopyFromOriginal) continue;
    switch (one.ParameterType) {
      case Kind::Float: target.SetFloat(one.Name, one.FloatValue); break;
      case Kind::Integer: target.SetInt(one.Name, one.IntValue); break;
      case Kind::Vector4: target.SetVector(one.Name, one.VectorValue); break;
      case Kind::Color: target.SetColor(one.Name, one.ColorValue); break;
      case Kind::Texture2D: target.SetTexture(one.Name, one.TextureValue); break;
      case Kind::Cubemap: target.SetTexture(one.Name, one.CubemapValue); break;
      case Kind::Keyword: target.Keyword(one.Name, one.BoolValue); break;
      // A snapshot: the value stands still until the next update.
      case Kind::Time: target.SetFloat(one.Name, host::Clock::ShaderTime()); break;
      case Kind::TimeSinceLevelLoad:
        target.SetFloat(one.Name, float(host::Clock::Time() - host::Scene::Active()->LoadTime()));
        break;
      case Kind::Tag: target.SetOverrideTag(one.Name, one.StringValue); break;
      case Kind::RenderQueue: target.RenderQueue(one.IntValue); break;
    }
  }
}

void MaterialEffectInstance::CopyParameterValues(const ParameterInfos& list, const Material& from, Material& to) {
  for (const auto& one : list) {
    // What the original lacks keeps the value that the target has. Keywords are no properties, so
    // they are not asked for that way.
    if (!one.CopyFromOriginal || (one.ParameterType != Kind::Keyword && !from.HasProperty(one.Name))) continue;
    switch (one.ParameterType) {
      case Kind::Float: to.SetFloat(one.Name, from.GetFloat(one.Name)); break;
      case Kind::Integer: to.SetInt(one.Name, from.GetInt(one.Name)); break;
      case Kind::Vector4:
      case Kind::Color: to.SetVector(one.Name, from.GetVector(one.Name)); break;
      case Kind::Texture2D:
      case Kind::Cubemap: to.SetTexture(one.Name, from.GetTexture(one.Name)); break;
      case Kind::Keyword: to.Keyword(one.Name, from.IsKeywordEnabled(one.Name)); break;
      case Kind::Tag: to.SetOverrideTag(one.Name, from.GetTag(one.Name)); break;
      case Kind::RenderQueue: to.RenderQueue(from.RenderQueue()); break;
      case Kind::Time:
      case Kind::TimeSinceLevelLoad: break;
    }
  }
}

// The effect's own list comes second and wins where both name the same parameter.
void MaterialEffectInstance::UpdateMaterialParameters(Material& target) const {
  SetParameterValues(VlkEntityMaterialEffectSettings::DefaultParameterInfos(), target);
  SetParameterValues(info.ParamerInfos, target);
}

void MaterialEffectInstance::CopyMaterialParameters(const Material& from, Material& to) const {
  CopyParameterValues(VlkEntityMaterialEffectSettings::DefaultParameterInfos(), from, to);
  CopyParameterValues(info.ParamerInfos, from, to);
}

// A shader given as an object goes before one given by name. With neither, there is no model, and
// InstantiateMaterial clones the slot's material instead.
void MaterialEffectInstance::Init() {
  host::Shader* shader = info.Shader;
  if (!shader && !info.ShaderName.empty()) shader = host::Shader::Find(info.ShaderName);
  if (!shader) return;
  material = new Material(shader);
  UpdateMaterialParameters(*material);
}

// The caller owns the result, which is null if there is neither a model nor a base. An unlit
// effect that copies _Glow, over a base with 0.25, gives an unlit clone with 0.25.
Material* MaterialEffectInstance::InstantiateMaterial(const Material* base) const {
  if (!material) return base ? base->Clone() : nullptr;
  Material* copy = material->Clone();
  if (base) CopyMaterialParameters(*base, *copy);
  return copy;
}

GameObjectMaterialEffectaInstance::GameObjectMaterialEffectaInstance(VlkEntityGameObject* go, MaterialEffectInfo info)
    : MaterialEffectInstance(std::move(info)), go(go) {
  MakeMaterials();
}

void GameObjectMaterialEffectaInstance::MakeMaterials() {
  ForEachEffectSlot(*go, [&](host::Renderer* renderer, Material* first) {
    // A slot that already shows this effect's copy is left alone: a new one would be cloned from
    // the effect itself, and the copy on show destroyed.
    if (!first || Owns(renderer, first)) return;
    Material* made = InstantiateMaterial(first);
    // A clone of the model has these values already; a clone of the slot's own material does not.
    if (!info.Shader && info.ShaderName.empty()) UpdateMaterialParameters(*made);
    // The new copy is entered before the old one is destroyed. The first time round the old one is
    // null.
    host::DestroyNow(std::exchange(mNewMatDic[renderer], made));
  });
}

bool GameObjectMaterialEffectaInstance::Owns(host::Renderer* renderer, const Material* one) const {
  auto found = mNewMatDic.find(renderer);
  return found != mNewMatDic.end() && found->second.get() == one;
}

void GameObjectMaterialEffectaInstance::Apply() {
  if (mNewMatDic.empty()) return;
  ForEachEffectSlot(*go, [&](host::Renderer* renderer, Ref<Material>& first) {
    // A renderer without a living copy keeps what its slot holds.
    if (auto found = mNewMatDic.find(renderer); found != mNewMatDic.end() && found->second) first = found->second;
  });
  go->UpdateRendererMaterials();
}

// Checks before it changes anything, so a refused info leaves the effect as it was. The copies are
// written in place and the slots need not be filled again.
void GameObjectMaterialEffectaInstance::UpdateInfo(MaterialEffectInfo newInfo) {
  if (newInfo.ShaderName != info.ShaderName) throw std::logic_error("The material effect " + info.Name + " must keep its shader");
  info = std::move(newInfo);
  for (auto& [renderer, made] : mNewMatDic)
    if (made) UpdateMaterialParameters(*made);
}

void GameObjectMaterialEffectaInstance::RefreshBasicMaterial() {
  MakeMaterials();
  // The model still has the values from Init, so copies just cloned from it get the current ones
  // here.
  UpdateInfo(info);
}

// Does not touch the slots: whoever calls this has to put other materials there.
void GameObjectMaterialEffectaInstance::Destroy() {
  MaterialEffectInstance::Destroy();
  for (auto& [renderer, made] : mNewMatDic) host::DestroyNow(made);
  mNewMatDic.clear();
}

}  // namespace Velkin::Entities::Materials
