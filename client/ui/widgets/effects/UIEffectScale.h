#pragma once
#include <memory>
#include <optional>

#include "ui/widgets/effects/EffectOrder.h"

namespace host {
class Material;
class ParticleSystem;
}  // namespace host

// Keeps an effect's renderers in order between the canvases of the screens. Each has an offset: its own order as the
// artist set it, or what the marks above it say. A maskable effect shows only inside the Mask3Ds around it.
class UIEffectScale : public host::Component {
  DESCRIBE(UIEffectScale, host::Component)

 public:
  // One mark on the effect itself counts for all renderers.
  bool useNormal = false;
  int normalCustomOrder = -1;
  // A control has loaded the effect; or had, and this is a copy, which no control knows.
  bool ofControl = false, strayed = false;

  float Scale() const { return mSize; }  // for the owner
  void Scale(float scale) { mDirty |= std::exchange(mSize, scale) != scale; }
  bool Dirty() const { return mDirty; }  // the next frame applies order and materials anew
  void Dirty(bool dirty) { mDirty = dirty; }
  bool Maskable() const { return maskable_; }
  void Maskable(bool maskable) { mDirty |= std::exchange(maskable_, maskable) != maskable; }

  void InitRender();                                            // finds the renderers, once
  void RecordEffectOrder();                                     // takes the artist's offsets, unless it has some
  void RefreshEffectOrder();                                    // the same with the marks
  void SetSortingOrder(int order);                              // renderers without an offset are left alone where others have one
  void SetSortingOrderForce(int order);                         // one for all
  void CanvasRaised(int by) { order_ += order_ < 0 ? 0 : by; }  // and its renderers along with it
  void SetModifiedMaterial();
  void ForceUpdate();
  void ResetToBegin();
  void Fields(host::FieldList& f) override {
    f("scale", mSize);
    f("order", order_);
    f("maskable", maskable_);
    f("useNormal", useNormal);
    f("normalCustomOrder", normalCustomOrder);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Start() override { InitRender(); }
  void Update() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  struct ScaleInfo {
    Ref<host::ParticleSystem> system;
    Ref<host::Renderer> renderer;
    Ref<host::Material> original;
    int order = 0;                                 // as the artist set it
    std::shared_ptr<Ref<host::Material>> stencil;  // shared with all that have the same original and depth
    void Unmask();
  };

  std::vector<ScaleInfo> mScaleInfoArray;
  std::optional<EffectOrder::Offsets> effectOrderDic;
  float mSize = 1;
  int order_ = -1;
  bool mDirty = true, maskable_ = false, found_ = false;
};
