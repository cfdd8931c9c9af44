#pragma once
// A thing on the world map: its id, its node in the scene, the content that shows it, and its data in components.
// New data goes into the components; RefreshData then tells the bus, in one mask, what has changed.
// Objects are pooled: a pointer stays valid, but after Clear it stands for nothing (IsNull), and later for another.
#include <memory>
#include <string>
#include <vector>

#include "game/MapObjRule.h"
#include "host/base/Math.h"
#include "worldmap/objects/model/ClassIndex.h"
#include "worldmap/objects/model/DelayedSteps.h"
#include "worldmap/objects/model/EventHandler.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace Velkin::BigSceneFx {
class Content;
}

namespace SlgGame {

class MapObjAllianceInfoComponent;
class MapObjPlayerInfoComponent;
class MapObjRelationComponent;

enum class eObjECSState : int32_t { None, Show, Hide };

class ObjectDataBase : public host::Tracked {
 public:
  ObjectDataBase() = default;
  ObjectDataBase(const ObjectDataBase&) = delete;
  virtual ~ObjectDataBase() = default;

  static bool IsNull(const ObjectDataBase* obj) { return !obj || obj->id == 0; }

  int64_t id = 0;
  eObjECSState ecsState = eObjECSState::None;  // the armies' presentation keeps it
  int32_t version = 0;                         // of the last record
  int64_t node = 0;
  Velkin::BigSceneFx::Content* baseContent = nullptr;
  bool IsBossInvade = false, IsSelecting = false;
  std::string ExpressionId;  // for the hot-update half
  DelayedSteps Steps;        // they end with Clear

  virtual eMapObjType ObjType() const = 0;
  virtual bool LogicVisible() const { return true; }
  virtual host::Vec3 Position() const { return host::Vec3(0); }
  virtual int32_t ModelWidth() const { return 1; }
  virtual int32_t ModelHeight() const { return 1; }
  virtual float BoundRadius() const { return 2; }

  virtual bool Init(int64_t id);
  virtual void CreateNode() {}
  // A kind takes node and content away, then calls this.
  virtual void RemoveNode(bool destroyed) { _eventHandler.Notify_NodeRemoved(); }
  virtual void OnRemove() { RemoveNode(true); }
  virtual void Clear();

  // Both raise the mask as it is, and only while LogicVisible.
  virtual void RefreshDataDirectly(uint64_t mask);
  virtual void Refresh3DUI(uint64_t mask);
  // Collects the components' changes, and raises them if LogicVisible or forced. Answers the mask.
  uint64_t RefreshData(uint64_t initDirty = 0, bool forceRefreshEvent = false);
  virtual void OnRefreshEvent(uint64_t& mask);
  virtual void OnRefreshEventComplete(uint64_t mask) {}

  virtual std::string GetDebugString(bool isDetail) const { return {}; }
  virtual bool IsLoadedAndVisible() const;
  virtual bool IsInCamera() const;
  virtual bool CanOpState() const { return false; }
  virtual bool IsECS() const { return false; }

  // 0, empty or white without the component.
  virtual int64_t AllianceId() const;
  virtual std::string AllianceNick() const;
  virtual host::Color AllianceColor() const;
  virtual host::Color PlayerInfoColor() const;
  virtual int64_t PlayerId() const;
  virtual bool IsMy() const;
  virtual bool IsMyAlliance() const;
  MapObjRelationComponent* GetRelationInfo() const;
  MapObjAllianceInfoComponent* GetAllianceInfo() const;
  MapObjPlayerInfoComponent* GetPlayerInfo() const;

  // Each throws std::invalid_argument where the object has a T already.
  template <class T>
  T* AddComponent() {
    return AddComponent<T>(std::make_unique<T>(this));
  }
  template <class T>
  T* AddComponent(std::unique_ptr<T> instance) {
    T* added = AddComponent<T>(instance.get());
    owned_.push_back(std::move(instance));
    return added;
  }
  // One that is owned already, under another of its classes.
  template <class T>
  T* AddComponent(T* instance) {
    Attach(ClassIndex<IMapObjDataComponent, T>(), instance, typeid(T));
    return instance;
  }
  // Only under the class that it was added as.
  template <class T>
  T* GetComponent() const {
    const size_t index = ClassIndex<IMapObjDataComponent, T>();
    if (index >= _componentsIndexMapping.size() || !_componentsIndexMapping[index]) return nullptr;
    return static_cast<T*>(_components[_componentsIndexMapping[index] - 1]);
  }

  bool ForceVisible() const { return _forceVisible; }
  void ForceVisible(bool force);
  bool ForceInVisible() const { return _forceInVisible; }
  void ForceInVisible(bool force);

  SlgGame::EventHandler& EventHandler() { return _eventHandler; }
  void RegNodeRemovedEvent(ObjEventAction callback);
  void UnRegNodeRemovedEvent(const ObjEventAction& callback);
  void RegDataRefreshEvent(ObjEventAction callback);
  void UnRegDataRefreshEvent(const ObjEventAction& callback);

 protected:
  bool _forceVisible = false, _forceInVisible = false;

 private:
  void Attach(size_t classIndex, IMapObjDataComponent* component, const std::type_info& type);

  std::vector<IMapObjDataComponent*> _components;
  std::vector<uint8_t> _componentsIndexMapping;  // by class: 1 + its place, or 0
  std::vector<std::unique_ptr<IMapObjDataComponent>> owned_;
  SlgGame::EventHandler _eventHandler;
};

}  // namespace SlgGame
