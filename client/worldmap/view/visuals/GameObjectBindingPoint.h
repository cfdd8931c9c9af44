#pragma once
#include <vector>

#include "host/objects/Transform.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// A binding point that stands for a scene transform.
class GameObjectBindingPoint : public IBindingPoint {
 public:
  GameObjectBindingPoint() = default;
  explicit GameObjectBindingPoint(host::Transform* transform) : Transform(transform) {}

  // For one attachment: the render that is attached to it gives it back.
  static GameObjectBindingPoint* Get(host::Transform* transform);
  static void Release(GameObjectBindingPoint* point);
  bool IsFromPool() const { return _lent; }

  Ref<host::Transform> Transform;
  Vec3 Position() const override { return Transform ? Transform->Position() : Vec3(0); }
  Quat Rotation() const override { return Transform ? Transform->Rotation() : host::kNoRotation; }
  void OnAttachEntity(IGameObj* obj) override;
  void OnDetachEntity(IGameObj* obj) override;

  // For visuals that hang below its transform: before that goes back to where it came from, they get off.
  void Carry(host::Transform* rider);
  void LetRidersOff() const;

  bool NeedUpdate() const { return !_attachedGameObj.empty(); }
  void Update();  // takes the attached visuals along

 private:
  std::vector<Ref<IGameObj>> _attachedGameObj;
  std::vector<Ref<host::Transform>> _riders;
  bool _lent = false;
};

}  // namespace Velkin::BigSceneFx::View
