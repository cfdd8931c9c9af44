#pragma once
// The base of every kind's content. Its constructor makes the proxy and the state machine, which stay as long as it does:
//
//   MapMonsterContent::MapMonsterContent() {
//     ResProxy = MakeResProxy<MapMonsterContentResProxy>(this);
//     ViewFSM = MakeFSM<MapMonsterViewFSM>(this);
//     ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapMonsterViewState_Model>());
//   }
#include "worldmap/objects/display/ObjectContentBase.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"

namespace SlgGame {

class CommonContent : public FSMContent {
 public:
  explicit CommonContent(const KindInfo& kind);
  ~CommonContent() override;

  const KindInfo& Kind;
  std::unique_ptr<CommonContentResProxy> BaseResProxy;

  int32_t MapLod() const;
  virtual host::GameObject* MainGO() const { return BaseResProxy->MainGo(); }
  // With the kind's `colliders` both are on, and as large as the model.
  virtual bool EnableMoveCityCollider() const { return Kind.colliders; }
  virtual int32_t MoveCityColliderWidth() const;
  virtual int32_t MoveCityColliderHeight() const;
  virtual bool EnableAllianceBuildCollider() const { return Kind.colliders; }
  virtual host::Color RelationColor() const;
  virtual float Volume() const { return float(MoveCityColliderWidth()) * 3; }
  // Where the player's present operation asks for it; it never hides one.
  virtual void ShowColliderRing();

  host::Vec3 GetPosition() const override;
  void GetColliderInfo(int& width, int& height) const override;

  void InitContent() override;
  void ShowOrRefreshContent(bool isRefresh, uint64_t dataDirtyMask) override {
    BaseFSM->OnContentShowOrRefresh(isRefresh, dataDirtyMask);
  }
  void HideContent() override { BaseFSM->OnContentHide(); }
  void ReleaseContent() override;
  void RemoveContent() override {}
  void OnInit() override;

  void OnMarchTargetEnter(int32_t startMapObjId, int32_t ring) override;
  void OnMarchTargetExit(int32_t startMapObjId, bool isRelease) override;
  void OnOperationStateChanged() override;
  void OnMoveCityColliderStateChanged(bool isCollide) override;

 protected:
  template <class Proxy, class Self>
  Proxy* MakeResProxy(Self* self) {
    BaseResProxy = std::make_unique<Proxy>(self);
    return static_cast<Proxy*>(BaseResProxy.get());
  }
  template <class FSM, class Self>
  FSM* MakeFSM(Self* self) {
    BaseFSM = std::make_unique<FSM>(self);
    return static_cast<FSM*>(BaseFSM.get());
  }

  bool _isMarchEnter = false, _isMarchExit = false;
  host::Color _ringColor{1, 1, 1, 1};

 private:
  bool OperationShowsRing() const;
};

template <class T>
class CommonObjectContent : public ContentOf<T, CommonContent> {
 public:
  explicit CommonObjectContent(const KindInfo& kind = T::Kind) : ContentOf<T, CommonContent>(kind) {}
};

}  // namespace SlgGame
