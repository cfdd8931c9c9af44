/*
 * Drives one visual through a handle, from the parameters that Initialize stores. OnInit creates
 * the visual where there is none and starts its load, OnShow and OnHide switch it by the chosen
 * hide method, and OnRelease destroys it. The parameters outlast a release, so a later OnInit can
 * build the same visual again.
 */
#include "worldmap/scene/contents/VkContent.h"

#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {

using View::VF;

void VkContent::Initialize(const std::string& resName, int layer, Resources::LoadPriority priority, HideMethod hideMethod,
                           const Vec3& position, const host::Quat& rotation, const Vec3& scale) {
  _param.ResName(resName);
  _param.Position(position);
  _param.Rotation(rotation);
  _param.Scale(scale);
  _param.Layer(layer);
  _param.LoadPriority(priority);
  _hideMethod = hideMethod;
}

const std::string& VkContent::Name() {
  // Built at the first call and then kept; Free clears it, since the next user may show another
  // template.
  if (_name.empty()) _name = Format("VkContent - {0}", _param.ResName());
  return _name;
}

std::string VkContent::GetDebugString() const {
  return Format("VkContent: ResName={0}, ContentState={1}, obj.isLoaded={2}", _param.ResName(), NameOf(ViewState()), IsLoaded());
}

void VkContent::Preload() { VF::Load(_objHandle, nullptr); }

bool VkContent::IsLoaded() const { return VF::IsLoaded(_objHandle); }

void VkContent::OnInit() {
  Content::OnInit();
  ViewState(eViewContentState::Inited);
  if (VF::IsInvalid(_objHandle)) _objHandle = VF::CreateCommonlyGameObject(View::CommonlyGameObjType::NormalGameObject, -1);
  // The parameters go in before Load, which needs to know what to load.
  VF::SetParam(_objHandle, _param);
  VF::Load(_objHandle, nullptr);
}

void VkContent::OnShow() {
  Content::OnShow();
  ViewState(eViewContentState::Showing);
  VF::SetVisible(_objHandle, true);
  // Undoes what OnHide did under the same method; the other methods never turn rendering off.
  if (_hideMethod == HideMethod::RenderDisable) VF::SetRenderVisible(_objHandle, true);
}

void VkContent::OnHide() {
  Content::OnHide();
  ViewState(eViewContentState::Hide);
  // DoNothing matches neither branch, so the state becomes Hide while the visual stays as it was.
  if (_hideMethod == HideMethod::InActive) VF::SetVisible(_objHandle, false);
  else if (_hideMethod == HideMethod::RenderDisable) VF::SetRenderVisible(_objHandle, false);
}

void VkContent::OnRelease() {
  Content::OnRelease();
  ViewState(eViewContentState::Released);
  VF::DestroyGameObject(_objHandle, true, false);
}

void VkContent::Free() {
  _name.clear();
  ForgetUser();
  ObjectPool<VkContent>::Inst().Release(this);
}

}  // namespace Velkin::BigSceneFx
