#pragma once
// Things that stand where a table says. The client makes them when the map is entered; the server only tells what changes.
#include <span>

#include "game/eStrongholdType.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/layers/ClientObjBase.h"

namespace SlgGame {

namespace TableMain {
struct TableModel_Map;
}

// Each list has three numbers; a shorter one is logged, and changes nothing.
class Placement {
 public:
  void SetPosition(std::span<const float> posArr);
  void SetPosition(const host::Vec3& position);  // never below the ground
  void SetRotation(std::span<const float> degrees);
  void SetScale(std::span<const float> scaleArr);
  const host::Quat& Rotation() const { return _rotation; }
  const host::Vec3& Scale() const { return _scale; }

 protected:
  ~Placement() = default;
  virtual int64_t PlacedId() const = 0;  // for the log

  host::Vec3 _position{0}, _scale{0};
  host::Quat _rotation{0, 0, 0, 0};

 private:
  std::optional<host::Vec3> Three(std::span<const float> numbers, const char* what) const;
};

template <class Base>
class Placed : public Base, public Placement {
 public:
  host::Vec3 Position() const override { return _position; }

 private:
  int64_t PlacedId() const final { return this->id; }
};

template <class Base>
class StrongholdOf : public Placed<Base> {
 public:
  int32_t SubType() const { return subType_; }
  int32_t ModelWidth() const override { return _modelWidth; }
  int32_t ModelHeight() const override { return _modelHeight; }
  bool InitData(int64_t strongHoldId, int32_t subType) {
    this->id = strongHoldId;
    subType_ = subType;
    return true;
  }

 protected:
  int32_t _modelWidth = 1, _modelHeight = 1;

 private:
  int32_t subType_ = 0;
};

class MapStronghold : public StrongholdOf<ClientObjBase> {
 public:
  const TableMain::TableModel_Map* ModelMapCfg() const { return _modelMapCfg; }

 protected:
  const TableMain::TableModel_Map* _modelMapCfg = nullptr;
};

// One whose model is in a component, which its constructor adds.
class MapStrongholdReqServer : public StrongholdOf<ClientObjBaseReqSever> {
 public:
  bool InitData(int64_t strongHoldId, int32_t subType);
  const TableMain::TableModel_Map* ModelMapCfg() const;
  eStrongholdType StrongHoldType() const { return _strongholdType; }
  using Placement::Rotation, Placement::Scale;
  void Rotation(const host::Quat& rotation) { _rotation = rotation; }
  void Scale(const host::Vec3& scale) { _scale = scale; }
  virtual bool Contains(const host::Vec3& /*pos*/) const { return false; }

 protected:
  MapObjModelInfoComponent* _modelInfoComponent = nullptr;
  eStrongholdType _strongholdType{};
};

// One that is linked to others. A link goes one way.
class MapStrongholdLinkNodeBase : public MapStrongholdReqServer {
 public:
  using Nodes = std::vector<MapStrongholdLinkNodeBase*>;

  virtual bool CanViewLine() const { return false; }
  virtual bool IsUnLock() const { return false; }  // open for travel
  virtual int32_t LinkType() const { return 1; }
  virtual float Weight() const { return 1; }
  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }

  void AddLinkNode(MapStrongholdLinkNodeBase* node);
  // Appends itself and, depth first, those of that type within so many steps. What `nodes` holds is not walked again.
  void GetLinkLayerNodes(Nodes& nodes, int32_t type, int32_t layer);
  Nodes GetLockLinkPoints(bool isUnLock) const;  // false: all neighbours
  void Clear() override { _LinkNodes.clear(); }

 private:
  float _speed = 0;
  std::vector<Ref<MapStrongholdLinkNodeBase>> _LinkNodes;
};

// Being watched reaches their states like every other event.
template <class T>
using MapStrongholdContent = CommonObjectContent<T>;
template <class T>
using MapStrongholdReqServerContent = CommonObjectContent<T>;

}  // namespace SlgGame
