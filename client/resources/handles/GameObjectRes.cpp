/*
 * Applies wishes for place, state and look to an instance, or keeps them until there is one. The
 * setters go through Set, which stores the value, applies it to a living instance and marks
 * whether the next one gets it. OnLoadRes does what is marked, in a fixed order; the looks have
 * flags of their own and run through the same public methods again. Before a change to renderers
 * or materials the old state is noted, and DestroyImpl lets RestoreLook put it back on a borrowed
 * instance.
 */
#include "resources/handles/GameObjectRes.h"

#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/draw/Material.h"
#include "resources/handles/MaterialEffectComponent.h"
#include "resources/pools/DynamicResMod.h"
#include "util/CommonUtil.h"

namespace SlgGame {

using host::Material, host::Quat, host::Renderer, host::Vec3;
using Place = host::Transform;  // "Transform" is a member here

GameObjectRes::GameObjectRes(const std::string& name) {
  // Called on the base by name, because this class deletes its own NeedInstantiate: there is
  // always an instance.
  ObjectRes::NeedInstantiate(true);
  Name(name);
}
// Virtual calls no longer reach a derived class here, so each class calls its own DestroyImpl. For
// an AnimObjectRes this one has already run by then, so it must bear running twice.
GameObjectRes::~GameObjectRes() { GameObjectRes::DestroyImpl(); }

void GameObjectRes::parent(Place* parent) {
  Set(_parent, parent, Transform(), [&](Place& at) { at.Parent(parent); });
}
Vec3 GameObjectRes::position() const { return Transform() ? Transform()->Position() : _position.value; }
// World and local position are two ways to say one thing, so each setter unmarks the other. After
// localPosition({1, 0, 0}) and then position({10, 0, 4}) without an instance, OnLoadRes sets {10,
// 0, 4} alone. Until then localPosition() still gives {1, 0, 0}.
void GameObjectRes::position(const Vec3& position) {
  Set(_position, position, Transform(), [&](Place& at) { at.Position(position); });
  _localPosition.cached = false;  // the last wish counts
}
Vec3 GameObjectRes::localPosition() const { return Transform() ? Transform()->LocalPosition() : _localPosition.value; }
void GameObjectRes::localPosition(const Vec3& position) {
  Set(_localPosition, position, Transform(), [&](Place& at) { at.LocalPosition(position); });
  _position.cached = false;
}
Vec3 GameObjectRes::localScale() const { return Transform() ? Transform()->LocalScale() : _localScale.value; }
void GameObjectRes::localScale(const Vec3& scale) {
  Set(_localScale, scale, Transform(), [&](Place& at) { at.LocalScale(scale); });
}
Quat GameObjectRes::localRotation() const { return Transform() ? Transform()->LocalRotation() : _localRotation.value; }
// Shares the rule of the positions: the later of localRotation and rotation is the one that the
// next instance gets.
void GameObjectRes::localRotation(const Quat& rotation) {
  Set(_localRotation, rotation, Transform(), [&](Place& at) { at.LocalRotation(rotation); });
  _rotation.cached = false;
}
Quat GameObjectRes::rotation() const { return Transform() ? Transform()->Rotation() : _rotation.value; }
void GameObjectRes::rotation(const Quat& rotation) {
  Set(_rotation, rotation, Transform(), [&](Place& at) { at.Rotation(rotation); });
  _localRotation.cached = false;
}

// Without an instance this is the last wish, or false if there was none.
bool GameObjectRes::Active() const { return _gameobject ? _gameobject->ActiveSelf() : _activeSelf.value.value_or(false); }
void GameObjectRes::Active(bool active) {
  // Compared with the last wish, not with the object: if others switched the object meanwhile, the
  // same wish doesn't switch it back. An empty value equals neither true nor false, so the first
  // call gets through.
  if (_activeSelf.value == active) return;
  Set(_activeSelf, active, _gameobject.get(), [&](host::GameObject& object) { object.SetActive(active); });
}

void GameObjectRes::layer(int layer) {
  if (_layer.value == layer) _layer.cached = true;
  else
    Set(_layer, layer, _gameobject.get(),
        [&](host::GameObject& object) { CommonUtil::SetLayer(&object, layer, setLayerRecursion); });
}
// Forgets the wish for the next instance; a living one keeps the layer it has.
void GameObjectRes::ResetLayerSetting() {
  _layer = {0};
  setLayerRecursion = false;
}

// Turns once towards where the target is now and doesn't follow it. Without an instance the target
// is kept, and its place is read at the load.
void GameObjectRes::LookAt(Place* target) {
  if (Transform() && target) Transform()->LookAt(target->Position());
  else _lookAtTargetCache = target;
}

void GameObjectRes::GameObject(host::GameObject* gameObject) {
  if (gameObject && gameObject == Shown()) return;
  // The full DestroyImpl would also wipe the looks that wait for a first instance, so it runs only
  // where there is an instance to give up.
  if (_gameobject) DestroyImpl();
  else ObjectRes::DestroyImpl();  // what was asked for stays
  _object = gameObject;
  // Must come before OnLoadRes, which turns it into ERROR for null.
  _resStatus = Status::OK;
  OnLoadRes(gameObject ? gameObject->Name() : "");
}

void GameObjectRes::OnLoadRes(const std::string&) {
  _gameobject = dynamic_cast<host::GameObject*>(Object());
  if (!_gameobject) {
    _resStatus = Status::ERROR;
    return;
  }
  Place* at = Transform();
  // Position and rotation are those in the world, the scale is the local one. They must be read
  // before the wishes below change them.
  originalPos = at->Position();
  originalScale = at->LocalScale();
  originalRot = at->Rotation();
  Ref<GameObjectRes> self = this;
  auto isOver = [&] { return !self || !_gameobject; };  // what hears that it shows may be the end of this
  // The parent comes first, because the local values below count from it.
  if (_parent.cached) at->Parent(_parent.value);
  if (isOver()) return;
  if (_localScale.cached) at->LocalScale(_localScale.value);
  if (_localPosition.cached) at->LocalPosition(_localPosition.value);
  if (_localRotation.cached) at->LocalRotation(_localRotation.value);
  if (_position.cached) at->Position(_position.value);
  if (_rotation.cached) at->Rotation(_rotation.value);
  if (_layer.cached) CommonUtil::SetLayer(_gameobject, _layer.value, setLayerRecursion);
  // The value is there whenever the mark is: Set stores it before marking, and DestroyImpl clears
  // both together.
  if (_activeSelf.cached) _gameobject->SetActive(*_activeSelf.value);
  if (isOver()) return;
  if (Place* target = _lookAtTargetCache) at->LookAt(target->Position());
  // At most one of these two runs, since SetTransparent and SetOpaque each clear the other's flag.
  // With the instance there they clear their own as well, so the look is not repeated for the next
  // one.
  if (_needSetTransparent) SetTransparent(_alphaCache);
  if (_needSetOpaque) SetOpaque();
  if (_needSetAllRender) SetAllRenderEnable(_setAllRendersEnable, _setRendersIncludeInactive);
  // Taken out first, so that the tween runs for this instance alone.
  if (auto tween = std::exchange(_twScaleCache, {})) RunTweenScale(tween->scale, tween->duration);
  if (SortingOrder) SetAllRenderOrder(SortingOrder, !_gameobject->ActiveInHierarchy());  // also of one that shows later
  // Comes last, so that the effects start from the materials that SetTransparent or SetOpaque has
  // put in.
  if (_materailEffect) _materailEffect->OnLoaded();
}

void GameObjectRes::DestroyImpl() {
  // Must come before _allRendersCache is reset: the noted values are found by their place in that
  // list.
  RestoreLook();
  // Set directly, without SetZOffset, because RestoreLook has just dropped the effects.
  _isDragableState = false;
  _gameobject = nullptr;
  if (!KeepTransformValue) {
    _parent.cached = _localScale.cached = _localPosition.cached = _localRotation.cached = _position.cached = _rotation.cached =
        _layer.cached = false;
    // The value goes too, not just the mark: Active compares with it and would ignore the same
    // wish for the next instance.
    _activeSelf = {};
  }
  _allRendersCache.reset();
  ObjectRes::DestroyImpl();
}

namespace {

// Of a material and all its copies.
std::string BaseName(const Material& material) {
  // "Wall (Instance)" and "Wall(Instance)(Instance)" both give "Wall". SetOpaque counts on this to
  // get from a transparent copy back to its source.
  return std::string(host::Trim(host::ReplaceAll(material.Name(), "(Instance)", "")));
}

// The one that all share under this name. Its textures went with their bundle if that was closed; then it gets the newer ones.
Material* Shared(const std::string& name, const Material& newer) {
  auto* shared = dynamic_cast<Material*>(DynamicResMod::Inst().GetRes(name));
  if (shared)
    for (auto& entry : newer.Entries())
      if (!entry.floats && !shared->GetTexture(entry.id)) shared->SetTexture(entry.id, newer.TextureOf(entry));
  return shared;
}

template <class Get>
void Remember(std::vector<int>& before, const std::vector<Ref<Renderer>>& renderers, Get get) {
  // Only the first call notes anything. If SetAllRenderEnable(false, true) runs twice on an
  // enabled renderer, the first call notes 1; a second note would be 0, and RestoreLook would
  // leave it hidden. A renderer that is gone gets a 0 to keep the places in step with the list.
  if (before.empty())
    for (const auto& renderer : renderers) before.push_back(renderer ? int(get(*renderer)) : 0);
}

}  // namespace

// Calls back for the lit ones; what that gives takes their place.
void GameObjectRes::ReplaceLit(Renderer& renderer, const std::function<Material*(Material&)>& replace) {
  // Case matters: "Custom/Lit" counts as lit, "Custom/Unlit" doesn't.
  auto isLit = [](const std::string& shader) { return shader == "lit" || shader.find("Lit") != shader.npos; };
  // The effects work on copies, so they come off before the materials are read. Otherwise the
  // copies would be noted as the original look.
  const bool effects = _materailEffect && _materailEffect->TakeOff();  // others share what is replaced
  auto materials = renderer.SharedMaterials();
  // Noted at the first change of a renderer only; later calls would note materials that were
  // already replaced.
  if (std::ranges::none_of(recoloured_, [&](auto& one) { return one.renderer == &renderer; }))
    recoloured_.push_back({&renderer, materials});
  // Empty slots and those with other shaders stay where they are, so the order of the materials
  // holds.
  for (auto& material : materials)
    if (material && material->Shader() && isLit(material->Shader()->Name())) material = replace(*material);
  renderer.SharedMaterials(std::move(materials));
  if (effects) _materailEffect->OnLoaded();
}

// Effects go before the materials are put back, since they sit on top of them. An instance that
// isn't borrowed keeps its changed look; what was noted about it is dropped all the same.
void GameObjectRes::RestoreLook() {
  _needSetOpaque = _needSetTransparent = _needSetAllRender = false;
  _lookAtTargetCache = nullptr;
  _twScaleCache.reset();
  scaleTween_.Kill();
  ClearMaterialEffect();
  auto restore = [&](std::vector<int>& before, auto set) {
    // The index is good for both lists: Remember fills the values from _allRendersCache, which
    // stays the same until DestroyImpl has called this.
    for (size_t i = 0; i < before.size(); ++i)
      if (Renderer* renderer = borrowed_ ? (*_allRendersCache)[i].get() : nullptr) set(*renderer, before[i]);
    before.clear();
  };
  restore(enabledBefore_, [](Renderer& one, int enabled) { one.Enabled(enabled); });
  restore(orderBefore_, [](Renderer& one, int order) { one.SortingOrder(order); });
  restore(layerBefore_, [](Renderer& one, int layer) { one.gameObject()->Layer(layer); });
  for (auto& [renderer, materials] : std::exchange(recoloured_, {}))
    if (renderer && borrowed_) renderer->SharedMaterials(std::move(materials));
}

Renderer* GameObjectRes::FirstRenderer() const {
  host::GameObject* shown = Shown();
  return shown ? shown->GetComponentInChildren<Renderer>(!shown->ActiveInHierarchy()) : nullptr;
}

// The alpha is kept for OnLoadRes, which calls this again if there is no instance now.
void GameObjectRes::SetTransparent(float alpha) {
  _alphaCache = alpha;
  _needSetTransparent = !Shown();
  _needSetOpaque = false;
  Renderer* renderer = FirstRenderer();
  if (!renderer) return;
  auto& shared = DynamicResMod::Inst();
  ReplaceLit(*renderer, [&](Material& material) {
    // For "Wall (Instance)" the table gets "Wall", the source that SetOpaque returns to, and
    // "Wall-transparent", the one that is shown.
    std::string base = BaseName(material), key = base + "-transparent";
    // The renderer's own goes with the renderer: the table gets a copy.
    if (!Shared(base, material)) shared.AddRes(base, material.Clone());
    Material* transparent = Shared(key, material);
    if (!transparent) {
      transparent = material.Clone();
      transparent->SetFloat("_Surface", 1);
      transparent->SetFloat("_Blend", 0);
      transparent->SetInt("_SrcBlend", 5);
      transparent->SetInt("_DstBlend", 10);
      transparent->SetInt("_ZWrite", 0);
      transparent->DisableKeyword("_ALPHAPREMULTIPLY_ON");
      transparent->SetOverrideTag("RenderType", "Transparent");
      transparent->RenderQueue(3000);  // what is drawn so late casts no shadow
      shared.AddRes(key, transparent);
    }
    // Done for a material found in the table too: the colour is that of the material being
    // replaced, and the latest alpha holds for everybody who shares it.
    host::Color color = material.GetColor("_BaseColor");
    color.a = alpha;
    transparent->SetColor("_BaseColor", color);
    return transparent;
  });
}

void GameObjectRes::SetOpaque() {
  _needSetOpaque = !Shown();
  _needSetTransparent = false;
  Renderer* renderer = FirstRenderer();
  if (!renderer) return;
  ReplaceLit(*renderer, [](Material& material) {
    // The table has the source once SetTransparent has put it there. Without one the material
    // stays as it is.
    Material* base = Shared(BaseName(material), material);
    return base ? base : &material;
  });
}

// The first call decides for as long as the instance stays: later ones get the same list, whatever
// includeInactive says. The notes for RestoreLook depend on that fixed order.
const std::vector<Ref<Renderer>>& GameObjectRes::GetAllRenderers(bool includeInactive) {
  static const std::vector<Ref<Renderer>> none;
  if (!_gameobject) return none;
  if (!_allRendersCache) {
    auto found = _gameobject->GetComponentsInChildren<Renderer>(includeInactive);
    _allRendersCache.emplace(found.begin(), found.end());
  }
  return *_allRendersCache;
}

void GameObjectRes::SetAllRenderEnable(bool enable, bool includeInactive) {
  _setAllRendersEnable = enable;
  _setRendersIncludeInactive = includeInactive;
  _needSetAllRender = !_gameobject;
  // Without an instance the list is empty, so nothing is noted or switched here, and the flag
  // above makes OnLoadRes call this again.
  Remember(enabledBefore_, GetAllRenderers(includeInactive), [](Renderer& one) { return one.Enabled(); });
  for (auto& renderer : GetAllRenderers(includeInactive))
    if (renderer) renderer->Enabled(enable);
}
void GameObjectRes::SetAllRenderLayer(int layer, bool includeInactive) {
  Remember(layerBefore_, GetAllRenderers(includeInactive), [](Renderer& one) { return one.gameObject()->Layer(); });
  for (auto& renderer : GetAllRenderers(includeInactive))
    if (renderer) renderer->gameObject()->Layer(layer);
}
// Leaves the SortingOrder field alone, so the next instance is ordered by the field and not by
// this call.
void GameObjectRes::SetAllRenderOrder(int order, bool includeInactive) {
  Remember(orderBefore_, GetAllRenderers(includeInactive), [](Renderer& one) { return one.SortingOrder(); });
  for (auto& renderer : GetAllRenderers(includeInactive))
    if (renderer) renderer->SortingOrder(order);
}

void GameObjectRes::RunTweenScale(float scale, float duration) {
  // A tween still running would write the same scale as the new one. The kept localScale doesn't
  // change, so the next instance starts from that and not from where the tween ended.
  scaleTween_.Kill();
  if (_gameobject) scaleTween_ = host::Tween::Scale(Transform(), Vec3(scale), duration);
  else _twScaleCache = {scale, duration};
}

void GameObjectRes::DragableState(bool drag) {
  constexpr float kFront = -500000;
  // Acts only when the state changes. The end of the drag sets the offset to 0 instead of clearing
  // the effects, which would take a changed colour with it.
  if (std::exchange(_isDragableState, drag) != drag) SetZOffset(drag ? kFront : 0);
}

// Made at the first effect. ClearMaterialEffect and DestroyImpl delete it, so the reference must
// not be kept.
MaterialEffectComponent& GameObjectRes::Effects() {
  if (!_materailEffect) _materailEffect = std::make_unique<MaterialEffectComponent>(*this);
  return *_materailEffect;
}

void GameObjectRes::AddMaterialEffect(MaterialEffectParameterInfo& effInfo) { Effects().AddMaterialEffect(effInfo); }

void GameObjectRes::AddShaderKeyWordEffect(const std::string& keyword, bool isEnable, const std::string& tag,
                                           const std::string& excludeNameKey) {
  Effects().AddShaderKeyWordEffect(keyword, isEnable, tag, excludeNameKey);
}

void GameObjectRes::ChangeColor(const host::Color& color) {
  constexpr char kTag[] = "ChangeColor", kExclude[] = "nochangecolor";
  // The keyword and the colour are two effects. They carry the same tag and exclude key, which
  // must stay alike so that they are meant for the same materials.
  AddShaderKeyWordEffect("_CHANGECOLOR", true, kTag, kExclude);
  MaterialEffectParameterInfo effect{.ParameterType = MaterialEffectParameterTypes::Color, .Tag = kTag, .ExcludeNameKey = kExclude};
  effect.ShaderPropertyID = host::PropertyId("_ChangeColor").value;
  effect.ColorValue = color;
  AddMaterialEffect(effect);
}

void GameObjectRes::SetZOffset(float offset) {
  MaterialEffectParameterInfo effect{.ParameterType = MaterialEffectParameterTypes::Float, .Name = "_OffsetUnits"};
  effect.FloatValue = offset;
  AddMaterialEffect(effect);
}

void GameObjectRes::ClearMaterialEffect() { _materailEffect.reset(); }

std::string GameObjectRes::GetDebugString() const {
  // Indexed by the number of the status, so the names must follow the order of Status, and a new
  // status needs a name here.
  constexpr const char* kStates[] = {"NONE", "OK", "ERROR", "WAIT", "DESTROYED"};
  auto text = [](const Vec3& v) { return Format("({0:F2}, {1:F2}, {2:F2})", v.x, v.y, v.z); };
  Quat turned = this->rotation();
  std::string rotation = Format("({0:F2}, {1:F2}, {2:F2}, {3:F2})", turned.x, turned.y, turned.z, turned.w);
  return Format("Name={0} ResState={1} ActiveSelf={2}\n", Name(), kStates[int(_resStatus)], Active()) +
         Format("Pos={0},Rotation={1},scale={2}\n", text(position()), rotation, text(localScale())) +
         Format("_needSetTransparent={0} _alphaCache={1}\n", _needSetTransparent, _alphaCache) +
         Format("_needSetOpaque={0}\n", _needSetOpaque) +
         Format("_needSetAllRender={0}, _setAllRendersEnable={1}, _setRendersIncludeInactive={2}\n", _needSetAllRender,
                _setAllRendersEnable, _setRendersIncludeInactive);
}

}  // namespace SlgGame
