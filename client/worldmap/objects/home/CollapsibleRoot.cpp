/*
 * Keeps the nodes of one castle by tag and its models by id, and passes calls on a tag on to the
 * node that has it; an unknown tag is ignored. A node has to exist before GetOrCreateModel can put
 * a model under it. The root is a node too and answers to the tag None, but it isn't in its own
 * node map, so the calls that walk the nodes with EachNodeBut pass it by. What the state is, and
 * so whether a new model starts hidden, comes from a state machine that the root only points to.
 */
#include "worldmap/objects/home/CollapsibleRoot.h"

#include "engine/core/D.h"
#include "host/physics/Collider.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"

namespace SlgGame::Collapsiable {

using VlkGame::D;

namespace {

void Configure(CollapsibleNode& node, const NodeConfig& config) {
  // Both setters get the same localPosition; the flag decides which of them takes it.
  config.isWordPosition ? node.SetWordPosition(config.localPosition) : node.SetLocalPosition(config.localPosition);
  node.SetLocalRotation(config.localRotation);
  for (const auto& [state, info] : config.nodeAnimationMap) node.RegisterAnimation(state, *info);
}

template <class T>
void AddOnce(std::vector<T>& list, T item) {
  // Keeps the order of first appearance, and counts what the caller had in the list before: adding
  // 7 to {7, 9} changes nothing, adding 8 gives {7, 9, 8}.
  if (!std::ranges::count(list, item)) list.push_back(item);
}

}  // namespace

CollapsibleRoot::CollapsibleRoot() {
  Root = this;
  Name("CollapsibleRoot");
}

// Here, while the map of the models is there for them to leave.
CollapsibleRoot::~CollapsibleRoot() {
  _nodeTagMap.clear();
  // Models made under the tag None hang on the root itself, and the base class's destructor would
  // run only after _modelObjMap is gone.
  RemoveAllModel();
}

void CollapsibleRoot::BindParent(host::GameObject* parent) {
  if (!Transform()) return;
  // A null parent detaches the castle and leaves its pose as it is; only a new parent resets it.
  if (!parent) return Transform()->Parent(nullptr);
  Transform()->Parent(parent->transform(), false);
  Transform()->LocalPose(Vec3(0), host::Quat(1, 0, 0, 0), Vec3(1));
}

void CollapsibleRoot::SetStateMachine(CollapsibleStateMachine* machine, eCollapsibleState initState) {
  StateMachine = machine;
  // Must come before ChangeState, which does nothing without an owner and whose states reach the
  // castle through it.
  machine->Owner = this;
  machine->ChangeState(initState);
}

CollapsibleStateMachine* CollapsibleRoot::ReleaseStateMachine() {
  // The pointer is still set while the machine folds the castle, so CurrentState() answers during
  // that. A second call returns null.
  if (StateMachine) StateMachine->OnRelease();
  return std::exchange(StateMachine, nullptr);
}

eCollapsibleState CollapsibleRoot::CurrentState() const {
  return StateMachine ? StateMachine->CurrentState() : eCollapsibleState::None;
}

// Readies the root for another castle: the nodes stay, the models and the settings of this one go.
// The state machine isn't let go here; ReleaseStateMachine does that.
void CollapsibleRoot::Release() {
  IsCentral = ForceExpand = DisableExpand = _changeColor = false;
  IsLockCollapsing = IsInvokedLockCollapsingAction = false;
  LockCollapsingAction = nullptr;
  // No node in the map has the tag None, because GetOrCreateNode returns the root for it, so this
  // leaves none out.
  EachNodeBut(CollapseModelTag::None, [](CollapsibleNode& node) {
    node.RemoveAllModel();
    if (node.GetGameObject()) {
      node.SetVisible(true);
      node.Transform()->LocalScale(Vec3(1));  // for the next castle's
    }
  });
  RemoveAllModel();
  _modelObjMap.clear();
  // Last, because the root is handed back here, still under the id of the castle it served.
  CollapsibleMod::Inst().Release(ObjId, this);
}

CollapsibleNode* CollapsibleRoot::GetNode(uint32_t tag) {
  if (tag == CollapseModelTag::None) return this;
  auto found = _nodeTagMap.find(tag);
  return found == _nodeTagMap.end() ? nullptr : found->second.get();
}

CollapsibleNode* CollapsibleRoot::GetOrCreateNode(uint32_t tag, std::string_view name, bool initByConfig) {
  // A node that exists comes back as it is: name and initByConfig count only for a new one.
  if (CollapsibleNode* known = GetNode(tag)) return known;
  CollapsibleNode* node = (_nodeTagMap[tag] = std::make_unique<CollapsibleNode>()).get();
  if (!name.empty()) node->Name(name);
  node->Root = this;
  node->Tag = tag;
  node->SetParent(this);
  // After SetParent, so that the local pose is set under the parent it is meant for.
  if (const NodeConfig* config = initByConfig ? CollapsibleHelper::GetNodeConfig(tag) : nullptr) Configure(*node, *config);
  return node;
}

void CollapsibleRoot::InitDefaultNode(bool skipOuterMainBuilding) {
  // Nodes outlive Release, so a root that serves again stops here, whatever the argument.
  if (_isDefaultNodeInit && !_nodeTagMap.empty()) return;
  if (CollapsibleHelper::DefulatNodeConfigs.empty())
    return D::Error("[CollapsibleRoot.InitDefaultNode] not assign CollapsibleHelper.DefulatNodeConfigs!");
  // GetOrCreateNode gets false because Configure follows here anyway, also for nodes that were
  // made earlier; with true a new node could be configured twice.
  for (const NodeConfig& config : CollapsibleHelper::DefulatNodeConfigs)
    if (!skipOuterMainBuilding || config.tag != MainNodeTag) Configure(*GetOrCreateNode(config.tag, config.name, false), config);
  _isDefaultNodeInit = true;
}

void CollapsibleRoot::SetNodeVisible(uint32_t tag, bool visible) {
  if (CollapsibleNode* node = GetNode(tag)) node->SetVisible(visible);
}

void CollapsibleRoot::SetNodeRenderVisible(uint32_t tag, bool visible) {
  if (CollapsibleNode* node = GetNode(tag)) node->SetRenderVisible(visible);
}

void CollapsibleRoot::SetNodeVisibleByPosition(uint32_t tag, bool visible) {
  if (CollapsibleNode* node = GetNode(tag)) node->SetVisibleByPosition(visible);
}

void CollapsibleRoot::SetNodeVisibleExclude(uint32_t excludeTag, bool visible) {
  EachNodeBut(excludeTag, [&](CollapsibleNode& node) { node.SetVisible(visible); });
}

void CollapsibleRoot::SetNodeRenderVisibleExclude(uint32_t excludeTag, bool visible) {
  EachNodeBut(excludeTag, [&](CollapsibleNode& node) { node.SetRenderVisible(visible); });
}

void CollapsibleRoot::PlayAnimations(eCollapsibleAnimationState state, uint32_t tag) {
  if (CollapsibleNode* node = GetNode(tag)) node->PlayAnimation(state);
}

bool CollapsibleRoot::HasAnimationPlaying() const { return CollapsibleAnimationMod::Inst().HasAnimationPlaying(); }

CollapsibleModel* CollapsibleRoot::GetModel(int64_t objId) const {
  auto found = _modelObjMap.find(objId);
  return found == _modelObjMap.end() ? nullptr : found->second.get();
}

void CollapsibleRoot::OnRemoveModel(const CollapsibleModel& model) {
  // The id goes by value, so the erase may destroy the model that the reference names.
  if (model.ObjId) return OnRemoveModel(model.ObjId);
  // Without an id the key is unknown, so the entry is searched for by the model's address.
  auto entry = std::ranges::find(_modelObjMap, &model, [](const auto& one) { return one.second.get(); });
  if (entry != _modelObjMap.end()) _modelObjMap.erase(entry);
}

CollapsibleModel* CollapsibleRoot::GetOrCreateModel(int64_t objId, uint32_t parentNodeTag) {
  // A known id wins over parentNodeTag: the model isn't moved to another node.
  if (CollapsibleModel* known = GetModel(objId)) return known;
  CollapsibleNode* node = GetNode(parentNodeTag);
  if (!node) {
    D::Error("[CollapsibleRoot.GetOrCreateModel] node not found! tag={0}", parentNodeTag);
    return nullptr;
  }
  // The local copy shares ownership with the map, so the model outlives an erase of its entry
  // while it is being set up.
  auto model = _modelObjMap[objId] = std::make_shared<CollapsibleModel>();
  model->ObjId = objId;
  node->AddModel(model);
  // InitFade reads the hall's place from this model.
  if (parentNodeTag == CollapseModelTag::InnerMainBuilding) mInnerHallModel = model.get();
  if (const NodeConfig* config = CollapsibleHelper::GetNodeConfig(parentNodeTag))
    for (const auto& [state, info] : config->modelAnimationMap) model->RegisterOrUpdateAnimation(state, *info);
  if (_changeColor) model->ChangeColor(_color, _saturation);
  using enum eCollapsibleState;
  // Without a state machine the state is None, which doesn't count as closed, so the model stays
  // as it is. The same goes for one that arrives during Expanding.
  const bool closed = CurrentState() == Collapsed || CurrentState() == BeforeExpanding;
  if (closed && parentNodeTag != MainNodeTag) model->Hide(true);  // it waits unseen for the player
  return model.get();
}

CollapsibleModel* CollapsibleRoot::ChangeModelObjId(int64_t oldId, int64_t newId, uint32_t) {
  CollapsibleModel* model = GetModel(oldId);
  if (!model || oldId == newId) return model;
  // Overwriting the entry would drop the other model from the map while its node may still hold
  // it.
  if (GetModel(newId)) {
    D::Error("[CollapsibleRoot.ChangeModelObjId] {0} can't become {1}, which another model has", oldId, newId);
    return nullptr;
  }
  model->ObjId = newId;
  // Takes the second share before the old entry goes, so the model is never without an owner. It
  // also moves to the end of the order: with 5, 6, 7 in the map, changing 5 to 9 gives 6, 7, 9.
  _modelObjMap[newId] = model->shared_from_this();
  _modelObjMap.erase(oldId);
  return model;
}

CollapsibleModel* CollapsibleRoot::FindModel(const host::GameObject* go, bool includeChildren) const {
  if (!go) return nullptr;
  // Goes through the models in the order they were added and returns the first match; those
  // without a game object are passed over.
  for (const auto& [id, model] : _modelObjMap)
    if (host::GameObject* shown = model->TryGetGameObject())
      if (shown == go || (includeChildren && CommonUtil::Contains(shown, go))) return model.get();
  return nullptr;
}

void CollapsibleRoot::ChangeColor(const host::Color& color, float saturation) {
  // Makes GetOrCreateModel give later models the same colour, until Release clears it.
  _changeColor = true;
  _color = color;
  _saturation = saturation;
  for (const auto& [id, model] : _modelObjMap) model->ChangeColor(color, saturation);
}

void CollapsibleRoot::Raycast(const host::Ray& ray, float radius, float maxDistance, std::vector<CollapsibleModel*>& result) const {
  // The collider may sit on a child of the model's object, hence the search with children. A model
  // hit on three colliders is still added once.
  for (const host::RaycastHit& hit : host::Physics::SphereCastAll(ray, radius, maxDistance))
    if (CollapsibleModel* model = FindModel(hit.collider->gameObject(), true)) AddOnce(result, model);
}

void CollapsibleRoot::Raycast(const host::Ray& ray, float radius, float maxDistance, std::vector<int64_t>& result) const {
  std::vector<CollapsibleModel*> models;
  Raycast(ray, radius, maxDistance, models);
  // Compared with the ids already in the list as well, so one list can gather several casts.
  for (const CollapsibleModel* model : models) AddOnce(result, model->ObjId);
}

void CollapsibleRoot::RequestChildData() { CollapsibleMod::Inst().OnRequestChildData(this); }

void CollapsibleRoot::LoadAllChildModel(LoadProgressGroup* progressGroup) {
  EachNodeBut(MainNodeTag, [&](CollapsibleNode& node) { node.LoadModel(progressGroup); });
}

bool CollapsibleRoot::IsAllChildModelLoaded() const {
  // With no child nodes the answer is true. After the first node that isn't loaded, the others are
  // no longer asked.
  bool all = true;
  EachNodeBut(MainNodeTag, [&](const CollapsibleNode& node) { all = all && node.IsModelLoaded(); });
  return all;
}

bool CollapsibleRoot::IsAnyModelAwaited() const {
  bool any = false;
  EachNodeBut(CollapseModelTag::None, [&](const CollapsibleNode& node) { any = any || node.IsModelAwaited(); });
  return any;
}

void CollapsibleRoot::SynWorldCastlePosition() {
  EachNodeBut(MainNodeTag, [](CollapsibleNode& node) {
    // A node whose models are still loading is left out, so this has to be called again once they
    // are there.
    if (node.IsModelLoaded()) node.RefreshPosition();
  });
}

std::string CollapsibleRoot::GetChildModelLoadInfoForDebug() const {
  std::string text;
  EachNodeBut(MainNodeTag, [&](const CollapsibleNode& node) { node.GetModelLoadedInfoForDebug(text); });
  return text;
}

}  // namespace SlgGame::Collapsiable
