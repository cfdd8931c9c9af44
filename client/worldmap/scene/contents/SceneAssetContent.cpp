/*
 * Turns one placed asset into a visual and, once that has loaded, into the contents of its parts.
 * InitData stores what to load, OnInit starts the load, and OnLoadFinish tells whoever subscribed.
 * The parts need both a loaded visual and a shown content, so OnShow and OnLoadFinish each try
 * LoadParts, and the later of the two succeeds. A release keeps the visual; OnRemove drops the
 * parts, and Free also destroys the visual and returns the object to its pool.
 */
#include "worldmap/scene/contents/SceneAssetContent.h"

#include "engine/core/D.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/scene/contents/AssetInstGroup.h"
#include "worldmap/scene/contents/SceneSubContent.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {

using View::VF;

int SceneAssetContent::AllSn = 0;

void SceneAssetContent::InitData(const SceneAssetInstance& instance, const SceneAssetInfo* assetInfo, int indexInBlock) {
  _instInfo = instance;
  _resInfo = assetInfo;
  _idxInBlock = indexInBlock;
}

void SceneAssetContent::SetSceneContentResLoad(Action<SceneAssetContent*, int32_t> callback, int32_t key) {
  OnSceneContentResLoad = std::move(callback);
  assetContentKey = key;
}

host::MeshRenderer* SceneAssetContent::TryGetAssetObjectMeshRenderer() {
  // Searches only while nothing is cached and the load has ended; afterwards the cached renderer
  // is returned until Free clears it.
  if (host::GameObject* object = !_CacheMeshRenderer && IsLoadFinished ? VF::TryGetGameObject(_objHandle) : nullptr)
    _CacheMeshRenderer = object->GetComponentInChildren<host::MeshRenderer>(true);
  return _CacheMeshRenderer;
}

bool SceneAssetContent::IsLoaded() const { return VF::IsLoaded(_objHandle); }

void SceneAssetContent::OnInit() {
  Content::OnInit();
  ViewState(eViewContentState::Inited);
  if (!_resInfo) return;
  auto piece = AssetInstGroup::ResInfo::Of(_instInfo, _resInfo->AssetType, _resInfo->ResName, Priority);
  // An unsupported type also clears _resInfo, so a later OnInit returns early and the error is not
  // logged again before the next InitData.
  if (piece.CanBeShown()) piece.Load(_objHandle, {this, &SceneAssetContent::OnLoadFinish});
  else
    VlkGame::D::Error("[SceneAssetContent] not support this asset type yet: {0}",
                      NameOf(std::exchange(_resInfo, nullptr)->AssetType));
}

void SceneAssetContent::OnLoadFinish(int handle) {
  // Free sets the handle to 0, so a load that ends for an earlier handle is dropped here.
  if (handle != _objHandle) return;
  IsLoadFinished = true;
  if (IsSubContentsShow) LoadParts();
  OnSceneContentResLoad(this, assetContentKey);
}

void SceneAssetContent::LoadParts() {
  // partsRead_ keeps repeated shows from adding the parts twice. It is set only once a carrier was
  // found, so a visual without one is asked again at the next show.
  host::GameObject* object = partsRead_ ? nullptr : VF::TryGetGameObject(_objHandle);
  auto* carrier = object ? object->GetComponent<ResInfoCarrier>() : nullptr;
  if (!carrier) return;
  partsRead_ = true;
  for (SceneSubAssetInfo& record : carrier->GetResDataByIndex(_idxInBlock)) {
    IsResContent = true;
    SceneSubContent* part = _subContent.emplace_back(ObjectPool<SceneSubContent>::Inst().CreateObject());
    // The part takes over the queue and release settings of its block before AddChild hands it on.
    part->Priority = Priority;
    part->DelayReleaseTime = DelayReleaseTime;
    part->ContentQueueIndex = ContentQueueIndex;
    part->ReleaseMode = ReleaseMode;
    part->InitData(_instInfo, std::move(record), object->transform());
    AddChild(part);
  }
}

void SceneAssetContent::OnShow() {
  Content::OnShow();
  bool first = ViewState() == eViewContentState::Inited;
  ViewState(eViewContentState::Showing);
  // With DontProcessHide the visual was never hidden, so only the first show after OnInit has to
  // act on it.
  if (first || !DontProcessHide) AssetInstGroup::SetShown(_objHandle, true, _instInfo.Flags & SceneAssetInstance::Flag_Fade);
  IsSubContentsShow = true;
  if (IsLoadFinished) LoadParts();
}

void SceneAssetContent::OnHide() {
  Content::OnHide();
  ViewState(eViewContentState::Hide);
  if (!DontProcessHide) VF::SetVisible(_objHandle, false);
  IsSubContentsShow = false;
}

void SceneAssetContent::OnRelease() {
  Content::OnRelease();
  ViewState(eViewContentState::Released);
  // One that was hidden before its turn came has yet to make its visual.
  if (VF::IsValid(_objHandle)) _resInfo = nullptr;
}

void SceneAssetContent::DropParts() {
  _resInfo = nullptr;
  // The resources go back first, while the pointers are still held; RemoveAllChild then takes the
  // parts away.
  for (SceneSubContent* part : _subContent) part->ReleaseRes();
  _subContent.clear();
  partsRead_ = false;
  RemoveAllChild(true);
}

void SceneAssetContent::OnRemove() {
  Content::OnRemove();
  ViewState(eViewContentState::Null);
  DropParts();
}

void SceneAssetContent::Free() {
  DropParts();
  VF::DestroyGameObject(_objHandle, true, false);
  _objHandle = 0;
  _CacheMeshRenderer = nullptr;
  // Without this, the next user of the pooled object would inherit the callback and key of the
  // last.
  SetSceneContentResLoad(nullptr, 0);
  DontProcessHide = IsLoadFinished = IsSubContentsShow = IsResContent = false;
  ForgetUser();
  ObjectPool<SceneAssetContent>::Inst().Release(this);
}

}  // namespace Velkin::BigSceneFx
