/*
 * Shows the parts of a block from objects that are pooled by template name. SceneSubContent
 * follows the life of a content and decides when a part may appear: at once if the additional
 * content is complete, otherwise when the download event calls ShowRes. It then borrows a
 * SubContentRes, which loads the object or reuses a loaded one and places it below the block.
 * Hiding keeps the borrowed object, while OnRelease and Free give it back through ReleaseRes.
 */
#include "worldmap/scene/contents/SceneSubContent.h"

#include "engine/core/D.h"
#include "facade/Game.h"
#include "host/objects/GameObject.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "worldmap/scene/contents/AssetInstGroup.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {

using View::VF;

std::string SubContentRes::ResName() const { return _resTransform ? _resTransform->Name() : ""; }

void SubContentRes::Init(const SceneAssetInstance& instance, const SceneSubAssetInfo& record, host::Transform* parent) {
  // A loaded object can only stand for the name it was loaded under, so another name is logged and
  // nothing is changed.
  if (IsResLoaded && record.Name != _resName)
    return VlkGame::D::Error("Inited SubContentRes ResGo '{0}' doesn't match with '{1}'!", _resName, record.Name);
  // Dispose sets the handle to 0 and clears IsResLoaded, so the Load below starts afresh.
  if (IsResLoaded && !_resTransform) Dispose();  // it went with its scene
  _parent = parent;
  _resData = record;
  _resName = record.Name;
  _disposed = false;
  // Also where it is loaded: this block may be of another size than the last.
  AssetInstGroup::ResInfo::Of(instance, ESceneAssetType::NormalPrefab, _resName, Resources::LoadPriority::Default)
      .Load(_objHandle, {this, &SubContentRes::OnLoadFinished});
  // Also where it was freed, and so hidden, before its first load had ended.
  OnShow();
}

void SubContentRes::OnLoadFinished(int handle) {
  // A load that ends while this waits in the pool places nothing; the next Init asks for the load
  // again.
  if (isFree) return;
  if (handle != _objHandle)
    host::Console::Write(host::LogType::Error, Format("[FATAL]_objHandle != objId\nparent : {0}, _objHandle = {1}, objId = {2}",
                                                      _parent ? _parent->Name() : "", _objHandle, handle));
  host::GameObject* object = VF::TryGetGameObject(_objHandle);
  if (!object) return;
  _resTransform = object->transform();
  Place();
  IsResLoaded = true;
}

void SubContentRes::Place() {
  if (!_resTransform) return;
  // Position and rotation are local to the block, so the parent is set before them.
  _resTransform->Parent(_parent);
  _resTransform->LocalPosition(_resData.LocalPos);
  _resTransform->LocalRotation(_resData.LocalRot);
}

void SubContentRes::OnShow() { VF::SetVisible(_objHandle, true); }

void SubContentRes::OnHide() { VF::SetVisible(_objHandle, false); }

void SubContentRes::Free(bool removeFromParent) {
  isFree = true;
  OnHide();
  // Detached, the pooled object no longer hangs below a block that may be destroyed before it is
  // used again.
  if (removeFromParent && _resTransform) _resTransform->Parent(nullptr);
  NamedObjectPool<SubContentRes>::Inst().Release(_resName, this);
}

void SubContentRes::Dispose(bool force) {
  // Without force it acts once, until Init clears _disposed; with force it acts each time.
  if (std::exchange(_disposed, true) && !force) return;
  VF::DestroyGameObject(_objHandle, true, false);
  _objHandle = 0;
  _resTransform = nullptr;
  IsResLoaded = false;
}

void SceneSubContent::InitData(const SceneAssetInstance& instance, SceneSubAssetInfo record, host::Transform* parent) {
  _instInfo = instance;
  _resData = std::move(record);
  _parent = parent;
  DisposeEvent = {this, &SceneSubContent::OnDisposed};
}

void SceneSubContent::ReleaseRes() {
  // Ends the wait first, so that a later download cannot borrow an object again for a released
  // part.
  WaitForDownload(false);
  if (_res) std::exchange(_res, nullptr)->Free(true);
}

void SceneSubContent::OnInit() {
  Content::OnInit();
  ViewState(eViewContentState::Inited);
}

void SceneSubContent::OnShow() {
  Content::OnShow();
  // Read before the state is overwritten. A repeated OnShow while Showing finds false here and
  // neither shows nor subscribes again.
  bool hidden = ViewState() == eViewContentState::Inited || ViewState() == eViewContentState::Hide;
  ViewState(eViewContentState::Showing);
  auto* download = SlgGame::AdditionalResourceLogic::Instance;
  if (!hidden || !download) return;
  if (download->Completed()) ShowRes();
  else WaitForDownload(true);
}

// The download may end while the player looks at the place.
void SceneSubContent::WaitForDownload(bool wait) {
  using SlgGame::Facade::Game;
  // Keeps at most one subscription: the first call with true finds false and subscribes, a second
  // finds true and returns.
  if (std::exchange(_waits, wait) == wait) return;
  if (wait) Game::OnAdditionalContentDownloaded += {this, &SceneSubContent::ShowRes};
  else Game::OnAdditionalContentDownloaded -= {this, &SceneSubContent::ShowRes};
}

void SceneSubContent::ShowRes() {
  WaitForDownload(false);
  // After a mere hide the object is still held and only has to be made visible.
  if (_res) return _res->OnShow();
  _res = NamedObjectPool<SubContentRes>::Inst().CreateObject(_resData.Name);
  // Must come before Init, because OnLoadFinished ignores an object that is marked free.
  _res->IsFree(false);
  _res->Init(_instInfo, _resData, _parent);
}

void SceneSubContent::OnHide() {
  Content::OnHide();
  ViewState(eViewContentState::Hide);
  // A download that ends while the part is hidden must not bring it up; the next OnShow checks
  // again.
  WaitForDownload(false);
  if (_res) _res->OnHide();
}

void SceneSubContent::OnRelease() {
  Content::OnRelease();
  ViewState(eViewContentState::Released);
  // _resData stays, so the part can borrow an object of the same name when it is shown again.
  ReleaseRes();
}

void SceneSubContent::OnRemove() {
  Content::OnRemove();
  ViewState(eViewContentState::Null);
  _resData = {};
}

void SceneSubContent::Free() {
  ReleaseRes();
  _resData = {};
  ForgetUser();
  ObjectPool<SceneSubContent>::Inst().Release(this);
}

}  // namespace Velkin::BigSceneFx
