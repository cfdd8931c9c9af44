/*
 * Lends out line handles by resource name and takes them back. A handle can be used before its
 * renderer exists: the setters for points, width, colour and name store their values, and Init
 * applies them once the instance arrives. Release puts the template's look back and returns the
 * handle to the pool of its name. After Dispose, lines that come back are destroyed instead, until
 * GetLine is called again.
 */
#include "worldmap/objects/heads/lines/MarchLinePoolMod.h"

#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "worldmap/scene/BigSceneUtils.h"

using Velkin::BigSceneFx::BigSceneUtils;

namespace SlgGame {

using Handle = MarchLinePoolMod::LineRenderHandle;

MarchLinePoolMod& MarchLinePoolMod::Inst() {
  // Never deleted, so the pool is still there for a line given back during static destruction.
  static auto* inst = new MarchLinePoolMod;
  return *inst;
}

std::shared_ptr<IMarchLineHandle> MarchLinePoolMod::GetLine(const std::string& resName) {
  disposed_ = false;
  auto& pool = _lineRenderPool[resName];
  if (pool.empty()) pool.push_back(Handle::Load(resName));
  auto line = std::move(pool.back());
  pool.pop_back();
  if (auto* own = dynamic_cast<Handle*>(line.get())) {
    // Must be cleared before LoadRes, since Init hides a line that still counts as pooled.
    own->pooled_ = false;
    own->LoadRes();
  }
  line->SetActive(true);
  return line;
}

void MarchLinePoolMod::ReleaseLine(const std::shared_ptr<IMarchLineHandle>& line) {
  if (!line) return;
  // Twice in the pool, it would go to two marches.
  if (auto* own = dynamic_cast<Handle*>(line.get()); own && std::exchange(own->pooled_, true)) return;
  // Modules that go later give theirs back too, and a restart unloads what a line is made of.
  if (disposed_) line->Destroy();
  else _lineRenderPool[line->ResName].push_back(line);
}

void MarchLinePoolMod::Dispose() {
  disposed_ = true;
  // The map is emptied before the first line is destroyed. Lines still lent out are not in it;
  // they reach Destroy through ReleaseLine, which sees disposed_.
  for (const auto& [name, pool] : std::exchange(_lineRenderPool, {}))
    for (const auto& line : pool) line->Destroy();
}

std::shared_ptr<Handle> Handle::Load(const std::string& resName) {
  auto line = std::make_shared<Handle>();
  line->ResName = resName;
  line->LoadRes();
  return line;
}

// Nothing while it loads or is there; a load that failed is tried again.
void Handle::LoadRes() {
  if (_lineRender || std::exchange(loading_, true)) return;
  // Holds the line weakly, so a load does not keep a dropped one alive. loading_ is cleared before
  // the asset is looked at, or a failed load would block the next try. If the line is gone, or
  // Destroy has emptied its ResName meanwhile, the instance goes straight back to the assets.
  auto arrived = [weak = weak_from_this()](const std::string& name, host::Object* asset) {
    auto self = weak.lock();
    if (self) self->loading_ = false;
    auto* instance = dynamic_cast<host::GameObject*>(asset);
    if (!instance) return;
    if (self && self->ResName == name) self->Init(instance);
    else Facade::Assets::ReleaseInstanceAsset(name, instance);
  };
  Facade::Assets::GetInstanceAsset(ResName, arrived, Facade::Assets::Priority{});
}

void Handle::Init(host::GameObject* instance) {
  _lineRender = instance->GetComponent<host::LineRenderer>();
  if (!_lineRender) {
    VlkGame::D::Error("[LineRenderHandle.Init] not found a linerenderer!");
    return Facade::Assets::ReleaseInstanceAsset(ResName, instance);
  }
  // Must be read before the cached values below are applied, as LookAsInTemplate restores from it.
  template_ = {_lineRender->StartColor(), _lineRender->EndColor(), _lineRender->StartWidth(), _lineRender->EndWidth()};
  if (auto points = std::exchange(_posCache, {})) SetPositions(*points);
  if (_width > 0) SetWidth(_width);
  if (auto color = std::exchange(_colorCache, {})) SetColor(*color);
  if (!_name.empty()) SetName(std::exchange(_name, ""));
  // SetActive does nothing without a renderer, so a line released while loading has to be hidden
  // here.
  if (pooled_) SetActive(false);
}

void Handle::SetPositions(const Vec3& start, const Vec3& end) {
  if (_lineRender) BigSceneUtils::SetLineRenderData(_lineRender, start, end, UpdateHeight, GenerateHeightPoint, HeightOffset);
  else _posCache = {start, end};
}

// The points are copied while the renderer is missing, because the caller's array may be gone when
// it arrives.
void Handle::SetPositions(std::span<const Vec3> points) {
  if (_lineRender) BigSceneUtils::SetLineRenderData(_lineRender, points, UpdateHeight, GenerateHeightPoint, HeightOffset);
  else _posCache.emplace(points.begin(), points.end());
}

void Handle::SetPoint(int index, Vec3 pos, bool updateHeight) {
  if (updateHeight) Velkin::BigSceneFx::Facade::Common::GetHeight(pos.x, pos.z, pos.y);
  _lineRender->SetPosition(index, pos);
}

void Handle::UpdateStartPos(Vec3 pos, bool updateHeight) {
  if (_lineRender && _lineRender->PositionCount() >= 1) SetPoint(0, pos, updateHeight);
}

// Needs two points, as a lone one counts as the start. Of three points, the one at index 2 moves.
// Nothing is cached: before the renderer is there, the call has no effect.
void Handle::UpdateEndPos(Vec3 pos, bool updateHeight) {
  if (_lineRender && _lineRender->PositionCount() >= 2) SetPoint(_lineRender->PositionCount() - 1, pos, updateHeight);
}

// Saves the material's properties before the first change and only then, so a second setter does
// not store values that are already altered. Without a renderer it returns null, and the texture
// setters do nothing.
host::Material* Handle::OwnMaterial() {
  host::Material* material = _lineRender ? _lineRender->Material() : nullptr;
  if (material && !template_.material) template_.material = *material;
  return material;
}

void Handle::SetTextureScale(float scale, bool clamp) {
  if (host::Material* material = OwnMaterial())
    material->SetTextureScale("_BaseMap", {clamp ? std::clamp(scale, 0.0f, 1.0f) : scale, 1});
}

void Handle::SetUSpeed(float uSpeed) {
  static const host::PropertyId USpeedProperty("_USpeed");
  if (host::Material* material = OwnMaterial()) material->SetFloat(USpeedProperty, uSpeed);
}

void Handle::SetWidth(float width) {
  if (_lineRender) {
    _lineRender->StartWidth(width);
    _lineRender->EndWidth(width);
  } else {
    _width = width;
  }
}

void Handle::SetColor(const host::Color& clr) {
  if (_lineRender) {
    _lineRender->StartColor(clr);
    _lineRender->EndColor(clr);
  } else {
    _colorCache = clr;
  }
}

void Handle::SetActive(bool active) {
  if (_lineRender) _lineRender->gameObject()->SetActive(active);
}

void Handle::SetName(const std::string& name) {
  if (_lineRender) _lineRender->gameObject()->Name(name);
  else _name = name;
}

void Handle::LookAsInTemplate() {
  if (!_lineRender) return;
  _lineRender->StartColor(template_.startColor);
  _lineRender->EndColor(template_.endColor);
  _lineRender->StartWidth(template_.startWidth);
  _lineRender->EndWidth(template_.endWidth);
  // Taking the copy out leaves the optional empty, so the next change by OwnMaterial saves anew.
  // An untouched material has no copy and is left alone.
  if (auto material = std::exchange(template_.material, {}))
    static_cast<host::PropertyBlock&>(*_lineRender->Material()) = *material;
}

// Resets everything before the handle goes back, because ReleaseLine itself resets nothing and the
// pool lends the handle out as it is. Needs a handle owned by a shared_ptr. A second call in a row
// ends in ReleaseLine, which finds pooled_ already set.
void Handle::Release() {
  SetActive(false);
  LookAsInTemplate();
  _posCache.reset();
  _colorCache.reset();
  _name.clear();
  _width = -1;
  UpdateHeight = GenerateHeightPoint = true;
  HeightOffset = kHeightOffset;
  Inst().ReleaseLine(shared_from_this());
}

void Handle::Destroy() {
  LookAsInTemplate();  // the instance may serve again, too
  if (_lineRender) Facade::Assets::ReleaseInstanceAsset(ResName, _lineRender->gameObject());
  _lineRender = nullptr;
  // Only after the release above, which still needs the name.
  ResName.clear();
  _posCache.reset();
}

}  // namespace SlgGame
