/*
 * Holds position, rotation, scale, layers and visibility as plain fields, with no scene object
 * behind them. Its bind points work out their place from those fields whenever they are asked, so
 * a change of the renderer's position reaches the attachments at the next LateUpdate. OnLoad sets
 * the loaded flag and completes the entity's load in the same call.
 */
#pragma once
#include <map>

#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// Stands in for a scene object: keeps each value by itself, is loaded at once, and carries its attachments along.
class VlkEntityDummyRenderer : public Scenes::IRendererProvider {
  DESCRIBE(VlkEntityDummyRenderer, IRendererProvider)

 public:
  class DummyBindingPoint : public Scenes::IBindingPoint {
   public:
    DummyBindingPoint(VlkEntityDummyRenderer* renderer, const Vec3& offset) : renderer(renderer), offset(offset) {}
    // The offset turns with the renderer. With the renderer at (5,0,0), turned half around the y
    // axis, an offset of (0,0,2) gives (5,0,-2).
    Vec3 Position() const override { return renderer ? renderer->Position() + Rotation() * offset : Vec3(0); }
    Quat Rotation() const override { return renderer ? renderer->Rotation() : host::kNoRotation; }
    void OnAttachEntity(IEntity* entity) override;
    void OnDetachEntity(IEntity* entity) override;
    // Their places alone.
    void Carry() const;

   private:
    // Null once the renderer has gone; the point then answers with the origin and no rotation.
    Ref<VlkEntityDummyRenderer> renderer;
    std::vector<Ref<IEntity>> attachments;
    Vec3 offset;
  };

  // GetBindingPoint looks here first. The pointers must not be null, since LateUpdate calls each
  // one unchecked.
  std::map<std::string, std::shared_ptr<DummyBindingPoint>> virtualBPs;

  Vec3 Position() const override { return position_; }
  void Position(const Vec3& position) override { position_ = position; }
  Vec3 LocalPosition() const override { return localPosition_; }
  // Kept apart from the position: setting one doesn't move the other.
  void LocalPosition(const Vec3& position) override { localPosition_ = position; }
  Quat Rotation() const override { return rotation_; }
  void Rotation(const Quat& rotation) override { rotation_ = rotation; }
  Quat LocalRotation() const override { return localRotation_; }
  void LocalRotation(const Quat& rotation) override { localRotation_ = rotation; }
  Vec3 Scale() const override { return scale_; }
  void Scale(const Vec3& scale) override { scale_ = scale; }
  int Layer() const override { return layer_; }
  void Layer(int layer) override { layer_ = layer; }
  int InitLayer() const override { return initLayer_; }
  void InitLayer(int layer) override { initLayer_ = layer; }
  void ResetLayer() override {}
  bool Visible() const override { return visible_; }
  void Visible(bool visible) override { visible_ = visible; }
  bool RenderVisible() const override { return renderVisible_; }
  void RenderVisible(bool visible) override { renderVisible_ = visible; }
  bool IsLoaded() const override { return loaded_; }
  // A name that isn't among the virtual ones gives its own place.
  Scenes::BindingPointPtr GetBindingPoint(const std::string& name) override;
  // Throws for any point: this renderer can carry others but can't hang on one itself. Detach does
  // nothing instead, so taking an entity off its parent works here too.
  void AttachTo(Scenes::BindingPointPtr) override { throw std::logic_error("无法将DummyRenderer榜定到其他挂点"); }
  void Detach() override {}

  void Start() override { Enable(true); }
  void LateUpdate() override;
  void OnLoad() override;

 private:
  std::shared_ptr<DummyBindingPoint> bp;
  Vec3 position_{0}, localPosition_{0}, scale_{0};
  Quat rotation_ = host::kNoRotation, localRotation_ = host::kNoRotation;
  int layer_ = 0, initLayer_ = 0;
  bool visible_ = false, renderVisible_ = false, loaded_ = false;
};

}  // namespace Velkin::Entities
