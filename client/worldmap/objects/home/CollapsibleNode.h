#pragma once
#include "worldmap/objects/home/CollapsibleModel.h"
#include "worldmap/objects/home/eCollapsibleState.h"

namespace SlgGame::Collapsiable {

// One part of a home: a bare scene object, and the models that are drawn under it.
class CollapsibleNode : public Animationable {
 public:
  using Vec3 = host::Vec3;

  CollapsibleNode();
  ~CollapsibleNode() override { CollapsibleNode::Destroy(); }
  CollapsibleNode(const CollapsibleNode&) = delete;

  uint32_t Tag = CollapseModelTag::None;
  CollapsibleRoot* Root = nullptr;

  host::GameObject* GetGameObject() const override { return _curGo; }
  host::Transform* Transform() const { return _curGo ? _curGo->transform() : nullptr; }
  void PlayAnimation(eCollapsibleAnimationState state) override;  // with its models and the nodes below
  virtual void Destroy();

  std::string Name() const { return _curGo ? _curGo->Name() : ""; }
  void Name(std::string_view name);
  Vec3 Position() const { return LocalPosToWorldPos(Vec3(0)); }
  void SetParent(CollapsibleNode* parent);
  void SetLocalPosition(const Vec3& position);
  void SetWordPosition(const Vec3& position);
  void SetLocalRotation(const host::Quat& rotation);
  void SetLocalRotation(const Vec3& degrees) { SetLocalRotation(host::FromEuler(degrees)); }
  void SetLocalRotation(float yaw) { SetLocalRotation(Vec3(0, yaw, 0)); }
  Vec3 WorldPosToLocalPos(const Vec3& position) const { return _curGo ? Transform()->InverseTransformPoint(position) : position; }
  Vec3 LocalPosToWorldPos(const Vec3& position) const { return _curGo ? Transform()->TransformPoint(position) : position; }

  void AddModel(std::shared_ptr<CollapsibleModel> model);
  void RemoveModel(int64_t objId) { RemoveModel(Find(objId)); }
  void RemoveModel(CollapsibleModel* model);
  void RemoveAllModel();
  void DestroyModel();  // they stay in the list
  CollapsibleModel* GetCollapsibleModel(int index) const;

  void LoadModel(LoadProgressGroup* progressGroup);
  void ShowModel(int64_t objId);
  void HideModel(int64_t objId, bool renderOnly);
  void HideModel();
  bool IsModelLoaded() const;
  bool IsModelAwaited() const;  // one is loading, rather than not asked for or failed

  void RefreshPosition();
  void SetVisibleByPosition(bool visible);
  void SetHideArea(const Vec3& center, float hideRadius);
  void SetVisible(bool visible);
  void SetRenderVisible(bool visible);  // showing loads
  template <class T>
  void SetComponentEnable(bool enable) {
    if (T* component = _curGo ? _curGo->GetComponentInChildren<T>(true) : nullptr) component->Enabled(enable);
  }
  void RefreshGrassMaterial();
  void ForceHideLamps(bool hide);

  // A line for each model that isn't loaded.
  void GetModelLoadedInfoForDebug(std::string& text) const;
  void GetDebugString(std::string& text) const { GetModelLoadedInfoForDebug(text); }

 private:
  CollapsibleModel* Find(int64_t objId) const;
  void Drop(CollapsibleModel& model);
  // What is done to one may add or remove others.
  template <class Do>
  void EachModel(Do action) {
    for (size_t i = 0; i < _modelList.size(); ++i) action(*std::shared_ptr(_modelList[i]));
  }

  std::vector<std::shared_ptr<CollapsibleModel>> _modelList;
  Ref<host::GameObject> _curGo;
  Ref<CollapsibleNode> _parent;
  std::vector<CollapsibleNode*> _childNodes;
};

}  // namespace SlgGame::Collapsiable
