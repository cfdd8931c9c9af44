/*
 * Finds the visual behind a handle and hands it the call with the same arguments. Each function
 * asks GetSafeObj once, and a null answer ends the call; there is no result, so the caller isn't
 * told that nothing was done. No state is kept here, and what a call means for a visual that
 * hasn't loaded yet is up to the visual.
 */
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/VF.h"

// What goes straight through to the visual.
namespace Velkin::BigSceneFx::View {

void VF::SetVersion(int handle, int version) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Version(version);
}

// The pointer goes on as it is; nothing here copies or frees the record. The component tests call
// this before Load, because the start state may choose the resource to load.
void VF::SetMapLodFSMParam(int handle, MapLodFSMParam* param) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetMapLodFSMParam(param);
}

void VF::Pause(int handle) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Pause();
}

void VF::Resume(int handle) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Resume();
}

void VF::SetVisible(int handle, bool visible) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Visible(visible);
}

void VF::SetRenderVisible(int handle, bool visible) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->RenderVisible(visible);
}

void VF::SetChildVisible(int handle, const std::string& child, bool visible) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetChildVisible(child, visible);
}

// Hiding doesn't lose the points: the line test hides the line, finds nothing drawn, shows it
// again and gets the points back.
void VF::SetLineVisiable(int handle, bool visible) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetLineVisiable(visible);
}

void VF::SetTransparent(int handle, float alpha) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetTransparent(alpha);
}

void VF::SetOpaque(int handle) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetOpaque();
}

// The duration is in seconds. A fade asked for before the load waits for it, and 0 shows the
// visual at once.
void VF::FadeIn(int handle, float duration) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->FadeIn(duration);
}

void VF::FadeOut(int handle, float duration) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->FadeOut(duration);
}

void VF::SetRotation(int handle, const Quat& quat) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Rotation(quat);
}

void VF::SetScale(int handle, const Vec3& scale) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Scale(scale);
}

void VF::SetLayer(int handle, int layer) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Layer(layer);
}

void VF::Detach(int handle) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Detach();
}

void VF::SetClickInfo(int handle, int dataType, int64_t id1, int64_t id2) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetClickInfo(dataType, id1, id2);
}

// Also sets paused particles going again, without a Resume in between.
void VF::PlayParticle(int handle) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->PlayParticle();
}

void VF::SetParticleSpeed(int handle, float speed) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetParticleSpeed(speed);
}

void VF::SetLinePositions(int handle, RoutePoints posList, bool duplicate, bool isSegment, float midPathOffset) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetLinePositions(posList, duplicate, isSegment, midPathOffset);
}

void VF::SetLineCenterPositions(int handle, const Vec3& pos) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetLineCenterPositions(pos);
}

// With no visual behind the handle the callback is dropped uncalled, so a caller can't count on it
// to go on. The same holds for the other tweens below.
void VF::DoMove(int handle, const Vec3& endPos, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoMove(endPos, duration, std::move(complete));
}

void VF::DoLocalMove(int handle, const Vec3& endPos, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoLocalMove(endPos, duration, std::move(complete));
}

void VF::DoRotation(int handle, const Vec3& endPos, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoRotation(endPos, duration, std::move(complete));
}

void VF::DoLocalRotation(int handle, const Vec3& endPos, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoLocalRotation(endPos, duration, std::move(complete));
}

void VF::DoScale(int handle, const Vec3& endPos, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoScale(endPos, duration, std::move(complete));
}

// jumpPower is the height of the hop: from x = 1 to x = 3 with power 4, one jump and 1 s, the
// visual is at (2, 4, 0) after 0.5 s.
void VF::DoJump(int handle, const Vec3& endPos, float jumpPower, int jumpNum, float duration, Func<void> complete) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DoJump(endPos, jumpPower, jumpNum, duration, std::move(complete));
}

void VF::AddMaterialEffect(int handle, const SlgGame::MaterialEffectParameterInfo& effInfo) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->AddMaterialEffect(effInfo);
}

// With destroyComponent set, the renderers get their shared materials back, yet the list of
// effects stays: the next effect brings the earlier ones back.
void VF::ClearMaterialEffect(int handle, bool destroyComponent) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->ClearMaterialEffect(destroyComponent);
}

void VF::SetCanOverride(int handle, bool canOverride) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetCanOverride(canOverride);
}

void VF::SetCanFall(int handle, bool canFall) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetCanFall(canFall);
}

void VF::SetCanFire(int handle, bool canFire) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetCanFire(canFire);
}

void VF::SetResType(int handle, int resType) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetResType(resType);
}

void VF::ChangeColor(int handle, const host::Color& color, float saturation) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->ChangeColor(color, saturation);
}

void VF::SetZOffset(int handle, float offset) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetZOffset(offset);
}

}  // namespace Velkin::BigSceneFx::View
