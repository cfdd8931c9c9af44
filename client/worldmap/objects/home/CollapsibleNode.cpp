/*
 * Gathers models under one pooled scene object and links nodes into a tree. The node shares
 * ownership of its models: AddModel ties them to the node and its root, and Drop unties them.
 * Calls for the models go through EachModel, which walks by index and holds each one, as an action
 * may change the list; of these calls only PlayAnimation goes on to the child nodes. Once Destroy
 * has given the scene object back, the setters for name and place do nothing.
 */
#include "worldmap/objects/home/CollapsibleNode.h"

#include "engine/core/D.h"
#include "util/ListExt.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/view/visuals/GameObjectPool.h"

namespace SlgGame::Collapsiable {

using VlkGame::D;
using Nodes = Velkin::BigSceneFx::View::GameObjectPool;

CollapsibleNode::CollapsibleNode() : _curGo(Nodes::Get(Nodes::EType::CollapsibleNode)) {}

void CollapsibleNode::Destroy() {
  // The models go while the scene object is still there, and the node leaves its parent before the
  // object returns to the pool, so the next user doesn't get it under a foreign parent. The
  // destructor comes through here too.
  RemoveAllModel();
  ReleaseAnimations();
  SetParent(nullptr);
  Nodes::Release(std::exchange(_curGo, nullptr), Nodes::EType::CollapsibleNode, 0);
}

void CollapsibleNode::PlayAnimation(eCollapsibleAnimationState state) {
  Animationable::PlayAnimation(state);
  EachModel([&](CollapsibleModel& model) { model.PlayAnimation(state); });
  for (CollapsibleNode* child : _childNodes) child->PlayAnimation(state);
}

void CollapsibleNode::Name(std::string_view name) {
  if (_curGo) _curGo->Name(name);
}

void CollapsibleNode::SetParent(CollapsibleNode* parent) {
  // Without this, setting the same parent again would do the whole detaching and attaching for
  // nothing.
  if (parent == _parent.get()) return;
  if (_parent) ListExt::RemoveBySwap(_parent->_childNodes, this);
  if (_parent && _curGo) Transform()->Parent(nullptr);
  _parent = parent;
  if (!parent) return;
  parent->_childNodes.push_back(this);
  if (_curGo) Transform()->Parent(parent->Transform(), false);
}

void CollapsibleNode::SetLocalPosition(const Vec3& position) {
  if (_curGo) Transform()->LocalPosition(position);
}

void CollapsibleNode::SetWordPosition(const Vec3& position) {
  if (_curGo) Transform()->Position(position);
}

void CollapsibleNode::SetLocalRotation(const host::Quat& rotation) {
  if (_curGo) Transform()->LocalRotation(rotation);
}

void CollapsibleNode::AddModel(std::shared_ptr<CollapsibleModel> model) {
  const char* refusal = nullptr;
  // Destroy sets ObjId to 0, so a destroyed model needs a new id before it can be added. Only the
  // same model counts as a duplicate: two with equal ids are both accepted, and Find gives the
  // first.
  if (model->ObjId < 1) refusal = "[CollapsibleNode.AddModel] model's ObjId is Invalid! objId={0}, nodeTag={1}, modelRes={2}";
  else if (std::ranges::count(_modelList, model))
    refusal = "[CollapsibleNode.AddModel] model already exist! objId={0}, nodeTag={1}, modelRes={2}";
  if (refusal) return D::Error(refusal, model->ObjId, Tag, model->ModelParam.ResName());
  model->Node = this;
  // Copied once, so the node's Root has to be set before its models are added.
  model->Root = Root;
  _modelList.push_back(std::move(model));
}

CollapsibleModel* CollapsibleNode::Find(int64_t objId) const {
  auto found = std::ranges::find(_modelList, objId, &CollapsibleModel::ObjId);
  return found == _modelList.end() ? nullptr : found->get();
}

void CollapsibleNode::Drop(CollapsibleModel& model) {
  // The root is told first, while the model still has its id, which Destroy clears. Node is
  // cleared last, because Destroy looks at it to decide whether the module hears of the unload.
  if (Root) Root->OnRemoveModel(model);
  model.Destroy();
  model.Root = nullptr;
  model.Node = nullptr;
}

void CollapsibleNode::RemoveModel(CollapsibleModel* model) {
  if (!model) return;
  // The list may hold the last share, and Drop still needs the model after it has left the list.
  std::shared_ptr<CollapsibleModel> hold = model->shared_from_this();
  ListExt::RemoveBySwap(_modelList, hold);
  Drop(*model);
}

void CollapsibleNode::RemoveAllModel() {
  // The list is emptied before the first Drop, so a model that a listener adds meanwhile goes into
  // the new list and stays.
  for (const auto& model : std::exchange(_modelList, {})) Drop(*model);
}

// Their ids become 0, so ShowModel and HideModel don't find them until a new id is set, though an
// index still does.
void CollapsibleNode::DestroyModel() { EachModel(std::mem_fn(&CollapsibleModel::Destroy)); }

CollapsibleModel* CollapsibleNode::GetCollapsibleModel(int index) const {
  // The cast covers negative numbers too: -1 becomes a huge value and fails the test.
  if (size_t(index) < _modelList.size()) return _modelList[size_t(index)].get();
  D::Error("GetCollapsibleModel Error Index = {0}", index);
  return nullptr;
}

void CollapsibleNode::LoadModel(LoadProgressGroup* progressGroup) {
  EachModel([&](CollapsibleModel& model) {
    // Shown first, so that the group gets a model whose load has already been asked for.
    model.Show();
    if (progressGroup) progressGroup->Add(model.shared_from_this());
  });
}

void CollapsibleNode::ShowModel(int64_t objId) {
  if (CollapsibleModel* model = Find(objId)) model->Show();
}

void CollapsibleNode::HideModel(int64_t objId, bool renderOnly) {
  if (CollapsibleModel* model = Find(objId)) model->Hide(renderOnly);
}

void CollapsibleNode::HideModel() {
  EachModel([](CollapsibleModel& model) { model.Hide(true); });
}

// A node without models counts as loaded, and by the next method as not awaited.
bool CollapsibleNode::IsModelLoaded() const { return std::ranges::all_of(_modelList, &CollapsibleModel::IsLoaded); }

bool CollapsibleNode::IsModelAwaited() const { return std::ranges::any_of(_modelList, &CollapsibleModel::IsLoading); }

void CollapsibleNode::RefreshPosition() { EachModel(std::mem_fn(&CollapsibleModel::RefreshPosition)); }
void CollapsibleNode::RefreshGrassMaterial() { EachModel(std::mem_fn(&CollapsibleModel::RefreshGrassMaterial)); }

void CollapsibleNode::ForceHideLamps(bool hide) {
  EachModel([&](CollapsibleModel& model) { model.ForceHideLamps(hide); });
}

void CollapsibleNode::SetVisibleByPosition(bool visible) {
  EachModel([&](CollapsibleModel& model) { model.SetVisibleByPosition(visible); });
}

void CollapsibleNode::SetHideArea(const Vec3& center, float hideRadius) {
  EachModel([&](CollapsibleModel& model) { model.SetHideArea(center, hideRadius); });
}

// Switches the scene object only; no model is loaded or told to draw.
void CollapsibleNode::SetVisible(bool visible) {
  if (!_curGo) return D::Error("[CollapsibleNode.SetVisible] _curGo is null!!");
  _curGo->SetActive(visible);
}

void CollapsibleNode::SetRenderVisible(bool visible) {
  // Hiding stops the drawing of each model and leaves the scene object active, so it works without
  // one. Showing needs the object, and calls Show on each model, which may start a load.
  if (!visible) return HideModel();
  if (!_curGo) return D::Error("[CollapsibleNode.SetRenderVisible] _curGo is null!");
  _curGo->SetActive(true);
  LoadModel(nullptr);
}

void CollapsibleNode::GetModelLoadedInfoForDebug(std::string& text) const {
  for (const auto& model : _modelList)
    if (!model->IsLoaded()) text += model->GetDebugString() + "\n";
}

}  // namespace SlgGame::Collapsiable
